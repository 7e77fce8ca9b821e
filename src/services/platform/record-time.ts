import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";

/** Answers tell the server's time to a second or two, and records must keep their order. */
const UNCERTAINTY_MS = 30_000;

/**
 * When something happened, as the server is told: by the phone's clock, unless that is so fast that the server
 * would refuse it as coming from the future.
 */
export function createRecordTime() {
  let correction = 0;
  return {
    /** Server time minus phone time, from an answer's date. */
    setServerOffset(ms: number): void {
      if (ms >= -CLOCK_SKEW_MS) correction = 0;
      else if (Math.abs(ms - correction) > UNCERTAINTY_MS) correction = ms;
    },
    recordTime: (phoneTime: number) => phoneTime + correction,
  };
}
