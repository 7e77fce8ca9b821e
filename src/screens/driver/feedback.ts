import { ignore } from "../../async/ignore";
import { type NotificationsPort } from "../../device/notifications";

/** Tells a driver who doesn't look that his step is saved. */
export function savedStateFeedback({ vibrate }: Pick<NotificationsPort, "vibrate">): void {
  try {
    vibrate([0, 35]);
  } catch (error) {
    // The step is saved all the same.
    ignore(error);
  }
}
