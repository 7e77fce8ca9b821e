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
      const last = rests.get(id);
      const ms = last ? Math.min(2 * last.ms, LONGEST_REST_MS) : FIRST_REST_MS;
      rests.set(id, { ms, endsAt: now() + ms });
    },
    /** Epoch milliseconds; 0 when the photo doesn't rest. */
    endOf(id: string): number {
      const rest = rests.get(id);
      return rest && now() < rest.endsAt ? rest.endsAt : 0;
    },
    end: (id: string) => void rests.delete(id),
    endAll: () => rests.clear(),
  };
}
