/** The first rows of a long list, and how many are left out. */
export function firstRows<Row>(rows: readonly Row[], count: number): { shown: Row[]; more: number } {
  const shown = rows.slice(0, Math.max(0, count));
  return { shown, more: rows.length - shown.length };
}
