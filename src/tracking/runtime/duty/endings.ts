import { ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { blockAutomaticStartsThrough } from "../../base/automatic-start";
import { readCohort } from "../../base/cohort";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { readGrant } from "../../base/grant";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Upload } from "../upload/create";
import { type DutyBeginning } from "./begin";
import { type DutyTimer } from "./timer";

/** The causes that the shift's log names, since the driver chose them; all others are a "cutoff" there. */
const DRIVERS_OWN = ["end", "signout", "notice_deferred"] as const;

export type DutyEndings = ReturnType<typeof createDutyEndings>;

/** What ends a duty, and what pauses it. */
export function createDutyEndings(
  { clock, getDb }: SharedDeps,
  recording: Recording,
  upload: Upload,
  store: DutyStore,
  timer: DutyTimer,
  beginning: DutyBeginning,
) {
  function stopFollowing(): void {
    timer.cancel();
    recording.sensors.stop();
  }

  /** Ends a duty and all that belongs to it; `within` joins the closing transaction. */
  async function close(
    duty: DutyRecord,
    why: StopReason,
    at = clock.now(),
    within?: (tx: Statements) => Promise<void>,
  ): Promise<void> {
    const { id, subject } = duty;
    const cause = DRIVERS_OWN.find((own) => own === why) ?? "cutoff";
    if (!within) stopFollowing();
    try {
      const db = await getDb();
      await db.exclusive(async (tx) => {
        await within?.(tx);
        const end = Math.min(at, deadline(duty));
        await blockAutomaticStartsThrough(tx, subject, cause === "cutoff" ? end : at, clock.now());
        await store.endDuty(tx, duty, end, cause);
        const grant = await readGrant(tx);
        const isOurs = grant?.subject === subject && grant.dutyId === id;
        const consentId = (isOurs && grant.consentId) || null;
        await recording.watchdog.rememberEnded(tx, { subject, dutyId: id, consentId });
      });
    } finally {
      if (within) stopFollowing();
      beginning.forget();
      const stopped = recording.grant.stop({ subject }, why);
      // With `within` a failure to stop the phone is no failure of the whole, since what was to be stored is stored.
      await (within ? stopped.catch(ignore) : stopped);
    }
    if (cause === "cutoff") void uploadWithEnd(subject);
  }

  /** Sends what waits, and then the duty's end if the pause after a batch of positions has held that up. */
  async function uploadWithEnd(subject: string): Promise<void> {
    await upload.all(subject).catch(ignore);
    await upload.duty.sendEnd(subject);
  }

  /** Notes that the duty is no longer tracked and, unless told to leave it, stops what records for it. */
  async function switchOff(
    duty: DutyRecord,
    why: StopReason,
    stop: "end" | "interruption" | "leave",
  ): Promise<void> {
    recording.sensors.stop();
    const db = await getDb();
    await db.exclusive((tx) => store.markTracking(tx, duty, false, clock.now()));
    if (stop !== "leave") await recording.grant.stop({ subject: duty.subject }, why, stop);
  }

  /**
   * For a duty that must not record right now: closes it if it is over, else the driver learns what is in the way.
   * `driver` is the one who is signed in, if anybody is.
   */
  async function interrupt(
    duty: DutyRecord,
    driver: { subject: string | null } | null,
    why: StopReason,
  ): Promise<void> {
    const isPilot = await readCohort(await getDb(), duty.subject);
    const isDrivers = driver?.subject === duty.subject;
    const isOver = clock.now() >= deadline(duty) || (driver && !isDrivers) || isPilot === false;
    if (isOver) return close(duty, why);
    if (isDrivers) await recording.watchdog.inspect(duty.subject);
    await switchOff(duty, why, "interruption");
  }

  return { close, switchOff, interrupt };
}
