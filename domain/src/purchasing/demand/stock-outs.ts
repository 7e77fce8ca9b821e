import { monthDiff, monthsEnding } from "../../foundation/months.ts";
import { median, round3, rounded } from "../../foundation/statistics.ts";
import { type MovementMonth } from "./input.ts";
import { STOCK_OUT_RULES } from "./rules.ts";

const { coverFraction, maxCensoredRun, minSellingMonths, saleWithinMonths } = STOCK_OUT_RULES;

/**
 * An item's movement with a place for every month. What is not known is NaN, since every comparison with it is false.
 */
export interface StockBook {
  /** Oldest first, without a gap. */
  months: readonly string[];
  sales: number[];
  /** What the shelf could give, by the year's opening stock and all that came and went since. */
  available: number[];
}

/**
 * Reads an item's movement into a book. Quantities are rounded to thousandths, since otherwise a month that sold 0.3
 * and 0.6 of 0.9 would seem to have a trace left.
 */
export function stockBook(rows: readonly MovementMonth[], months: readonly string[]): StockBook {
  const byMonth: (MovementMonth | undefined)[] = months.map(() => undefined);
  for (const row of rows) {
    const position = monthDiff(months[0]!, row.month);
    if (position >= 0 && position < months.length) byMonth[position] = row;
  }
  const sales = byMonth.map((row) => round3(row?.sales ?? NaN));
  let balance = NaN;
  const available = byMonth.map((row, position) => {
    if (months[position]!.endsWith("-01")) balance = row?.opening ?? NaN;
    const stock = round3(balance + (row?.purchases ?? NaN));
    balance = round3(stock - sales[position]!);
    return stock;
  });
  return { months, sales, available };
}

export interface StockOutScan {
  /** Months whose sales say nothing about demand, as the shelf was empty. */
  months: string[];
  /** Absences too long to blame on the shelf: nobody asked for the item. */
  longGapMonths: string[];
  /** Months that sold although the books had no stock. */
  driftMonths: number;
  /** The median of the months that sold. */
  typical: number;
  sellingMonths: number;
}

/** The months up to `end` in which the item was out of stock, by the book balance of each calendar year. */
export function stockOutMonths(
  rows: readonly MovementMonth[],
  end: string,
  months: number = STOCK_OUT_RULES.months,
): StockOutScan {
  const sinceJanuary = 11;
  return stockOutsIn(stockBook(rows, monthsEnding(end, months + sinceJanuary)), end, months);
}

export function stockOutsIn(
  { months, sales, available }: StockBook,
  end: string,
  length: number = STOCK_OUT_RULES.months,
): StockOutScan {
  const last = monthDiff(months[0]!, end);
  const first = last - length + 1;
  const selling = sales.slice(first, last + 1).filter((qty) => qty > 0);
  const typical = median(selling);
  const scan: StockOutScan = {
    months: [],
    longGapMonths: [],
    driftMonths: 0,
    typical,
    sellingMonths: selling.length,
  };
  if (selling.length < minSellingMonths) return scan;

  const emptyUpTo = rounded(coverFraction * typical, 6);
  const isEmpty = (position: number) =>
    available[position]! <= emptyUpTo && sales[position]! <= Math.max(0, available[position]!);
  let position = first;
  while (position <= last) {
    const start = position;
    while (position <= last && isEmpty(position)) position += 1;
    if (position > start) {
      const soldBefore = sales.slice(Math.max(0, start - saleWithinMonths), start).some((qty) => qty > 0);
      const censored = soldBefore && position - start <= maxCensoredRun;
      (censored ? scan.months : scan.longGapMonths).push(...months.slice(start, position));
    } else {
      if (available[position]! < 0 && sales[position]! > 0) scan.driftMonths += 1;
      position += 1;
    }
  }
  return scan;
}
