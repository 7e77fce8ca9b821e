import { readCohort } from "../../base/cohort";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord } from "../../base/duty-record";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Close } from "./close";
import { type SwitchOff } from "./switch-off";

/** For a duty that must not record right now: closes it if it is over, else the driver learns what is in the way. */
export function createInterrupt(
  { clock, getDb }: SharedDeps,
  recording: Recording,
  close: Close,
  switchOff: SwitchOff,
) {
  /** `driver` is the one who is signed in, if anybody is. */
  return async (
    duty: DutyRecord,
    driver: { subject: string | null } | null,
    why: StopReason,
  ): Promise<void> => {
    const isPilot = await readCohort(await getDb(), duty.subject);
    const isDrivers = driver?.subject === duty.subject;
    const isOver = clock.now() >= deadline(duty) || (driver && !isDrivers) || isPilot === false;
    if (isOver) return close(duty, why);
    if (isDrivers) await recording.watchdog.inspect(duty.subject);
    await switchOff(duty, why, "interruption");
  };
}
