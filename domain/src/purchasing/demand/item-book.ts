/*
 * Turns an item's raw rows into the histories that forecasts are made from, at one or several end
 * months. The work is split in two: itemBook reads the rows once for a whole run of ends, and
 * cleanHistories then cuts a window out of each book for one end. That end has to be among those
 * the book was made for, or its one-off orders and months may be lacking. Cleaning runs in a fixed
 * order: one-off orders, then a spike, then the months that are unknown.
 */
import { monthDiff, monthsEnding } from "../../foundation/months.ts";
import { classStats } from "./classify.ts";
import { customerMonthTotals, oneOffsAmong, regularQty, spikeAmong } from "./cleaning.ts";
import { type OneOffOrder } from "./drivers.ts";
import { categoryKey, type CleanHistory, seasonQuantities } from "./history.ts";
import { type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { CLASS_RULES, DEMAND_RULES, METHOD_RULES } from "./rules.ts";
import { seasonOf } from "./season.ts";
import { type StockBook, stockBook, stockOutsIn } from "./stock-outs.ts";

const { historyMonths } = METHOD_RULES;
const { lookbackMonths } = DEMAND_RULES;

/** An item's rows by month, read once for all the months at which its history is prepared. */
export interface ItemBook {
  item: DemandItemHistory;
  stock: StockBook;
  /** The one-off orders in the year up to each end month; an end without any is missing. */
  oneOffs: ReadonlyMap<string, OneOffOrder[]>;
}

/**
 * `ends` must hold at least one month and be consecutive, oldest first, since the ranges are
 * counted back from the last one and matched by position.
 */
export function itemBook(
  item: DemandItemHistory,
  ends: readonly string[],
  options: CustomerOptions = {},
): ItemBook {
  checkMovement(item);
  const last = ends[ends.length - 1]!;
  // Long enough for the window of the earliest end as well: three ends with 36 months each need 36
  // + 3 - 1 = 38 months.
  const stock = stockBook(item.months, monthsEnding(last, historyMonths + ends.length - 1));
  const lookback = monthsEnding(last, lookbackMonths + ends.length - 1);
  const totals = customerMonthTotals(item.customerMonths, lookback, options);
  const oneOffs = new Map<string, OneOffOrder[]>();
  ends.forEach((end, position) => {
    // `lookback[position]` is the first month of the lookback for that end. With 12 months and the
    // ends 2026-05 and 2026-06 the list starts at 2025-06, and the second end starts at 2025-07.
    // Purchases after an end are left out, so they can't influence what counts as a one-off order
    // there.
    const bought = totals.filter(({ month }) => month >= lookback[position]! && month <= end);
    const orders = oneOffsAmong(bought, item.typicalLine);
    if (orders.length > 0) oneOffs.set(end, orders);
  });
  return { item, stock, oneOffs };
}

function checkMovement({ itemCode, months }: DemandItemHistory): void {
  const seen = new Set<string>();
  for (const { month } of months) {
    if (seen.has(month)) throw new Error(`Item ${itemCode} has two movement rows for ${month}`);
    seen.add(month);
  }
}

export function cleanHistories(books: readonly ItemBook[], end: string): CleanHistory[] {
  const months = monthsEnding(end, historyMonths);
  return books.map((book) => historyFrom(book, months, end));
}

function historyFrom(
  { item, stock, oneOffs }: ItemBook,
  months: readonly string[],
  end: string,
): CleanHistory {
  // The offset of this window within the longer book; the book must not start later than the
  // window.
  const start = monthDiff(stock.months[0]!, months[0]!);
  const sales = stock.sales.slice(start, start + months.length);
  // NaN marks a month without a row. `sales` keeps the mark, because `raw` can no longer tell such
  // a month from one that sold nothing.
  const raw = sales.map((qty) => (Number.isNaN(qty) ? 0 : qty));
  const { months: censored, longGapMonths } = stockOutsIn(stock, end);

  const orders = oneOffs.get(end) ?? [];
  const regular = raw.map((qty, position) => regularQty(qty, months[position]!, orders));
  const lookback = months.slice(-lookbackMonths);
  // The spike is sought after the one-off orders are out, so that a month already explained by an
  // order isn't judged by its full quantity.
  const spike = spikeAmong(regular.slice(-lookbackMonths), lookback);
  if (spike) regular[months.indexOf(spike.month)] = spike.cap;

  const clean = regular.map((qty, position) =>
    Number.isNaN(sales[position]) || censored.includes(months[position]!) ? null : qty,
  );
  // Stocked-out months carry the mean here and missing ones 0, so an empty shelf doesn't pass for
  // a seasonal low.
  const seasonal = seasonQuantities({ months, clean, censored }).map((qty) => qty ?? 0);
  const firstSale = seasonal.findIndex((qty) => qty !== 0);
  // Must not be negative, so the history has to be at least as long as the class window.
  const firstOfClass = months.length - CLASS_RULES.months;
  // Stocked-out months are dropped while missing ones count as 0. Both are null in `clean`, so the
  // filter needs `censored`, and it adds `firstOfClass` because its positions start at the slice.
  const stats = classStats(
    clean
      .slice(firstOfClass)
      .filter((_, position) => !censored.includes(months[firstOfClass + position]!))
      .map((qty) => qty ?? 0),
  );
  return {
    itemCode: item.itemCode,
    category: categoryKey(item.category),
    end,
    months,
    raw,
    clean,
    censored,
    currentLongGap: months.slice(months.findLastIndex((month) => !longGapMonths.includes(month)) + 1),
    itemSeason: firstSale < 0 ? null : seasonOf(seasonal, months.length - firstSale, end),
    cleaning: spike ? [...orders, spike] : orders,
    stats,
    demandClass: stats.class,
  };
}
