import { ignore } from "../../async/ignore";
import { phone } from "../../device/phone";

/** Tells a driver who doesn't look that his step is saved. */
export function savedStateFeedback(): void {
  try {
    phone.notifications.vibrate([0, 35]);
  } catch (error) {
    // The step is saved all the same.
    ignore(error);
  }
}
