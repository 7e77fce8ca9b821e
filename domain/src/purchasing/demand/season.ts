import { monthDiff, monthOfYear, monthsEnding } from "../../foundation/months.ts";
import { mean, quantities, round3, sum, type QuantityRow } from "../../foundation/statistics.ts";
import { DEMAND_RULES } from "./rules.ts";

/**
 * How each calendar month compares with the year's mean, for forecasts. Most items have one by chance, so show people
 * only the seasons that are a `candidate` in the `DemandProfile`.
 */
export interface SeasonalIndexRecord {
  /** An index for each calendar month, January first. */
  indices: number[];
  years: number;
  /** The highest index less the lowest. */
  strength: number;
}

const MOST_YEARS = 3;
const PEAK = 1.15;
const TROUGH = 0.85;

/**
 * The season that the last two or three whole years agree on; null where they are too few, too small or agree on
 * nothing.
 */
export function seasonalIndex(series: readonly QuantityRow[], end: string): SeasonalIndexRecord | null {
  const span = series.reduce(
    (longest, { month, qty }) =>
      qty !== 0 && month <= end ? Math.max(longest, monthDiff(month, end) + 1) : longest,
    0,
  );
  return seasonOf(quantities(series, monthsEnding(end, 12 * MOST_YEARS)), span, end);
}

/** The same as `seasonalIndex`, from the totals of the last 36 months of a series that began `span` months ago. */
export function seasonOf(totals: readonly number[], span: number, end: string): SeasonalIndexRecord | null {
  const years = Math.min(MOST_YEARS, Math.floor(span / 12));
  if (years < 2 || span < DEMAND_RULES.seasonMinMonths) return null;
  const ratios = yearlyRatios(totals, years);
  if (!ratios) return null;

  const january = 12 - monthOfYear(end);
  const raw = Array.from({ length: 12 }, (_, month) => agreedFactor(ratios, (january + month) % 12));
  if (raw.every((factor) => factor === 1)) return null;
  const level = mean(raw);
  const indices = raw.map((factor) => round3(Math.min(4, Math.max(0.25, factor / level))));
  return { indices, years, strength: round3(Math.max(...indices) - Math.min(...indices)) };
}

/** Each month against the mean of its twelve, the latest year first; null when a year sold too little to tell. */
function yearlyRatios(totals: readonly number[], years: number): number[][] | null {
  const ratios: number[][] = [];
  for (let year = 0; year < years; year += 1) {
    const last = totals.length - 12 * year;
    const window = totals.slice(last - 12, last).map((qty) => Math.max(0, qty));
    const total = sum(window);
    if (total < DEMAND_RULES.seasonMinYearlyQty) return null;
    ratios.push(window.map((qty) => qty / (total / 12)));
  }
  return ratios;
}

/** A month stands out only when it does so in the same direction every year, and then is drawn towards 1. */
function agreedFactor(ratios: readonly (readonly number[])[], position: number): number {
  const { seasonMinDeviation, seasonShrink } = DEMAND_RULES;
  let lowest = Infinity;
  let highest = 0;
  let total = 0;
  for (const year of ratios) {
    lowest = Math.min(lowest, year[position]!);
    highest = Math.max(highest, year[position]!);
    total += year[position]!;
  }
  if (lowest < 1 + seasonMinDeviation && highest > 1 - seasonMinDeviation) return 1;
  const years = ratios.length;
  return 1 + ((total / years - 1) * years) / (years + seasonShrink);
}

/** The index of a month; 1 where the record has none. */
export function seasonalIndexOf({ indices }: Pick<SeasonalIndexRecord, "indices">, month: string): number {
  return indices[monthOfYear(month) - 1] ?? 1;
}

/** Calendar months, 1 to 12, that sell clearly more than the mean. */
export const peakMonths = ({ indices }: Pick<SeasonalIndexRecord, "indices">): number[] =>
  monthsWhere(indices, (index) => index >= PEAK);

/** Calendar months, 1 to 12, that sell clearly less than the mean. */
export const troughMonths = ({ indices }: Pick<SeasonalIndexRecord, "indices">): number[] =>
  monthsWhere(indices, (index) => index <= TROUGH);

function monthsWhere(indices: readonly number[], holds: (index: number) => boolean): number[] {
  return indices.flatMap((index, month) => (holds(index) ? [month + 1] : []));
}
