/** Time as modules see it: handed in, so that a test plays a whole day in a moment. */
export interface Clock {
  /** Epoch milliseconds. */
  now(): number;
  /** Runs `action` once after `ms`. Returns a function that calls this off. */
  after(ms: number, action: () => void): () => void;
}

export function pause(clock: Clock, ms: number): Promise<void> {
  return new Promise((resolve) => void clock.after(ms, resolve));
}
