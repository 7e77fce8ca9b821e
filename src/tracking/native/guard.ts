import { isDue } from "../../async/backoff";
import { type Clock } from "../../async/clock";
import { ignore } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { type TrackingNative } from "../base/native-contract";

const TIMEOUT_MS = 1000;
const REPORT_EVERY_MS = 60_000;

/**
 * Lets no call into the watchdog fail or hang its caller; `onFailure` is told of a driver's failures at most once a
 * minute.
 */
export function createWatchdogGuard({
  clock,
  onFailure,
}: {
  clock: Clock;
  onFailure: (subject: string) => Promise<void>;
}): TrackingNative["safeWatchdog"] {
  let reported: { subject: string; nextAt: number } | null = null;

  const report = (subject: string) => {
    const now = clock.now();
    if (reported?.subject === subject && !isDue(reported.nextAt, now, REPORT_EVERY_MS)) return;
    reported = { subject, nextAt: now + REPORT_EVERY_MS };
    // Not awaited, since the caller may hold the transaction that the report would wait for.
    void Promise.resolve(subject).then(onFailure).catch(ignore);
  };

  return async (subject, call, timeoutMs = TIMEOUT_MS) => {
    try {
      return await withTimeLimit(clock, timeoutMs, async () => call(), { message: "Watchdog unavailable" });
    } catch (error) {
      ignore(error);
      if (subject !== null) report(subject);
      return undefined;
    }
  };
}
