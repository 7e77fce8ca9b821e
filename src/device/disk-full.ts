/** SQLite and Android each have their own words for it. */
export function isDiskFull(error: unknown): boolean {
  return /disk is full|no space left/i.test(String(error));
}
