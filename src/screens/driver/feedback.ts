import { ignore } from "../../async/ignore";
import { type NotificationsPort } from "../../device/notifications";

/** Vibrates briefly, which tells a driver who isn't looking that his step is saved. */
export function savedStateFeedback({ vibrate }: Pick<NotificationsPort, "vibrate">): void {
  try {
    vibrate([0, 35]);
  } catch (error) {
    // No matter if the phone can't vibrate, since the step is saved.
    ignore(error);
  }
}
