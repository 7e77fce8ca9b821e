import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { ignore } from "../async/ignore";
import { type DriverTracking } from "./fetch-days";

/** Starts or ends position sharing with the trip whose steps were just recorded. The steps count even if that fails. */
export async function followShift(
  subject: string,
  steps: readonly TripEventInput[],
  tracking: DriverTracking,
): Promise<void> {
  const find = (type: TripEventInput["type"]) => steps.find((step) => step.type === type);
  const end = find("trip.completed");
  const departure = find("trip.started");
  if (end) {
    // A trip that was started together with its end comes here, too, since a truck that never left needs no shift.
    await tracking.finishDriverDutyTrip(subject, end.tripId, Date.parse(end.occurredAt)).catch(ignore);
    await tracking.stopTripTracking(subject, end.tripId).catch(ignore);
  } else if (departure) {
    await tracking.startDriverDuty(subject, departure.tripId, Date.parse(departure.occurredAt)).catch(ignore);
  }
}
