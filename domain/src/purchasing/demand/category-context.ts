import { pooledSeries, type QuantityRow } from "../../foundation/statistics.ts";
import { type CalendarFit, fitCalendar } from "./calendar.ts";
import { type CleanHistory, type PreparedHistory } from "./history.ts";
import { seasonalIndex, type SeasonalIndexRecord } from "./season.ts";

/** What the items of a category tell together, for those whose own history is too thin. */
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

/** For histories of active items alone: the rest would only dilute what a category shows. */
export function categoryContexts(
  histories: readonly Pick<PreparedHistory, "category" | "seasonSeries">[],
  end: string,
): Map<string, CategoryContext> {
  return contextsFrom(histories, ({ seasonSeries }) => seasonSeries, end);
}

/** Takes the series one category at a time: those of a whole catalogue would fill the memory. */
export function contextsFrom<History extends { category: string }>(
  histories: readonly History[],
  seriesOf: (history: History) => QuantityRow[],
  end: string,
): Map<string, CategoryContext> {
  const members = new Map<string, History[]>();
  for (const history of histories) {
    if (!members.has(history.category)) members.set(history.category, []);
    members.get(history.category)!.push(history);
  }
  return new Map(
    [...members].map(([category, own]) => {
      const pooled = pooledSeries(own.map(seriesOf));
      return [category, { season: seasonalIndex(pooled, end), calendar: fitCalendar(pooled, end) }];
    }),
  );
}
