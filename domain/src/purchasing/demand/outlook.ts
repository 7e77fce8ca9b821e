import { type CategoryContext } from "./category-context.ts";
import { type DemandDriver } from "./drivers.ts";
import { type CleanHistory } from "./history.ts";
import { METHOD_RULES } from "./rules.ts";

/** What a method expects after a history's end; worked out only as far as it is asked for. */
export interface Outlook {
  /** What is expected for a month; 1 is the first month after the end. */
  ahead: (month: number) => number;
  drivers: () => DemandDriver[];
}

/** Null when the history does not support the method. */
export type OutlookOf = (history: CleanHistory, category: CategoryContext) => Outlook | null;

/** Tells what was cleaned from a history, and which of its last `lookback` months were without stock. */
export function cleaningDrivers(
  { months, censored, cleaning }: CleanHistory,
  lookback: number = METHOD_RULES.historyMonths,
): DemandDriver[] {
  const window = months.slice(-lookback);
  const emptyMonths = censored.filter((month) => window.includes(month));
  return emptyMonths.length === 0 ? [...cleaning] : [...cleaning, { kind: "stock_out", months: emptyMonths }];
}
