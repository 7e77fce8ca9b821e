import { useEffect, useMemo } from "react";
import { type Clock } from "../async/clock";
import { appState, type AppStatePort } from "../device/app-state";
import { systemClock } from "../device/clock";

/** `isCurrent` turns false once a newer read has begun or the answer is no longer wanted. */
export type PolledRead<Result> = (isCurrent: () => boolean) => Promise<Result>;

interface PollingOptions<Result> {
  read: PolledRead<Result>;
  periodMs: number;
  clock: Clock;
  appState: AppStatePort;
}

/**
 * Reads at once, every period and on each return to the foreground, while the app is in front. A read that
 * takes longer lets turns pass; leaving the app gives it up.
 */
export function createPolling<Result>({ read, periodMs, clock, appState }: PollingOptions<Result>) {
  let generation = 0;
  let reading: number | null = null;

  /** Overtakes a read under way. */
  async function refresh(): Promise<Result> {
    const mine = ++generation;
    reading = mine;
    try {
      return await read(() => mine === generation);
    } finally {
      if (reading === mine) reading = null;
    }
  }

  function start(): () => void {
    let cancelTurn = () => {};
    const readIfActive = () => {
      // The next turn tries again.
      if (appState.isActive() && reading === null) refresh().catch(() => undefined);
    };
    const takeTurn = () => {
      readIfActive();
      cancelTurn = clock.after(periodMs, takeTurn);
    };
    const giveUp = () => {
      generation += 1;
      reading = null;
    };
    const stopListening = appState.onChange(() => {
      giveUp();
      readIfActive();
    });
    takeTurn();
    return () => {
      cancelTurn();
      stopListening();
      giveUp();
    };
  }

  return { refresh, start };
}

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
