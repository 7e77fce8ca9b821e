import { monthDiff, monthsEnding } from "../../foundation/months.ts";
import { mean, type QuantityRow } from "../../foundation/statistics.ts";
import { type ClassStats, classStats } from "./classify.ts";
import { customerMonthTotals, excessIn, oneOffsAmong, spikeAmong } from "./cleaning.ts";
import { type CleaningDriver } from "./drivers.ts";
import { type CustomerMonthLine, type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { CLASS_RULES, DEMAND_RULES, METHOD_RULES } from "./rules.ts";
import { type SeasonalIndexRecord, seasonOf } from "./season.ts";
import { type StockBook, stockBook, stockOutsIn } from "./stock-outs.ts";
import { type DemandClass } from "./vocabulary.ts";

const { historyMonths, levelLookback, levelMonths } = METHOD_RULES;
const { baseMonths, lookbackMonths } = DEMAND_RULES;

/** The category of items without one. */
export const OTHER_CATEGORY = "other";

export function categoryKey(category: string | null | undefined): string {
  return category?.trim() || OTHER_CATEGORY;
}

/** An item's last 36 months as the forecast methods read them. */
export interface PreparedHistory {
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
  /** The clean months, with a mean month in place of those out of stock. */
  seasonSeries: QuantityRow[];
  itemSeason: SeasonalIndexRecord | null;
  cleaning: CleaningDriver[];
  stats: ClassStats;
  demandClass: DemandClass;
}

/** An item's rows by month, read once for all the ends at which its history is prepared. */
export interface ItemBook {
  item: DemandItemHistory;
  stock: StockBook;
  customers: CustomerMonthLine[];
}

export function prepareHistory(
  item: DemandItemHistory,
  end: string,
  options: CustomerOptions = {},
): PreparedHistory {
  return prepareHistories([itemBook(item, end, 0, options)], end)[0]!;
}

/** For histories that end at `end` or up to `earlier` months before. */
export function itemBook(
  item: DemandItemHistory,
  end: string,
  earlier: number,
  options: CustomerOptions,
): ItemBook {
  return {
    item,
    stock: stockBook(item.months, monthsEnding(end, historyMonths + earlier)),
    customers: customerMonthTotals(item.customerMonths, monthsEnding(end, lookbackMonths + earlier), options),
  };
}

export function prepareHistories(books: readonly ItemBook[], end: string): PreparedHistory[] {
  const months = monthsEnding(end, historyMonths);
  return books.map((book) => historyFrom(book, months));
}

function historyFrom({ item, stock, customers }: ItemBook, months: readonly string[]): PreparedHistory {
  const end = months[months.length - 1]!;
  const lookback = months.slice(-lookbackMonths);
  const start = monthDiff(stock.months[0]!, months[0]!);
  const sales = stock.sales.slice(start, start + months.length);
  const isPresent = (position: number) => !Number.isNaN(sales[position]);

  const bought = customers.filter(({ month }) => month >= lookback[0]! && month <= end);
  const oneOffs = oneOffsAmong(bought, item.typicalLine);
  const regular = months.map((month, position) =>
    isPresent(position) ? Math.max(0, sales[position]! - excessIn(month, oneOffs)) : 0,
  );
  const spike = spikeAmong(regular.slice(-lookbackMonths), lookback);
  if (spike) regular[months.indexOf(spike.month)] = spike.cap;

  const { months: censored, longGapMonths } = stockOutsIn(stock, end);
  const clean = months.map((month, position) =>
    isPresent(position) && !censored.includes(month) ? regular[position]! : null,
  );
  const usual = mean(clean.filter((qty) => qty !== null));
  const filled = clean.map((qty, position) => qty ?? (isPresent(position) ? usual : 0));
  const firstSale = filled.findIndex((qty) => qty !== 0);
  const stats = classStats(
    clean
      .slice(-CLASS_RULES.months)
      .filter((_, position) => !censored.includes(months[position + months.length - CLASS_RULES.months]!))
      .map((qty) => qty ?? 0),
  );
  return {
    itemCode: item.itemCode,
    category: categoryKey(item.category),
    end,
    months,
    raw: sales.map((qty) => (Number.isNaN(qty) ? 0 : qty)),
    clean,
    censored,
    currentLongGap: months.slice(months.findLastIndex((month) => !longGapMonths.includes(month)) + 1),
    seasonSeries: months
      .map((month, position) => ({ month, qty: filled[position]! }))
      .filter((_, position) => isPresent(position)),
    itemSeason: firstSale < 0 ? null : seasonOf(filled, months.length - firstSale, end),
    cleaning: spike ? [...oneOffs, spike] : oneOffs,
    stats,
    demandClass: stats.class,
  };
}

export interface CleanLevel {
  level: number;
  /** Those that it is the mean of; they need not be neighbours. */
  months: string[];
}

/** The mean of the latest known clean months, or null where the last year has none. */
export function cleanLevel({ months, clean }: Pick<PreparedHistory, "months" | "clean">): CleanLevel | null {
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
export function stockOutInBase({ months, censored }: Pick<PreparedHistory, "months" | "censored">): boolean {
  return months.slice(-baseMonths).some((month) => censored.includes(month));
}

/** How much the item changes from month to month: the error of guessing that nothing will change. */
export function naiveScale({ clean }: Pick<PreparedHistory, "clean">): number | null {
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
