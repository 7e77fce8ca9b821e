import { type Clock } from "../../async/clock";

interface Timer {
  due: number;
  order: number;
  action: () => void;
}

/** Time outside the app: nobody can set it, and its timers outlive the process. */
export interface WorldClock extends Clock {
  /** Milliseconds since the world began. */
  elapsed(): number;
}

export interface VirtualClock extends WorldClock {
  /** Lets everything run that can run without time passing. */
  settle(): Promise<void>;
  /** Moves time on: due timers run in order, each with the promises it sets off. */
  advance(ms: number): Promise<void>;
  /** Lets time pass until this is done. */
  until<Result>(work: Promise<Result>): Promise<Result>;
  /** How many timers are still to run. */
  waiting(): number;
  /** Somebody sets the phone's clock: `now` jumps, timers keep their distance. */
  setBy(ms: number): void;
}

/** Real input and output (SQLite, streams) needs a few turns of the event loop between two timers. */
const TURNS = 6;

export function createVirtualClock(start = Date.UTC(2026, 2, 2, 5)): VirtualClock {
  let elapsed = 0;
  let offset = start;
  let order = 0;
  const timers = new Set<Timer>();

  const nextDue = (until: number) =>
    [...timers]
      .filter((timer) => timer.due <= until)
      .sort((one, other) => one.due - other.due || one.order - other.order)[0];

  const settle = async () => {
    for (let turn = 0; turn < TURNS; turn += 1) await new Promise((resolve) => setImmediate(resolve));
  };

  const advance = async (ms: number) => {
    const until = elapsed + ms;
    await settle();
    for (let timer = nextDue(until); timer; timer = nextDue(until)) {
      timers.delete(timer);
      elapsed = Math.max(elapsed, timer.due);
      timer.action();
      await settle();
    }
    elapsed = until;
  };

  return {
    now: () => offset + elapsed,
    elapsed: () => elapsed,
    after: (ms, action) => {
      const timer = { due: elapsed + Math.max(0, ms), order: (order += 1), action };
      timers.add(timer);
      return () => void timers.delete(timer);
    },
    settle,
    advance,
    until: async (work) => {
      let settled = false;
      const settleWork = () => void (settled = true);
      work.then(settleWork, settleWork);
      await settle();
      while (!settled) await advance(50);
      return work;
    },
    waiting: () => timers.size,
    setBy: (ms) => void (offset += ms),
  };
}
