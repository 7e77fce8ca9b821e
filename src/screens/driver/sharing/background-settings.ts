import { ignore } from "../../../async/ignore";
import { type BackgroundSettings } from "../../../device/sensor-range-module";
import { type Tracking } from "../../../tracking/create";

/** What the phone allows the app while it is out of sight; null also when the phone fails to tell. */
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
