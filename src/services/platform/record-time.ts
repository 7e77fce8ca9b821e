import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";

/** Answers tell the server's time to a second or two. */
const UNCERTAINTY_MS = 30_000;

/**
 * When something happened, as the server is told: by the phone's clock, unless that is so fast that the server
 * would refuse it as coming from the future.
 */
export function createRecordTime() {
  let correction = 0;
  /** The offset by which that was decided. It holds until the clocks have moved: records must keep their order. */
  let decidedBy = 0;
  return {
    /** Server time minus phone time, from an answer's date. */
    setServerOffset(ms: number): void {
      if (Math.abs(ms - decidedBy) <= UNCERTAINTY_MS) return;
      decidedBy = ms;
      correction = ms <= -(CLOCK_SKEW_MS - UNCERTAINTY_MS) ? ms : 0;
    },
    recordTime: (phoneTime: number) => phoneTime + correction,
  };
}
