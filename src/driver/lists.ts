/** The first rows of a long list, and how many are left out. */
export function firstRows<Row>(rows: readonly Row[], count: number): { shown: Row[]; more: number } {
  const shown = rows.slice(0, Math.max(0, count));
  return { shown, more: rows.length - shown.length };
}

export const DOUBLE_TAP_MS = 500;

export interface Tap {
  key: string;
  at: number;
}

/** Whether a tap on a row only repeats the last one, so that a double tap opens its screen once. */
export function sameTap(last: Tap | null | undefined, key: string, at: number): boolean {
  return last?.key === key && at >= last.at && at - last.at < DOUBLE_TAP_MS;
}
