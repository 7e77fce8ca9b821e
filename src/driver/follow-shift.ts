import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { ignore } from "../async/ignore";
import { type DriverTracking } from "./fetch-days";

/** Has position sharing follow the steps that were recorded together. They count whether or not it can. */
export async function followShift(
  subject: string,
  steps: readonly TripEventInput[],
  tracking: DriverTracking,
): Promise<void> {
  const find = (type: TripEventInput["type"]) => steps.find((step) => step.type === type);
  const end = find("trip.completed");
  const departure = find("trip.started");
  if (end) {
    // One that never left departs only on paper.
    await tracking.finishDriverDutyTrip(subject, end.tripId, Date.parse(end.occurredAt)).catch(ignore);
    await tracking.stopTripTracking(subject, end.tripId).catch(ignore);
  } else if (departure) {
    await tracking.startDriverDuty(subject, departure.tripId, Date.parse(departure.occurredAt)).catch(ignore);
  }
}
