import { useCallback, useRef, useState } from "react";

export interface Busy {
  busy: boolean;
  /** Does nothing, and gives undefined, while another action runs. A failure is the caller's. */
  run<Result>(action: () => Promise<Result>): Promise<Result | undefined>;
}

/** One action at a time: drivers tap twice. */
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
