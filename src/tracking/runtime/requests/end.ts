/*
 * Ends tracking at three depths, from one trip up to the whole session. Stored changes run inside
 * `deps.serialize`, and the server is told only after that step has returned, so a slow network
 * doesn't hold up the chain. Ending a duty or a session notes a stop first, which starts already
 * under way look at before they write. Finishing a trip notes none, since the duty goes on.
 */
import { ignore } from "../../../async/ignore";
import { blockAutomaticStartsThrough } from "../../base/automatic-start";
import { readCohort } from "../../base/cohort";
import { deadline, readDuty } from "../../base/duty-record";
import { type Parts } from "../parts";

/** Ends a duty's trip, the duty, or the driver's whole session. */
export function createEnding({ deps, authority, recording, upload, duties }: Parts) {
  const { clock } = deps;

  /** Keeps work that is under way from recording anything more for a duty. */
  function forbidRecording(): void {
    authority.dutyStopSignal.note();
    recording.sensors.stop();
  }

  async function blockAutomaticStarts(subject: string, at: number): Promise<void> {
    const db = await deps.getDb();
    await db.exclusive((tx) => blockAutomaticStartsThrough(tx, subject, at, clock.now()));
  }

  async function endDuty(subject?: string): Promise<void> {
    if (subject !== undefined && duties.timer.watchesAnother(subject)) return;
    // Taken before the wait for the chain, so the duty ends at the moment of the request.
    const now = clock.now();
    forbidRecording();
    const ended = await deps.serialize(async () => {
      const duty = await readDuty(await deps.getDb());
      if (duty && (subject === undefined || duty.subject === subject)) {
        await duties.close(duty, "end", now);
        return duty.subject;
      }
      // With no duty to close, the stored driver still gets his automatic starts blocked up to
      // `now`.
      if (subject !== undefined && (await authority.isStoredDriver(subject)))
        await blockAutomaticStarts(subject, now);
      return subject;
    });
    if (ended !== undefined) await upload.duty.sendEnd(ended);
  }

  async function finishTrip(subject: string, tripId: string, at = clock.now()): Promise<void> {
    await deps.serialize(async () => {
      const db = await deps.getDb();
      const duty = await readDuty(db);
      if (duty?.subject !== subject || duty.trip !== tripId) return;
      // Past the deadline the whole duty is closed instead, and `at` is not used.
      if (clock.now() >= deadline(duty)) return duties.close(duty, "time is up");
      await duties.finishTrip(duty, tripId, at);
    });
    upload.all(subject).catch(ignore);
  }

  async function endSession(subject?: string): Promise<void> {
    const now = clock.now();
    await authority.signOut(async () => {
      forbidRecording();
      const ended = await deps.serialize(() => closeSession(subject, now));
      if (ended !== null) await upload.duty.sendEnd(ended);
    });
  }

  async function closeSession(subject: string | undefined, now: number): Promise<string | null> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    const ended = subject ?? duty?.subject ?? (await deps.storedDriver())?.subject ?? null;
    try {
      if (ended !== null) await authority.endSession(ended);
    } finally {
      // In `finally`, so a duty is closed even if ending the session throws. The error still
      // reaches the caller then, and the steps below are skipped.
      if (duty && (subject === undefined || duty.subject === subject)) {
        await duties.close(duty, "signout", now);
      } else if (!duty && ended !== null && (await readCohort(db, ended))) {
        await blockAutomaticStarts(ended, now);
      }
    }
    if (ended !== null) {
      // A failure here is swallowed so that the purge after it still runs.
      await deps.native.forgetGpsTrace(db, ended).catch(ignore);
      await deps.native.safeWatchdog(ended, () => deps.native.purgeWatchdogEvents(ended));
    }
    return ended;
  }

  return { finishTrip, endDuty, endSession };
}
