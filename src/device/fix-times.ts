import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";

interface Timed {
  timestamp: number;
}

/** Batches after which a lead is forgotten: somebody may have set the phone's clock right. */
const REMEMBERED = 20;

/**
 * Fixes carry the satellites' time. On a phone whose clock is a second slow they would all come from the future
 * and be thrown away, so they are moved back by what the satellites are ahead. A batch that arrives late makes that
 * lead look smaller, so the largest of the latest batches counts for all. With a lead of its own for each batch,
 * two fixes would move apart or together, and the speed between them would be wrong.
 */
export function createFixTimes(now: () => number) {
  const leads: number[] = [];
  return <Fix extends Timed>(fixes: readonly Fix[]): Fix[] => {
    const ahead = Math.max(...fixes.map(({ timestamp }) => timestamp)) - now();
    leads.push(ahead <= CLOCK_SKEW_MS ? ahead : 0);
    if (leads.length > REMEMBERED) leads.shift();
    const lead = Math.max(0, ...leads);
    return fixes.map((fix) => ({ ...fix, timestamp: fix.timestamp - lead }));
  };
}
