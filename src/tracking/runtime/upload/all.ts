/*
 * Runs one upload pass for a driver: safety records first, then a call for a duty batch, then trip
 * positions. Field diagnostics are drained only once these have gone through, and nobody waits for
 * them. A call that comes during a pass gets the promise of that pass. A step that fails skips the
 * rest and rejects the pass, yet `running` is cleared, so the next call starts afresh.
 */
import { isDue } from "../../../async/backoff";
import { ignore } from "../../../async/ignore";
import { type SharedDeps } from "../../base/contracts";
import { type Authority } from "../authority";
import { type Safety } from "../safety/create";
import { type DutySender } from "./duty";

const DIAGNOSTICS_SPACING_MS = 60_000;

/** Sends everything that waits, the most urgent first. One pass at a time, whoever asks. */
export function createSenderOfAll(
  { clock, appState, diagnostics }: SharedDeps,
  authority: Authority,
  safety: Safety,
  duty: DutySender,
  sendTrips: (subject: string) => Promise<void>,
) {
  let running: Promise<void> | null = null;
  let drained: { subject: string; nextAt: number } | null = null;

  async function sendAll(subject: string): Promise<void> {
    if (!(await authority.isStoredDriver(subject))) return;
    await safety.upload(subject);
    await duty.sendBatch(subject);
    await sendTrips(subject);
  }

  function drainDiagnostics(subject: string): void {
    const now = clock.now();
    const mustWait = drained?.subject === subject && !isDue(drained.nextAt, now, DIAGNOSTICS_SPACING_MS);
    if (!appState.isActive() || mustWait) return;
    // Set before the drain starts, so a failed drain also waits out its minute: one begun at
    // 100,000 sets `nextAt` to 160,000.
    drained = { subject, nextAt: now + DIAGNOSTICS_SPACING_MS };
    diagnostics.drainFieldDiagnostics(subject).catch(ignore);
  }

  return (subject: string): Promise<void> => {
    running ??= sendAll(subject)
      .then(() => drainDiagnostics(subject))
      .finally(() => (running = null));
    return running;
  };
}
