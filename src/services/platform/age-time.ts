import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";
import { type Clock } from "../../async/clock";

/**
 * The time by which a driver's stored work is judged too old to keep. Either clock may have dated the work and either
 * may be wrong, so the earlier one counts; until the server has told the time, nothing is too old.
 */
export function createAgeTime({ now }: Pick<Clock, "now">) {
  /**
   * The server's time as last told. It isn't counted on from there, since somebody may have set the phone's clock
   * meanwhile.
   */
  let serverTime: number | null = null;
  let tell = () => {};
  const told = new Promise<void>((resolve) => (tell = resolve));
  return {
    /** Server time minus phone time, from an answer's date. */
    setServerOffset(ms: number): void {
      serverTime = now() + ms;
      tell();
    },
    ageTime: () => (serverTime === null ? null : Math.min(now(), serverTime)),
    /** The server's time as last told; waits for the first answer. */
    serverTime: () => told.then(() => serverTime!),
    /** Whether the phone's clock has fallen back, as after a flat battery; null until an answer has told the time. */
    isBehind: () => (serverTime === null ? null : serverTime - now() > CLOCK_SKEW_MS),
  };
}
