/*
 * Each way of ending reads the duty within the serialize chain and leaves the closing to
 * rt.duties. Stopping and signing out take the time before they queue, so a wait in the chain
 * doesn't make the duty longer. They also forbid recording before they queue, which lets work
 * already in the chain see that it must give up. Both wait for the end to be sent, while a
 * finished trip only sets its upload going.
 */
import { blockAutomaticStartsThrough } from "../base/automatic-start";
import { readCohort } from "../base/cohort";
import { deadline, readDuty } from "../base/duty-record";
import { type TrackingOperations } from "../base/operations";
import { type Runtime } from "./runtime";

type DutyEndOps = Pick<
  TrackingOperations,
  "stopDriverDuty" | "finishDriverDutyTrip" | "endDriverDutySession"
>;

/** What ends: a duty's trip, the duty, or the driver's whole session. */
export function dutyEndOps(rt: Runtime): DutyEndOps {
  const { deps } = rt;
  const { clock } = deps;

  /** Counts at once for whatever is under way. */
  function forbidRecording(): void {
    rt.authority.dutyStops.note();
    rt.recording.sensors.stop();
  }

  async function blockAutomaticStarts(subject: string, at: number): Promise<void> {
    const db = await deps.getDb();
    await db.exclusive((tx) => blockAutomaticStartsThrough(tx, subject, at));
  }

  async function stopDriverDuty(subject?: string): Promise<void> {
    // Must come before forbidRecording(), which knows no driver and would stop the sensors of
    // whoever is on duty.
    if (subject !== undefined && rt.duties.timer.watchesAnother(subject)) return;
    const now = clock.now();
    forbidRecording();
    const ended = await rt.serialize(async () => {
      const duty = await readDuty(await deps.getDb());
      if (duty && (subject === undefined || duty.subject === subject)) {
        await rt.duties.close(duty, "end", now);
        return duty.subject;
      }
      // There is no duty of this driver to close, but the stop still has to hold back automatic
      // starts up to now.
      if (subject !== undefined && (await rt.authority.isStoredDriver(subject)))
        await blockAutomaticStarts(subject, now);
      return subject;
    });
    // Undefined only when no driver was named and no duty was open; a named driver's end is sent
    // even if nothing was closed here.
    if (ended !== undefined) await rt.upload.duty.sendEnd(ended);
  }

  async function finishDriverDutyTrip(subject: string, tripId: string, at = clock.now()): Promise<void> {
    await rt.serialize(async () => {
      const db = await deps.getDb();
      const duty = await readDuty(db);
      // A call for another driver or another trip leaves the duty alone, though the upload below
      // still begins.
      if (duty?.subject !== subject || duty.trip !== tripId) return;
      // At the deadline or later the whole duty is closed, and `at` no longer matters.
      if (clock.now() >= deadline(duty)) return rt.duties.close(duty);
      await rt.duties.finishTrip(duty, tripId, at);
    });
    rt.upload.all(subject).catch(() => undefined);
  }

  async function endDriverDutySession(subject?: string): Promise<void> {
    const now = clock.now();
    await rt.authority.signOut(async () => {
      forbidRecording();
      const ended = await rt.serialize(() => endSession(subject, now));
      if (ended !== null) await rt.upload.duty.sendEnd(ended);
    });
  }

  async function endSession(subject: string | undefined, now: number): Promise<string | null> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    // The named driver comes first, then the one of the open duty, then the one stored on the
    // phone. Null means that nobody is known, and then nothing is purged or sent.
    const ended = subject ?? duty?.subject ?? (await deps.storedDriver())?.subject ?? null;
    try {
      if (ended !== null) await rt.authority.endSession(ended);
    } finally {
      // In `finally`, so that the duty is closed even when ending the session fails. That error
      // still goes on to the caller and skips the purge below. Another driver's duty stays open.
      if (duty && (subject === undefined || duty.subject === subject)) {
        await rt.duties.close(duty, "signout", now);
      } else if (!duty && ended !== null && (await readCohort(db, ended))) {
        await blockAutomaticStarts(ended, now);
      }
    }
    if (ended !== null) {
      await deps.native.forgetGpsTrace(db, ended).catch(() => undefined);
      await deps.native.safeWatchdog(ended, () => deps.native.purgeWatchdogEvents(ended));
    }
    return ended;
  }

  return { stopDriverDuty, finishDriverDutyTrip, endDriverDutySession };
}
