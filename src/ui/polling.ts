import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "../device/app-state";

/** `isCurrent` turns false once a newer read has begun or the answer is no longer wanted. */
export type PolledRead<Result> = (isCurrent: () => boolean) => Promise<Result>;

interface PollingOptions<Result> {
  read: PolledRead<Result>;
  periodMs: number;
  clock: Clock;
  appState: AppStatePort;
}

/**
 * Reads at once, once in each period and on each return to the foreground, but never in the background. While a read
 * takes longer than a period, no other one begins. Leaving the app gives up the read.
 */
export function createPolling<Result>({ read, periodMs, clock, appState }: PollingOptions<Result>) {
  let generation = 0;
  let reading: number | null = null;

  /** Reads at once. The answer of a read that is under way doesn't count any more. */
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
    const takeTurn = () => {
      // No turns in the background, since the phone would have to wake the app for each of them.
      if (!appState.isActive()) return;
      // A failure is ignored, since the next turn tries again.
      if (reading === null) refresh().catch(ignore);
      cancelTurn = clock.after(periodMs, takeTurn);
    };
    const giveUp = () => {
      generation += 1;
      reading = null;
    };
    const stopListening = appState.onChange(() => {
      cancelTurn();
      giveUp();
      takeTurn();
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
