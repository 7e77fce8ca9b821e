import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { type TrackingGrant } from "../../base/grant";
import { type Drive } from "../safety/drive";
import { type PhoneRecording } from "./phone";
import { type Sensors } from "./sensors";

/** After a longer gap between positions, as in a tunnel, the sensors begin anew. */
const GAP_MS = 60_000;

/**
 * Notices that somebody has set the phone's clock. What watches the truck's movement then begins anew, since it relies
 * on the order of time. If the recording now seems to begin in the future, that time is reset, since no position would
 * be kept until then.
 */
export function createClockCheck(
  { clock, clockIsBehind }: Pick<SharedDeps, "clock" | "clockIsBehind">,
  drive: Drive,
  sensors: Sensors,
  phone: PhoneRecording,
) {
  let lastAt = clock.now();

  /**
   * Corrects a duty's times if they come from a clock that was ahead and has been put right since, or the duty would
   * last that much longer. Returns true if it has changed the duty.
   */
  function correctTimes(duty: DutyRecord): boolean {
    const { started, finished, lastFix } = duty;
    const setBackBy = Math.max(started, finished ?? 0, lastFix ?? 0) - clock.now();
    // A clock that has fallen behind looks the same, but will catch up, so its duty keeps its times. Only the server's
    // time tells the two apart.
    if (setBackBy <= 0 || clockIsBehind() !== false) return false;
    const moved = (at: number | null) => at && at - setBackBy;
    Object.assign(duty, { started: moved(started), finished: moved(finished), lastFix: moved(lastFix) });
    return true;
  }

  /** To be called with each batch of positions. */
  function follow(grant: TrackingGrant, duty: DutyRecord | null): void {
    const now = clock.now();
    if (now < lastAt) {
      sensors.stop();
      drive.cancel();
    } else if (now - lastAt > GAP_MS) sensors.pause();
    lastAt = now;
    phone.forgetStartAfter(now);
    if (grant.optedInAt > now) grant.optedInAt = 0;
    if (duty && duty.since > now) duty.since = 0;
  }

  return { follow, correctTimes };
}
