import { useEffect, useMemo } from "react";
import { appState } from "../device/app-state";
import { systemClock } from "../device/clock";
import { createPolling, type PolledRead } from "./polling";

/**
 * Polls while `enabled`, and gives the way to read at once. Keep `read` with useCallback: a new one starts over,
 * and what the former one still brings is not current.
 */
export function usePolling<Result>(
  read: PolledRead<Result>,
  periodMs: number,
  enabled = true,
): () => Promise<Result> {
  const { start, refresh } = useMemo(
    () => createPolling({ read, periodMs, clock: systemClock, appState }),
    [read, periodMs],
  );
  useEffect(() => (enabled ? start() : undefined), [enabled, start]);
  return refresh;
}
