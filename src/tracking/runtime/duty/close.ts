/*
 * Ends a duty in one transaction that blocks automatic starts, stores the end and notes the ended
 * duty for the watchdog. Around it the timer and the sensors are stopped, and afterwards the
 * phone's recording, even if the transaction has failed. A cutoff then also sends what waits,
 * without holding up the caller.
 */
import { ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { blockAutomaticStartsThrough } from "../../base/automatic-start";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { readGrant } from "../../base/grant";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Upload } from "../upload/create";
import { type DutyBeginning } from "./begin";
import { type DutyTimer } from "./timer";

/** The shift's log names these; all others are a "cutoff" there. */
const DRIVERS_OWN = ["end", "signout", "notice_deferred"] as const;

export type Close = ReturnType<typeof createClose>;

/** Ends a duty and all that belongs to it. */
export function createClose(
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

  /** `within` joins the closing transaction. */
  async function close(
    duty: DutyRecord,
    why: StopReason,
    at = clock.now(),
    within?: (tx: Statements) => Promise<void>,
  ): Promise<void> {
    const { id, subject } = duty;
    // "signout" stays as it is, while a reason such as "time is up" becomes "cutoff".
    const cause = DRIVERS_OWN.find((own) => own === why) ?? "cutoff";
    // With `within` the duty is followed until the transaction is through, whether it succeeds or
    // fails.
    if (!within) stopFollowing();
    try {
      const db = await getDb();
      await db.exclusive(async (tx) => {
        // Runs first, so if it throws, the end isn't stored either.
        await within?.(tx);
        // A duty never ends after its deadline: closed at 18:05 with a deadline of 18:00, it ends
        // at 18:00. The driver's own ending still blocks automatic starts through 18:05.
        const end = Math.min(at, deadline(duty));
        await blockAutomaticStartsThrough(tx, subject, cause === "cutoff" ? end : at, clock.now());
        await store.endDuty(tx, duty, end, cause);
        const grant = await readGrant(tx);
        const isOurs = grant?.subject === subject && grant.dutyId === id;
        // The consent is passed on if the stored grant belongs to this very duty, else null.
        const consentId = (isOurs && grant.consentId) || null;
        await recording.watchdog.rememberEnded(tx, { subject, dutyId: id, consentId });
      });
    } finally {
      if (within) stopFollowing();
      beginning.forget();
      const stopped = recording.grant.stop({ subject }, why);
      // What was stored with the end is stored, also when the phone can't stop recording at once.
      await (within ? stopped.catch(ignore) : stopped);
    }
    if (cause === "cutoff") upload.all(subject).catch(ignore);
  }

  return close;
}
