import { pooledSeries, type QuantityRow, sum } from "../../foundation/statistics.ts";
import { type CalendarFit, fitCalendar } from "./calendar.ts";
import { type CleanHistory, type PreparedHistory, seasonQuantities } from "./history.ts";
import { seasonalIndex, type SeasonalIndexRecord } from "./season.ts";

/** What the items of a category show together, for items whose own history is too thin. */
export interface CategoryContext {
  season: SeasonalIndexRecord | null;
  calendar: CalendarFit | null;
}

export const EMPTY_CATEGORY: Readonly<CategoryContext> = { season: null, calendar: null };

const ACTIVE_MONTHS = 12;

/** Whether the item has sold within a year of the history's end. */
export function activeAt({ raw }: Pick<CleanHistory, "raw">): boolean {
  return raw.slice(-ACTIVE_MONTHS).some((qty) => qty > 0);
}

/**
 * The context of each category. Pass the histories of active items alone, since the others would dilute what a category
 * shows.
 */
export function categoryContexts(
  histories: readonly Pick<PreparedHistory, "category" | "seasonSeries">[],
  end: string,
): Map<string, CategoryContext> {
  const series = new Map<string, QuantityRow[][]>();
  for (const { category, seasonSeries } of histories) {
    if (!series.has(category)) series.set(category, []);
    series.get(category)!.push(seasonSeries);
  }
  return new Map([...series].map(([category, own]) => [category, contextFrom(pooledSeries(own), end)]));
}

/** The context of one category, from the histories of its active items. They end at the same month. */
export function contextOf(histories: readonly CleanHistory[], end: string): CategoryContext {
  const items = histories.map(seasonQuantities);
  const pooled = (histories[0]?.months ?? []).flatMap((month, position) => {
    const known = items.map((item) => item[position]).filter((qty) => qty != null);
    return known.length === 0 ? [] : [{ month, qty: sum(known) }];
  });
  return contextFrom(pooled, end);
}

function contextFrom(pooled: readonly QuantityRow[], end: string): CategoryContext {
  return { season: seasonalIndex(pooled, end), calendar: fitCalendar(pooled, end) };
}
