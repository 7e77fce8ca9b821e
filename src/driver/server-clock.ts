import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";
import { type Clock } from "../async/clock";

/** The server's time, and whether the phone's clock is too far from it. */
export function createServerClock(clock: Clock, onJudged: (wrong: boolean) => void) {
  let offset = 0;
  let reported = false;
  const judge = () => onJudged(Math.abs(offset) > CLOCK_SKEW_MS || reported);
  return {
    now: () => clock.now() + offset,
    /** Server time minus phone time, from an answer's date. */
    setOffset(ms: number): void {
      offset = ms;
      judge();
    },
    /** What the server itself found about a step's time. */
    setReported(skewed: boolean): void {
      reported = skewed;
      judge();
    },
  };
}
