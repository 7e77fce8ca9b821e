import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { isDue } from "../../../async/backoff";
import { pause } from "../../../async/clock";
import { ignore } from "../../../async/ignore";
import { type Database } from "../../../device/database";
import { type SharedDeps } from "../../base/contracts";
import { expireCrashes, nextCrashDeadline } from "../../base/safety-store";
import { type CrashNotice } from "./crash-notice";

/** The least time between two watches for the same driver, since every batch of positions asks for one. */
const SPACING_MS = 10_000;

interface Watch {
  done: Promise<void>;
  lookAgain: boolean;
}

export type CrashWatch = ReturnType<typeof createCrashWatch>;

/** Sees to it that a crash reaches the server at its deadline when the driver can't answer. */
export function createCrashWatch(
  { clock, getDb }: SharedDeps,
  crashNotice: CrashNotice,
  uploadSafety: (subject: string) => Promise<void>,
) {
  const watches = new Map<string, Watch>();
  let latest: { subject: string; nextAt: number } | null = null;
  let cancelRetry = () => {};

  async function waitForAnswers(db: Database, subject: string): Promise<void> {
    for (;;) {
      const deadline = await nextCrashDeadline(db, subject);
      if (deadline === null) return;
      const left = Math.min(DRIVING_SAFETY.answerMs, deadline - clock.now());
      if (left > 0) await pause(clock, left);
      await uploadSafety(subject);
      // Comes last, since it fails on a full disk.
      await expireCrashes(db, subject, clock.now());
    }
  }

  async function run(subject: string, watch: Watch): Promise<void> {
    try {
      const db = await getDb();
      do {
        watch.lookAgain = false;
        await waitForAnswers(db, subject);
      } while (watch.lookAgain);
    } catch (error) {
      // Tries again by itself, since on a full disk no position asks for the next watch. `lookAgain` has it ignore the
      // spacing, or a clock that was set back meanwhile would call it off.
      cancelRetry();
      cancelRetry = clock.after(SPACING_MS, () => void follow(subject, true).catch(ignore));
      throw error;
    } finally {
      watches.delete(subject);
    }
  }

  /**
   * Sends the driver's crashes as their time to answer runs out; done when none waits for an answer any more.
   * `lookAgain`: there is a new crash.
   */
  async function follow(subject: string, lookAgain = false): Promise<void> {
    const running = watches.get(subject);
    if (running) {
      running.lookAgain ||= lookAgain;
      return running.done;
    }
    const now = clock.now();
    const mustWait = latest?.subject === subject && !isDue(latest.nextAt, now, SPACING_MS);
    if (mustWait && !lookAgain) return;
    latest = { subject, nextAt: now + SPACING_MS };
    const watch: Watch = { done: Promise.resolve(), lookAgain: false };
    watches.set(subject, watch);
    watch.done = run(subject, watch);
    return watch.done;
  }

  return {
    follow,
    /** Asks the driver about a new crash, and has it sent if he doesn't answer in time. */
    askAbout: async (crashId: string, subject: string | null): Promise<void> => {
      // Both at the same time, since a phone that can't show the notification must not keep the crash from the server.
      await Promise.allSettled([crashNotice.announce(crashId), subject !== null && follow(subject, true)]);
    },
  };
}
