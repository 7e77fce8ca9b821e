/** What must stay fast, beside the least that it could take, measured in the same run. */
export interface Measure {
  name: string;
  ms: number;
  baseline: string;
  baselineMs: number;
  limitMs: number;
  /** What else must hold; left out where there is only the time. */
  holds?: boolean;
}

/** How long one round takes: the median, so that a busy moment of the machine doesn't count. */
export function medianMs(work: () => unknown, rounds = 3): number {
  const times = Array.from({ length: rounds }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return medianOf(times);
}

export function medianOf(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!;
}
