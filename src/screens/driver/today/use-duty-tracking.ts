import { type TripEvent } from "@tarvo/domain/delivery/events";
import { useMemo, useReducer } from "react";
import { tripInProgress } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { type DutyStatus } from "../../../tracking";
import { type DutyTracking, dutyTracking } from "../sharing/duty-tracking";

/** Whether the driver is tracked on his trip, by the statuses that `learn` is called with. */
export function useDutyTracking({ days }: DriverSnapshot, events: readonly TripEvent[]) {
  const isOnRoad = useMemo(() => tripInProgress(days, events), [days, events]);
  const [tracked, learn] = useReducer(
    (before: DutyTracking, status: DutyStatus) => dutyTracking(before, status, isOnRoad),
    null,
  );
  return { tracked, learn };
}
