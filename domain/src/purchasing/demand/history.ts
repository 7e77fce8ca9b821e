import { mean, type QuantityRow } from "../../foundation/statistics.ts";
import { type ClassStats } from "./classify.ts";
import { type CleaningDriver } from "./drivers.ts";
import { DEMAND_RULES, METHOD_RULES } from "./rules.ts";
import { type SeasonalIndexRecord } from "./season.ts";
import { type DemandClass } from "./vocabulary.ts";

const { levelLookback, levelMonths } = METHOD_RULES;

/** The category of items without one. */
export const OTHER_CATEGORY = "other";

export function categoryKey(category: string | null | undefined): string {
  return category?.trim() || OTHER_CATEGORY;
}

/** An item's last 36 months as the forecast methods read them. */
export interface CleanHistory {
  itemCode: string;
  category: string;
  end: string;
  /** Oldest first, as are the lists beside it. */
  months: readonly string[];
  /** Sales as they were, 0 for a month that is missing. */
  raw: number[];
  /** Regular sales; null for a month that is missing or was out of stock. */
  clean: (number | null)[];
  /** Months out of stock. */
  censored: string[];
  /** Months of an absence that still lasts. */
  currentLongGap: string[];
  itemSeason: SeasonalIndexRecord | null;
  cleaning: CleaningDriver[];
  stats: ClassStats;
  demandClass: DemandClass;
}

export interface PreparedHistory extends CleanHistory {
  /** What the item adds to the season of its category: the clean months, and a mean month for each one out of stock. */
  seasonSeries: QuantityRow[];
}

export function seasonSeriesOf(history: CleanHistory): QuantityRow[] {
  return seasonQuantities(history).flatMap((qty, position) =>
    qty === null ? [] : [{ month: history.months[position]!, qty }],
  );
}

/** The quantities of `seasonSeriesOf` with a place for every month; null for a month that is missing. */
export function seasonQuantities({
  months,
  clean,
  censored,
}: Pick<CleanHistory, "months" | "clean" | "censored">): readonly (number | null)[] {
  if (censored.length === 0) return clean;
  const usual = mean(clean.filter((qty) => qty !== null));
  return clean.map((qty, position) => qty ?? (censored.includes(months[position]!) ? usual : null));
}

export interface CleanLevel {
  level: number;
  /** The months that the level is the mean of; they need not be neighbours. */
  months: string[];
}

/** The mean of the latest known clean months, or null where the last year has none. */
export function cleanLevel({ months, clean }: Pick<CleanHistory, "months" | "clean">): CleanLevel | null {
  const known: number[] = [];
  const from: string[] = [];
  const oldest = Math.max(0, clean.length - levelLookback);
  for (let position = clean.length - 1; position >= oldest && known.length < levelMonths; position -= 1) {
    const qty = clean[position];
    if (qty == null) continue;
    known.unshift(qty);
    from.unshift(months[position]!);
  }
  return known.length === 0 ? null : { level: mean(known), months: from };
}

/** Whether the item was out of stock in one of the months that a plain average takes. */
export function stockOutInBase({ months, censored }: Pick<CleanHistory, "months" | "censored">): boolean {
  return months.slice(-DEMAND_RULES.baseMonths).some((month) => censored.includes(month));
}

/** How much the item changes from month to month: the error of guessing that nothing will change. */
export function naiveScale({ clean }: Pick<CleanHistory, "clean">): number | null {
  let changes = 0;
  let total = 0;
  for (let position = 1; position < clean.length; position += 1) {
    const before = clean[position - 1];
    const qty = clean[position];
    if (before == null || qty == null) continue;
    changes += 1;
    total += Math.abs(qty - before);
  }
  return changes < 2 || total === 0 ? null : total / changes;
}
