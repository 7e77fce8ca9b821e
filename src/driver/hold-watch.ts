import { type Clock } from "../async/clock";
import { every } from "../async/every";
import { nextHoldEnd } from "./queue";
import { type DriverOp } from "./types";

const SOONEST_MS = 50;
const COUNTDOWN_STEP_MS = 500;

/** While steps are held, keeps the countdown going and calls when the next hold ends. */
export function createHoldWatch(clock: Clock, on: { countdown: () => void; end: () => void }) {
  let timers: (() => void)[] = [];
  const stop = () => timers.forEach((cancel) => cancel());

  return {
    stop,
    /** Follows the held steps; to be called with every change of the outbox. */
    follow(pending: readonly DriverOp[]): void {
      stop();
      const now = clock.now();
      const end = nextHoldEnd(pending, now);
      if (end === null) return;
      timers = [
        clock.after(Math.max(SOONEST_MS, end - now), on.end),
        every(clock, COUNTDOWN_STEP_MS, on.countdown),
      ];
    },
  };
}
