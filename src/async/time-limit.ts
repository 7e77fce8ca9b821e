import { type Clock } from "./clock";

export class TimeLimitError extends Error {
  override readonly name = "TimeLimitError";
}

/**
 * Runs `work` for at most `ms`. When the time is up or the caller aborts, the signal fires and the result rejects at
 * once, even if `work` doesn't listen.
 */
export function withTimeLimit<Result>(
  clock: Clock,
  ms: number,
  work: (signal: AbortSignal) => Promise<Result>,
  options: { caller?: AbortSignal | undefined; message?: string } = {},
): Promise<Result> {
  const { caller, message = "The time limit was reached" } = options;
  return new Promise<Result>((resolve, reject) => {
    const abort = new AbortController();
    const giveUp = (reason: unknown) => {
      reject(reason);
      abort.abort(reason);
    };
    const onCallerAbort = () => giveUp(caller?.reason ?? new Error("Aborted"));
    const cancelTimer = clock.after(ms, () => giveUp(new TimeLimitError(message)));
    const settle = () => {
      cancelTimer();
      caller?.removeEventListener("abort", onCallerAbort);
    };
    abort.signal.addEventListener("abort", settle);
    if (caller?.aborted) return onCallerAbort();
    caller?.addEventListener("abort", onCallerAbort);
    Promise.resolve()
      .then(() => work(abort.signal))
      .then(resolve, reject)
      .finally(settle)
      .catch(() => undefined);
  });
}
