import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";

interface Timed {
  timestamp: number;
}

/** A lead that leaves the newest fix older than this no longer fits the phone's clock. */
const FITS_MS = 2_000;

/**
 * Fixes carry the satellites' time. On a phone whose clock is a second slow they would all come from the future
 * and be thrown away, so they are moved back by what the satellites are ahead. The lead is kept while it fits:
 * reckoned anew for each batch, it would add the delivery's jitter to every speed measured between two fixes.
 */
export function createFixTimes(now: () => number) {
  let lead = 0;
  return <Fix extends Timed>(fixes: readonly Fix[]): Fix[] => {
    const ahead = Math.max(...fixes.map(({ timestamp }) => timestamp)) - now();
    const fits = ahead <= lead && ahead > lead - FITS_MS;
    if (!fits) lead = ahead > 0 && ahead <= CLOCK_SKEW_MS ? ahead : 0;
    return lead === 0 ? [...fixes] : fixes.map((fix) => ({ ...fix, timestamp: fix.timestamp - lead }));
  };
}
