export const DOUBLE_TAP_MS = 500;

export interface Tap {
  key: string;
  at: number;
}

/** Whether a tap on a row only repeats the last one, so that a double tap opens its screen once. */
export function sameTap(last: Tap | null | undefined, key: string, at: number): boolean {
  return last?.key === key && at >= last.at && at - last.at < DOUBLE_TAP_MS;
}
