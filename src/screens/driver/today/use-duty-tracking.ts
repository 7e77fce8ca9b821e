import { type TripEvent } from "@tarvo/domain/delivery/events";
import { useMemo, useReducer } from "react";
import { tripsInProgress } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { type DutyStatus } from "../../../tracking";
import { type DutyTracking, dutyTracking } from "../sharing/duty-tracking";

/** What was last told, and which trips were under way then. */
interface Told {
  is: DutyTracking;
  onRoad: readonly string[];
}

/** Whether the driver is tracked on his trip, by the statuses that `learn` is called with. */
export function useDutyTracking({ days }: Pick<DriverSnapshot, "days">, events: readonly TripEvent[]) {
  const onRoad = useMemo(() => tripsInProgress(days, events), [days, events]);
  /** A departure starts the next shift, so what was told before counts no more, but for a notice that is unread. */
  const stillTold = (told: Told): DutyTracking =>
    told.is === "notice" || onRoad.every((trip) => told.onRoad.includes(trip)) ? told.is : null;
  const [told, learn] = useReducer(
    (before: Told, status: DutyStatus): Told => {
      const is = dutyTracking(stillTold(before), status, onRoad.length > 0);
      // A status comes every few seconds, and a new record would draw the whole page again.
      return is === before.is && onRoad === before.onRoad ? before : { is, onRoad };
    },
    { is: null, onRoad },
  );
  return { tracked: stillTold(told), learn };
}
