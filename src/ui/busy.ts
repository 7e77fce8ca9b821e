import { useCallback, useRef, useState } from "react";

export interface Busy {
  busy: boolean;
  /** Runs an action. While another one runs, does nothing and returns undefined. The caller handles a failure. */
  run<Result>(action: () => Promise<Result>): Promise<Result | undefined>;
}

/** Runs one action at a time, since drivers tap twice. */
export function useBusy(): Busy {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const run = useCallback(async <Result>(action: () => Promise<Result>) => {
    if (running.current) return undefined;
    running.current = true;
    setBusy(true);
    try {
      return await action();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return { busy, run };
}
