import { type VisitCapture } from "@tarvo/domain/sales/visit-capture";
import { type Clock } from "../../async/clock";
import { withTimeLimit } from "../../async/time-limit";

const FIX_TIMEOUT_MS = 15_000;

/** Where a visit began: a position with its accuracy, or the reason why there is none. */
export type VisitLocation = Pick<VisitCapture, "lat" | "lng" | "accuracyM" | "noLocationReason">;

export interface Locator {
  clock: Clock;
  /** Asks the user where the system wants it; only while the app is in front. */
  requestPermission: () => Promise<{ granted: boolean }>;
  /** A fresh position at high accuracy. */
  currentFix: () => Promise<{ coords: { latitude: number; longitude: number; accuracy: number | null } }>;
}

/** The one position of a visit. It never fails and never keeps the visit waiting for long. */
export async function captureLocation(locator: Locator): Promise<VisitLocation> {
  const { clock, requestPermission, currentFix } = locator;
  try {
    if (!(await requestPermission()).granted) return noLocation("permission_denied");
    const { coords } = await withTimeLimit(clock, FIX_TIMEOUT_MS, currentFix, {
      message: "Location timeout",
    });
    const { latitude: lat, longitude: lng, accuracy: accuracyM } = coords;
    const usable = accuracyM !== null && accuracyM >= 0 && [lat, lng, accuracyM].every(Number.isFinite);
    return usable ? { lat, lng, accuracyM, noLocationReason: null } : noLocation("unavailable");
  } catch {
    return noLocation("unavailable");
  }
}

export function noLocation(reason: NonNullable<VisitCapture["noLocationReason"]>): VisitLocation {
  return { lat: null, lng: null, accuracyM: null, noLocationReason: reason };
}
