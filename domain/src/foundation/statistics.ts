export function sum(values: readonly number[]): number {
  let total = 0;
  for (let i = 0; i < values.length; i += 1) total += values[i]!;
  return total;
}

export function mean(values: readonly number[]): number {
  return values.length === 0 ? 0 : sum(values) / values.length;
}

export function median(values: readonly number[]): number {
  if (values.length === 0) return 0;
  const sorted = ascending(values);
  const middle = Math.floor(sorted.length / 2);
  return sorted.length % 2 === 1 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2;
}

/**
 * The value at a share of the sorted values, 0 for the smallest and 1 for the largest; between two values it is
 * interpolated.
 */
export function quantile(values: readonly number[], share: number): number {
  if (values.length === 0) return 0;
  const sorted = ascending(values);
  const rank = Math.min(1, Math.max(0, share)) * (sorted.length - 1);
  const below = sorted[Math.floor(rank)]!;
  const above = sorted[Math.ceil(rank)]!;
  return below + (above - below) * (rank - Math.floor(rank));
}

/** The variance of a whole population: divided by the count, not by one less. */
export function variance(values: readonly number[]): number {
  const centre = mean(values);
  return mean(values.map((value) => (value - centre) ** 2));
}

/** Rounds to `decimals`, halves towards positive infinity. For amounts in riyals there is `round2`. */
export function rounded(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale + 0;
}

export const round3 = (value: number) => rounded(value, 3);
export const round4 = (value: number) => rounded(value, 4);

function ascending(values: readonly number[]): number[] {
  return [...values].sort((a, b) => a - b);
}

export type QuantityRow = { month: string; qty: number };

/** The total of each month asked for, 0 where there is none. */
export function quantities(rows: readonly QuantityRow[], months: readonly string[]): number[] {
  const totals = new Map<string, number>();
  addByMonth(totals, rows);
  return months.map((month) => totals.get(month) ?? 0);
}

/** Several series added up into one, oldest month first. */
export function pooledSeries(series: readonly (readonly QuantityRow[])[]): QuantityRow[] {
  const totals = new Map<string, number>();
  for (const rows of series) addByMonth(totals, rows);
  return [...totals].map(([month, qty]) => ({ month, qty })).sort((a, b) => (a.month < b.month ? -1 : 1));
}

function addByMonth(totals: Map<string, number>, rows: readonly QuantityRow[]): void {
  for (const { month, qty } of rows) totals.set(month, (totals.get(month) ?? 0) + qty);
}
