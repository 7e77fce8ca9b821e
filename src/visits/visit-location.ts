import { type VisitCapture } from "@tarvo/domain/sales/visits/visit-capture";
import { ignore } from "../async/ignore";
import { withTimeLimit } from "../async/time-limit";
import { type Phone } from "../device/phone";

const FIX_TIMEOUT_MS = 15_000;

/** Where a visit began: a position with its accuracy, or the reason why there is none. */
export type VisitLocation = Pick<VisitCapture, "lat" | "lng" | "accuracyM" | "noLocationReason">;

/** The one position of a visit. It never fails and never keeps the visit waiting for long. */
export async function captureLocation(
  phone: Pick<Phone, "clock" | "permissions" | "location">,
): Promise<VisitLocation> {
  const { clock, permissions, location } = phone;
  try {
    // Asks only for what is missing, since some phones never answer when asked for a permission that the app has.
    const { accuracy } = await permissions.read("location");
    const mayLocate = accuracy === "fine" || (await permissions.request("location")).granted;
    if (!mayLocate) return noLocation("permission_denied");
    const find = async () => {
      await location.enableNetworkProvider().catch(ignore);
      return location.current();
    };
    const { coords } = await withTimeLimit(clock, FIX_TIMEOUT_MS, find, { message: "Location timeout" });
    const { latitude: lat, longitude: lng, accuracy: accuracyM } = coords;
    const usable = accuracyM !== null && accuracyM >= 0 && [lat, lng, accuracyM].every(Number.isFinite);
    return usable ? { lat, lng, accuracyM, noLocationReason: null } : noLocation("unavailable");
  } catch (error) {
    ignore(error);
    return noLocation("unavailable");
  }
}

export function noLocation(reason: NonNullable<VisitCapture["noLocationReason"]>): VisitLocation {
  return { lat: null, lng: null, accuracyM: null, noLocationReason: reason };
}
