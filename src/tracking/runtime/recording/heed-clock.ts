import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { type TrackingGrant } from "../../base/grant";
import { type Drive } from "../safety/drive";
import { type PhoneRecording } from "./phone";
import { type Sensors } from "./sensors";

/** Longer than positions of a truck ever lie apart, save in a tunnel. */
const GAP_MS = 60_000;

/**
 * What follows the truck goes by the order of time and begins anew once somebody has set the phone's clock. A
 * recording that began later than now would keep nothing until that time has come round.
 */
export function createHeedClock(
  { clock, ageTime }: Pick<SharedDeps, "clock" | "ageTime">,
  drive: Drive,
  sensors: Sensors,
  phone: PhoneRecording,
) {
  let lastAt = clock.now();

  /**
   * A duty that began or left its trip later than now would last until that time has come round as well. Gives true
   * when it has changed one.
   */
  function dateBack(duty: DutyRecord): boolean {
    const now = clock.now();
    const { started, finished } = duty;
    // A date that has fallen back comes round again, and must not end the duty then: only the server tells them apart.
    const told = ageTime();
    if (told === null || told >= now) return false;
    // As long ago as it was when the last positions came, or just now where nothing tells.
    const moved = (at: number) => (at <= now ? at : now - Math.max(0, lastAt - at));
    Object.assign(duty, { started: moved(started), finished: finished === null ? null : moved(finished) });
    return duty.started !== started || duty.finished !== finished;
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

  return { follow, dateBack };
}
