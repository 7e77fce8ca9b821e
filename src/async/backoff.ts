/** Doubles with every failed attempt: `base`, 2 × `base`, … up to `max`; 0 before the first failure. */
export function backoffMs(attempts: number, base = 2_000, max = 600_000): number {
  return attempts <= 0 ? 0 : Math.min(max, base * 2 ** (attempts - 1));
}

/**
 * Whether the time for another try has come. A time further ahead than any wait dates from before the clock was set
 * back, so it counts as past.
 */
export function isDue(retryAt: number, now: number, longestWaitMs: number): boolean {
  return retryAt <= now || retryAt > now + longestWaitMs;
}
