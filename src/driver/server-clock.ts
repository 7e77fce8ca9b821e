import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";
import { type Clock } from "../async/clock";

export type ServerClock = ReturnType<typeof createServerClock>;

/** The server's time, and whether the phone's clock is too far from it. */
export function createServerClock(clock: Clock, onJudged: (wrong: boolean) => void) {
  let offset: number | null = null;
  let reported = false;
  let earliest = -Infinity;
  const now = () => Math.max(clock.now() + (offset ?? 0), earliest);
  const judge = () => onJudged(Math.abs(now() - clock.now()) > CLOCK_SKEW_MS || reported);
  return {
    now,
    judge,
    /** Keeps the time from being earlier than something that has happened, since the phone's clock may be wrong. */
    setEarliest(time: number): void {
      earliest = time;
      judge();
    },
    /** Null until an answer has told the server's time. */
    known: () => (offset === null ? null : now()),
    /** Server time minus phone time, from an answer's date. */
    setOffset(ms: number): void {
      offset = ms;
      earliest = -Infinity;
      // Forgets the server's complaint about a step's time, since that step may date from before the clock was set
      // right.
      if (Math.abs(ms) <= CLOCK_SKEW_MS) reported = false;
      judge();
    },
    /** Takes whether the server has found the time of a step wrong. */
    setReported(skewed: boolean): void {
      reported = skewed;
      judge();
    },
  };
}
