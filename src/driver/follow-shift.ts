import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { ignore } from "../async/ignore";
import { type DriverTracking } from "./fetch-days";

/** Has position sharing follow the steps that were recorded together. They count whether or not it can. */
export function followShift(
  subject: string,
  steps: readonly TripEventInput[],
  { beginShift, leaveTrip }: Pick<DriverTracking, "beginShift" | "leaveTrip">,
): void {
  const find = (type: TripEventInput["type"]) => steps.find((step) => step.type === type);
  const end = find("trip.completed");
  const departure = find("trip.started");
  // A trip that never left departs only on paper when it ends.
  if (end) leaveTrip(subject, end.tripId, Date.parse(end.occurredAt)).catch(ignore);
  else if (departure) beginShift(subject, departure.tripId, Date.parse(departure.occurredAt)).catch(ignore);
}
