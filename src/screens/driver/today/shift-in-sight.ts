import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { tripProgress } from "../../../driver/trips";
import { type DutySummary } from "../sharing/duty-summary-chip";

/**
 * Whether the next step must leave the state of the shift in sight, by what was told of it last. A departure has only
 * just started the shift: seconds later the driver reads whether it is tracked.
 */
export function mustSeeShift(told: DutySummary, trip: TripDetail | null): boolean {
  if (told === "driver.duty.trackingOff") return true;
  return told === "driver.duty.off" && trip?.status === "in_progress" && tripProgress(trip).done === 0;
}
