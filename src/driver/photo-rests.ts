import { type Clock } from "../async/clock";

const FIRST_REST_MS = 60_000;
const LONGEST_REST_MS = 3_600_000;

export type PhotoRests = ReturnType<typeof createPhotoRests>;

/**
 * Keeps photos that were uploaded in vain from leaving for a while, longer each time: a photo store that refuses them
 * would otherwise use up the driver's data. The attempts of their rows don't tell, since a dead zone makes many, too.
 */
export function createPhotoRests(clock: Pick<Clock, "now">) {
  const rests = new Map<string, { ms: number; endsAt: number }>();
  let latest = -Infinity;

  /** The phone's time. When it was set back, all rests end, since it no longer tells how long they have lasted. */
  function now(): number {
    const time = clock.now();
    if (time < latest) rests.forEach((rest) => (rest.endsAt = 0));
    latest = time;
    return time;
  }

  return {
    /** To be called with every answer to an upload, also a good one: the photo may still not be confirmed. */
    begin(id: string): void {
      const doubled = 2 * (rests.get(id)?.ms ?? 0);
      const ms = Math.min(Math.max(doubled, FIRST_REST_MS), LONGEST_REST_MS);
      rests.set(id, { ms, endsAt: now() + ms });
    },
    /** Epoch milliseconds; 0 when the photo doesn't rest. */
    endOf(id: string): number {
      const rest = rests.get(id);
      return rest && now() < rest.endsAt ? rest.endsAt : 0;
    },
    end: (id: string) => void rests.delete(id),
    /**
     * To be called when a photo has got through, since others may now, too. The lengths are halved, not forgotten: one
     * that always fails would begin at a minute again with each photo.
     */
    endAll: () => rests.forEach(({ ms }, id) => rests.set(id, { ms: ms / 2, endsAt: 0 })),
  };
}
