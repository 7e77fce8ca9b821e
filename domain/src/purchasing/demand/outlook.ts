import { type CategoryContext } from "./category-context.ts";
import { type DemandDriver } from "./drivers.ts";
import { type CleanHistory } from "./history.ts";
import { METHOD_RULES } from "./rules.ts";

/** What a method expects after a history's end; worked out only as far as it is asked for. */
export interface Outlook {
  /** 1 stands for the first month after the end. */
  ahead: (month: number) => number;
  drivers: () => DemandDriver[];
}

/** Null when the history does not support the method. */
export type OutlookOf = (history: CleanHistory, category: CategoryContext) => Outlook | null;

/** What was cleaned, and the months without stock among the last so many. */
export function cleaningDrivers(
  { months, censored, cleaning }: CleanHistory,
  lookback: number = METHOD_RULES.historyMonths,
): DemandDriver[] {
  const window = months.slice(-lookback);
  const emptyMonths = censored.filter((month) => window.includes(month));
  return emptyMonths.length === 0 ? [...cleaning] : [...cleaning, { kind: "stock_out", months: emptyMonths }];
}
