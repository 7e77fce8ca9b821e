import { type Clock } from "../../../async/clock";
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
export function createHeedClock(clock: Clock, drive: Drive, sensors: Sensors, phone: PhoneRecording) {
  let lastAt = clock.now();
  return (grant: TrackingGrant, duty: DutyRecord | null): void => {
    const now = clock.now();
    if (now < lastAt) {
      sensors.stop();
      drive.cancel();
    } else if (now - lastAt > GAP_MS) sensors.pause();
    lastAt = now;
    phone.forgetStartAfter(now);
    if (grant.optedInAt > now) grant.optedInAt = 0;
    if (duty && duty.since > now) duty.since = 0;
  };
}
