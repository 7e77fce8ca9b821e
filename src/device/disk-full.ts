/** Whether an error tells of a full disk, for which SQLite and Android each have their own words. */
export function isDiskFull(error: unknown): boolean {
  return /disk is full|no space left/i.test(String(error));
}
