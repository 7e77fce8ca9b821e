import { ignore } from "../../../async/ignore";
import { type BackgroundSettings } from "../../../device/sensor-range-module";
import { type Tracking } from "../../../tracking";

/** What the phone allows the app in the background; null if the phone doesn't tell. */
export function readBackgroundSettings(
  native: Pick<Tracking["native"], "getAndroidBackgroundSettings">,
): BackgroundSettings | null {
  try {
    return native.getAndroidBackgroundSettings();
  } catch (error) {
    ignore(error);
    return null;
  }
}
