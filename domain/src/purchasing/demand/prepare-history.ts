import { type PreparedHistory, seasonSeriesOf } from "./history.ts";
import { type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { itemBook, cleanHistories } from "./item-book.ts";

/** An item's sales up to `end` without what will not repeat and what an empty shelf hid. */
export function prepareHistory(
  item: DemandItemHistory,
  end: string,
  options: CustomerOptions = {},
): PreparedHistory {
  const [history] = cleanHistories([itemBook(item, [end], options)], end);
  return { ...history!, seasonSeries: seasonSeriesOf(history!) };
}
