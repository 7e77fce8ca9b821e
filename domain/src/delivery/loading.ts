import { type TripEvent } from "./events.ts";
import { type TripDetail } from "./trips.ts";
import { type TripEventType } from "./vocabulary.ts";

const LOAD_STEPS: readonly TripEventType[] = ["trip.load_issue", "stop.loaded", "stop.load_waived"];

/**
 * Whether a driver's step may be applied to a trip now. Behind a loading gate only load steps may,
 * and the departure once the gate is ready and the driver has checked the loading as it stands.
 */
export function permitsPendingLoadStep(
  trip: Pick<TripDetail, "status" | "loadingGate" | "loadingCheck">,
  event: TripEvent,
): boolean {
  if (trip.status !== "planned" || !trip.loadingGate) return true;
  if (event.type !== "trip.started") return LOAD_STEPS.includes(event.type);

  const asked = trip.loadingCheck;
  const given = event.loadingCheck;
  if (trip.loadingGate !== "ready" || !asked || !given) return false;
  return given.revision === asked.revision && given.manifestVersion === asked.manifestVersion;
}
