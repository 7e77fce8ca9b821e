import { every } from "../async/every";
import { ignore } from "../async/ignore";
import { type Phone } from "../device/phone";
import { type Services } from "../services/create";
import { type TrackingOperations } from "../tracking";

const PERIOD_MS = 30_000;

export interface UpkeepDeps extends Pick<Services, "accessToken"> {
  phone: Pick<Phone, "appState" | "clock" | "network">;
  tracking: Pick<
    TrackingOperations,
    "reconcileTripTracking" | "flushTripPositions" | "flushDutyNoticeChoices"
  >;
}

/**
 * Keeps position sharing in step while the app is in use: at once, on each return to the app and, for a driver, when
 * the network comes back and every half minute. Returns the function that stops this.
 */
export function keepTrackingUp(
  { phone, tracking, accessToken }: UpkeepDeps,
  subject: string | null,
): () => void {
  const { appState, clock, network } = phone;
  const refresh = () => {
    if (!appState.isActive()) return;
    tracking.reconcileTripTracking(subject).catch(ignore);
    if (subject === null) return;
    // In the yard nothing else may ask for hours, and the driver would not learn that his session has ended.
    accessToken().catch(ignore);
    tracking.flushTripPositions(subject).catch(ignore);
    tracking.flushDutyNoticeChoices(subject).catch(ignore);
  };

  refresh();
  const stops = [appState.onChange(refresh)];
  if (subject !== null) {
    stops.push(
      network.onChange((online) => {
        if (online) refresh();
      }),
      every(clock, PERIOD_MS, refresh),
    );
  }
  return () => stops.forEach((stop) => stop());
}
