import { useEffect, useMemo } from "react";
import { useCore } from "./core";
import { createPolling, type PolledRead } from "./polling";

/**
 * Polls while `enabled`, and returns a function that reads at once. Wrap `read` in useCallback, since each new function
 * starts the polling over, and the answers of the former one don't count any more.
 */
export function usePolling<Result>(
  read: PolledRead<Result>,
  periodMs: number,
  enabled = true,
): () => Promise<Result> {
  const { clock, appState } = useCore().phone;
  const { start, refresh } = useMemo(
    () => createPolling({ read, periodMs, clock, appState }),
    [read, periodMs, clock, appState],
  );
  useEffect(() => (enabled ? start() : undefined), [enabled, start]);
  return refresh;
}
