import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "./app-state";

interface Wait {
  dueAt: number;
  ring: () => void;
}

/**
 * React Native's timers tick with the frames of the screen. Many phones draw none for an app that nobody sees: a
 * request without an answer would never reach its time limit, and whatever waits for it would wait until the driver
 * opens the app. So the phone itself is asked to wake the app for what is still waiting then. In front it is asked for
 * nothing: there the timers are exact, and there are many.
 */
export function createBackgroundClock(
  timers: Clock,
  phone: {
    /** Milliseconds that nobody can set. */
    elapsed: () => number;
    appState: AppStatePort;
    sleep: (ms: number) => Promise<unknown>;
  },
): Clock {
  const { appState, elapsed, sleep } = phone;
  const waits = new Set<Wait>();
  /** For when the phone has been asked: most waits are called off long before, and needn't trouble it. */
  const wakings = new Set<number>();

  function askPhone(): void {
    if (appState.isActive()) return;
    const next = Math.min(...[...waits].map(({ dueAt }) => dueAt));
    if (next >= Math.min(...wakings)) return;
    wakings.add(next);
    sleep(Math.max(0, Math.ceil(next - elapsed())))
      .finally(() => wakings.delete(next))
      .then(() => ringUntil(next), ignore);
  }

  /** The phone counts its deep sleep as well, which `elapsed` leaves out. */
  function ringUntil(time: number): void {
    for (const { dueAt, ring } of [...waits]) if (dueAt <= time) ring();
    askPhone();
  }

  appState.onChange(askPhone);

  return {
    now: timers.now,
    after: (ms, action) => {
      /** Timer or phone: whoever comes second finds nothing left to do. */
      const ring = () => {
        if (!waits.has(wait)) return;
        cancel();
        action();
      };
      const wait: Wait = { dueAt: elapsed() + ms, ring };
      const stopTimer = timers.after(ms, ring);
      const cancel = () => {
        waits.delete(wait);
        stopTimer();
      };
      waits.add(wait);
      askPhone();
      return cancel;
    },
  };
}
