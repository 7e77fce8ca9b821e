import { monthsEnding } from "../../foundation/months.ts";
import { median, quantities, round3, rounded, type QuantityRow } from "../../foundation/statistics.ts";
import { type CleaningDriver, type OneOffOrder, type SpikeMonth } from "./drivers.ts";
import { type CustomerMonthLine, type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { DEMAND_RULES } from "./rules.ts";

const { bulkFactor, lookbackMonths, maxOneOffMonths, maxRepeatMonths, minShare } = DEMAND_RULES;
const { spikeFactor, spikeIsolation, spikeMinSellingMonths } = DEMAND_RULES;

/** What each customer took in each month, returns taken off, in the order of their first lines. */
export function customerMonthTotals(
  lines: readonly CustomerMonthLine[],
  months: readonly string[],
  { cashAccounts }: CustomerOptions = {},
): CustomerMonthLine[] {
  const byMonth = new Map(months.map((month) => [month, new Map<string, CustomerMonthLine>()]));
  const totals: CustomerMonthLine[] = [];
  for (const line of lines) {
    const customers = byMonth.get(line.month);
    if (!customers || cashAccounts?.has(line.customer)) continue;
    const known = customers.get(line.customer);
    if (known) {
      known.qty += line.qty;
      known.customerName ??= line.customerName;
    } else {
      const total = { ...line };
      customers.set(line.customer, total);
      totals.push(total);
    }
  }
  // Rounded, since a sum in fractions may leave a trace of a purchase that was returned in full.
  for (const total of totals) total.qty = round3(total.qty);
  return totals.filter(({ qty }) => qty > 0);
}

/** Bulk purchases that will not repeat, oldest month first. */
export function oneOffOrders(
  lines: readonly CustomerMonthLine[],
  typicalLine: number | null,
  months: readonly string[],
  options: CustomerOptions = {},
): OneOffOrder[] {
  return oneOffsAmong(customerMonthTotals(lines, months, options), typicalLine);
}

/** The same as `oneOffOrders`, from the totals of customers and months. */
export function oneOffsAmong(
  totals: readonly CustomerMonthLine[],
  typicalLine: number | null,
): OneOffOrder[] {
  const typical = typicalLine && typicalLine > 0 ? typicalLine : median(totals.map(({ qty }) => qty));
  if (!(typical > 0)) return [];
  const bulkFrom = rounded(bulkFactor * typical, 6);
  const bulk = totals.filter(({ qty }) => qty >= bulkFrom);
  if (bulk.length === 0) return [];

  const repeats = new Map<string, number>();
  const sold = new Map<string, number>();
  for (const { customer, month, qty } of totals) {
    repeats.set(customer, (repeats.get(customer) ?? 0) + 1);
    sold.set(month, (sold.get(month) ?? 0) + qty);
  }
  const single = bulk.filter(
    ({ customer, month, qty }) =>
      repeats.get(customer)! <= maxRepeatMonths && qty >= rounded(minShare * sold.get(month)!, 6),
  );
  const oneOffFrom = rounded(bulkFactor * usualSize(single), 6);
  return single
    .filter(({ qty }) => qty >= oneOffFrom)
    .sort((a, b) => (a.month === b.month ? b.qty - a.qty : a.month < b.month ? -1 : 1))
    .map(({ month, customer, customerName, qty }) => ({
      kind: "one_off_order",
      month,
      customer,
      customerName,
      qty: round3(qty),
      excess: round3(Math.max(0, qty - typical)),
    }));
}

/**
 * The size of single orders that is the item's usual trade, since it is reached in more than `maxOneOffMonths` months;
 * 0 where there are fewer such months. Each customer counts for one month, since a project that buys in two is still one
 * project. Orders of regular customers don't count: a site that takes 100 a month doesn't make projects of 400 usual.
 */
function usualSize(single: readonly CustomerMonthLine[]): number {
  const customers = new Set<string>();
  const sizeOfMonth = new Map<string, number>();
  for (const { customer, month, qty } of [...single].sort((a, b) => b.qty - a.qty)) {
    if (customers.has(customer) || sizeOfMonth.has(month)) continue;
    customers.add(customer);
    sizeOfMonth.set(month, qty);
  }
  return [...sizeOfMonth.values()][maxOneOffMonths] ?? 0;
}

/** The one month that stands far above all others, if there is one. */
export function spikeMonth(series: readonly QuantityRow[], months: readonly string[]): SpikeMonth | null {
  return spikeAmong(quantities(series, months), months);
}

/** The same as `spikeMonth`, from the quantity of each month. */
export function spikeAmong(sold: readonly number[], months: readonly string[]): SpikeMonth | null {
  const selling = sold.filter((qty) => qty > 0);
  if (selling.length < spikeMinSellingMonths) return null;
  const top = Math.max(...selling);
  const position = sold.indexOf(top);
  const second = Math.max(0, ...sold.filter((_, other) => other !== position));
  if (top < spikeIsolation * second || top < rounded(spikeFactor * median(selling), 6)) return null;
  return { kind: "spike_month", month: months[position]!, qty: round3(top), cap: round3(second) };
}

/** An item's sales up to `end` without what will not repeat, and what was taken out. */
export function regularSeries(
  history: Pick<DemandItemHistory, "customerMonths" | "typicalLine"> & { months: readonly QuantityRow[] },
  end: string,
  options: CustomerOptions = {},
): { series: QuantityRow[]; drivers: CleaningDriver[] } {
  const lookback = monthsEnding(end, lookbackMonths);
  const oneOffs = oneOffOrders(history.customerMonths, history.typicalLine, lookback, options);
  const series = history.months
    .filter(({ month }) => month <= end)
    .map(({ month, qty }) => ({ month, qty: regularQty(qty, month, oneOffs) }));
  const spike = spikeMonth(series, lookback);
  if (!spike) return { series, drivers: oneOffs };
  return {
    series: series.map((row) => (row.month === spike.month ? { ...row, qty: spike.cap } : row)),
    drivers: [...oneOffs, spike],
  };
}

/** What a month sold beyond its one-off orders. */
export function regularQty(sold: number, month: string, oneOffs: readonly OneOffOrder[]): number {
  let regular = sold;
  for (const order of oneOffs) if (order.month === month) regular -= order.excess;
  return round3(Math.max(0, regular));
}
