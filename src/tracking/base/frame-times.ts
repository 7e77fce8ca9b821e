/** Frames that are off by less are merely late, or the two clocks have drifted a little. */
const OFF_MS = 3_000;

/**
 * Turns the times of sensor frames, in seconds of the sensors' own clock, into times of the phone's clock. Somebody may
 * set the phone's clock during a drive, so the difference between the two is taken anew once frames stay off for a
 * while, but not after a short burst of late ones.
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
