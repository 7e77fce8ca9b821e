import { monthOfYear, shiftYearMonth } from "../../foundation/months.ts";
import { mean, pooledSeries, type QuantityRow } from "../../foundation/statistics.ts";
import { DEMAND_RULES } from "./rules.ts";

const WINDOW_MONTHS = 36;
const FEWEST_MONTHS = 6;

/** Whole or partial years of a group that can be compared month by month. */
export interface YearBlocks {
  /** Oldest first; in each the months in their order, with their share of the year's mean month. */
  years: { month: string; share: number }[][];
  yearlyQty: number;
}

/**
 * The years of a group up to `end`; null where years or their common months are too few, or one of the years sold too
 * little to tell.
 */
export function yearBlocks(series: readonly QuantityRow[], end: string): YearBlocks | null {
  let years = yearsOf(series, end);
  // The oldest year may have only its last months and the latest only its first, with too few in common.
  while (years.length > 2 && commonMonths(years).length < FEWEST_MONTHS) years = years.slice(1);
  const common = commonMonths(years);
  if (years.length < 2 || common.length < FEWEST_MONTHS) return null;

  const levels = years.map((year) =>
    mean(year.filter(({ month }) => common.includes(monthOfYear(month))).map(({ qty }) => qty)),
  );
  if (levels.some((level) => level * 12 < DEMAND_RULES.seasonMinYearlyQty)) return null;
  return {
    years: years.map((year, position) =>
      year.map(({ month, qty }) => ({ month, share: qty / levels[position]! })),
    ),
    yearlyQty: mean(levels.map((level) => level * 12)),
  };
}

/** The months with an entry, as years that have enough of them. */
function yearsOf(series: readonly QuantityRow[], end: string): QuantityRow[][] {
  const first = shiftYearMonth(end, 1 - WINDOW_MONTHS);
  const years = new Map<string, QuantityRow[]>();
  for (const { month, qty } of pooledSeries([series])) {
    if (month < first || month > end) continue;
    const year = month.slice(0, 4);
    if (!years.has(year)) years.set(year, []);
    years.get(year)!.push({ month, qty: Math.max(0, qty) });
  }
  return [...years.values()].filter((months) => months.length >= FEWEST_MONTHS);
}

/** The calendar months that every year has. */
function commonMonths([oldest = [], ...others]: readonly QuantityRow[][]): number[] {
  return oldest
    .map(({ month }) => monthOfYear(month))
    .filter((common) => others.every((year) => year.some(({ month }) => monthOfYear(month) === common)));
}

/** For each calendar month that two years have, its positions in the list of all months, one year after the other. */
export function comparableMonths({ years }: YearBlocks): number[][] {
  const places = Array.from({ length: 12 }, (): number[] => []);
  years.flat().forEach(({ month }, place) => places[monthOfYear(month) - 1]!.push(place));
  return places.filter(({ length }) => length >= 2);
}
