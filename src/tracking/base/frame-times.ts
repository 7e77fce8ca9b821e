/** Frames off by less come late, or the clocks drift. */
const OFF_MS = 3_000;

/**
 * Puts the times of sensor frames, in seconds on the sensors' own clock, on the phone's. Somebody may set that one
 * during a drive: the difference is taken anew once frames stay off. A burst of late ones is no reason.
 */
export function createFrameTimes(now: () => number) {
  let offset: number | null = null;
  let other: { since: number; offset: number } | null = null;
  return (timestamp: number): number => {
    const at = now();
    const seen = at - timestamp * 1000;
    offset ??= seen;
    if (Math.abs(seen - offset) <= OFF_MS) other = null;
    // The least late frame tells the difference best.
    else other = { since: other?.since ?? at, offset: Math.min(seen, other?.offset ?? seen) };
    if (other && Math.abs(at - other.since) > OFF_MS) {
      ({ offset } = other);
      other = null;
    }
    return Math.round(offset + timestamp * 1000);
  };
}
