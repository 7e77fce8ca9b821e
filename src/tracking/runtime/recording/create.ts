/*
 * Builds the parts that make the phone record and connects them, so that those which need the
 * watchdog, the sensors or the drive share one instance of each.
 */
import { type SharedDeps } from "../../base/contracts";
import { type Authority } from "../authority";
import { type Safety } from "../safety/create";
import { createClockCheck } from "./clock-check";
import { createGrantKeeper } from "./grant";
import { createMovement } from "./movement";
import { createPhoneRecording } from "./phone";
import { createSensors } from "./sensors";
import { createWatchdog } from "./watchdog";

export type Recording = ReturnType<typeof createRecording>;

/** Has the phone record for the stored grant, and only for that. */
export function createRecording(deps: SharedDeps, authority: Authority, { drive }: Safety) {
  // The order follows the dependencies: each part is passed to later ones by value, so moving a
  // line above what it uses would fail.
  const watchdog = createWatchdog(deps);
  const movement = createMovement();
  const sensors = createSensors(deps, movement, drive);
  const phone = createPhoneRecording(deps, authority, drive, sensors, watchdog);
  const grant = createGrantKeeper(deps, authority, drive, phone, watchdog);
  const clockCheck = createClockCheck(deps, drive, sensors, phone);
  return { grant, phone, watchdog, sensors, movement, clockCheck };
}
