import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "./app-state";

interface Wait {
  dueAt: number;
  ring: () => void;
}

/**
 * A clock whose timers also run while nobody sees the app. React Native's timers tick with the frames of the screen,
 * which many phones don't draw then: a request without an answer would never reach its time limit, and whatever waits
 * for that would wait until the driver opens the app. So in the background the phone itself is asked to wake the app
 * for the next timer. In front it isn't asked, since the timers are exact there, and there are many.
 */
export function createBackgroundClock(
  timers: Clock,
  phone: {
    /** Milliseconds of a clock that nobody can set. */
    elapsed: () => number;
    appState: AppStatePort;
    sleep: (ms: number) => Promise<unknown>;
  },
): Clock {
  const { appState, elapsed, sleep } = phone;
  const waits = new Set<Wait>();
  /**
   * The waits for which the phone has been asked to wake the app. It is asked only for the next one due, since most are
   * called off long before their time.
   */
  const asked = new Set<Wait>();

  function askPhone(): void {
    if (appState.isActive()) return;
    const [next] = [...waits].sort((one, other) => one.dueAt - other.dueAt);
    if (!next || [...asked].some(({ dueAt }) => dueAt <= next.dueAt)) return;
    asked.add(next);
    sleep(Math.max(0, Math.ceil(next.dueAt - elapsed())))
      .finally(() => asked.delete(next))
      .then(() => {
        // Only this wait ends: `elapsed` can't tell whether others are due, since it leaves out the phone's deep
        // sleep.
        next.ring();
        askPhone();
      }, ignore);
  }

  appState.onChange(askPhone);

  return {
    now: timers.now,
    after: (ms, action) => {
      /** Ends the wait. The timer and the phone both call this, and the second call does nothing. */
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
