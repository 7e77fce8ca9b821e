import { pooledSeries, type QuantityRow } from "../../foundation/statistics.ts";
import { type CalendarFit, fitCalendar } from "./calendar.ts";
import { type PreparedHistory } from "./history.ts";
import { seasonalIndex, type SeasonalIndexRecord } from "./season.ts";

/** What the items of a category tell together, for those whose own history is too thin. */
export interface CategoryContext {
  season: SeasonalIndexRecord | null;
  calendar: CalendarFit | null;
}

export const EMPTY_CATEGORY: Readonly<CategoryContext> = { season: null, calendar: null };

const ACTIVE_MONTHS = 12;

/** Whether the item has sold within a year of the history's end. */
export function activeAt({ raw }: Pick<PreparedHistory, "raw">): boolean {
  return raw.slice(-ACTIVE_MONTHS).some((qty) => qty > 0);
}

/** For histories of active items alone: the rest would only dilute what a category shows. */
export function categoryContexts(
  histories: readonly Pick<PreparedHistory, "category" | "seasonSeries">[],
  end: string,
): Map<string, CategoryContext> {
  const members = new Map<string, QuantityRow[][]>();
  for (const { category, seasonSeries } of histories) {
    if (!members.has(category)) members.set(category, []);
    members.get(category)!.push(seasonSeries);
  }
  return new Map(
    [...members].map(([category, series]) => {
      const pooled = pooledSeries(series);
      return [category, { season: seasonalIndex(pooled, end), calendar: fitCalendar(pooled, end) }];
    }),
  );
}
