import { type CrashRow } from "../../../tracking";

const IDLE_MS = 30_000;
const COUNTDOWN_MS = 1_000;
const SENDING_MS = 2_000;

/** The crash to show: one without an answer before all others. */
export function shownCrash<Crash extends Pick<CrashRow, "id" | "answer">>(
  crashes: readonly Crash[],
  focusedId: string | null,
): Crash | null {
  const focused = crashes.find(({ id }) => id === focusedId);
  if (focused && !focused.answer) return focused;
  return crashes.find(({ answer }) => !answer) ?? focused ?? crashes[0] ?? null;
}

export interface PromptPoll {
  /** How many ms to wait until the crashes are read again. */
  delay: number;
  /** Whether something is due to be sent. */
  flush: boolean;
}

export function crashPromptPoll(
  crashes: readonly Pick<CrashRow, "answer" | "deadline" | "pending" | "retry">[],
  now: number,
): PromptPoll {
  let delay = IDLE_MS;
  let flush = crashes.length === 0;
  for (const { answer, deadline, pending, retry } of crashes) {
    if (!answer && deadline > now) {
      delay = Math.min(delay, COUNTDOWN_MS, deadline - now);
    } else if (pending) {
      const wait = (retry || 0) - now;
      if (wait <= 0) flush = true;
      delay = Math.min(delay, wait > 0 ? wait : SENDING_MS);
    }
  }
  return { delay, flush };
}
