import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "./app-state";

interface Wait {
  dueAt: number;
  ring: () => void;
  isAsked: boolean;
}

/**
 * React Native's timers tick with the frames of the screen. Many phones draw none for an app that nobody sees: a
 * request without an answer would never reach its time limit, and whatever waits for it would wait until the driver
 * opens the app. So the phone itself is asked to wake what is still waiting then. In front it is asked for nothing:
 * there the timers are exact, and there are many.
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
  const waits = new Set<Wait>();

  const askPhone = (wait: Wait) => {
    if (wait.isAsked) return;
    wait.isAsked = true;
    phone.sleep(Math.max(0, wait.dueAt - phone.elapsed())).then(wait.ring, ignore);
  };

  phone.appState.onChange((active) => {
    if (!active) waits.forEach(askPhone);
  });

  return {
    now: timers.now,
    after: (ms, action) => {
      /** Whoever comes first rings; the other finds nothing left to do. */
      const ring = () => {
        if (!waits.has(wait)) return;
        cancel();
        action();
      };
      const wait: Wait = { dueAt: phone.elapsed() + ms, ring, isAsked: false };
      const stopTimer = timers.after(ms, ring);
      const cancel = () => {
        waits.delete(wait);
        stopTimer();
      };
      waits.add(wait);
      if (!phone.appState.isActive()) askPhone(wait);
      return cancel;
    },
  };
}
