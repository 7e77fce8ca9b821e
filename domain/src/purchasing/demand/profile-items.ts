/*
 * Works out the figures that describe a set of items: their classes, their dependence on single
 * customers, their months without stock, and what cleaning removed. The four exported functions
 * are independent of each other and leave their inputs unchanged. They reduce items or prepared
 * histories to counts, rounded sums and shares. Samples are cut to a given size after sorting by
 * weight, with the item code settling ties so that the result is stable.
 */
import { compareTexts } from "../../collation.ts";
import { median, round3, sum } from "../../foundation/statistics.ts";
import { topCustomerShare } from "./customers.ts";
import { type PreparedHistory } from "./history.ts";
import { type DemandItemHistory } from "./input.ts";
import { type DemandProfile } from "./profile-records.ts";
import { CLASS_RULES, CONCENTRATION_BUCKETS, DEMAND_RULES, STOCK_OUT_RULES } from "./rules.ts";
import { stockOutMonths } from "./stock-outs.ts";
import { DEMAND_CLASSES, type DemandClass } from "./vocabulary.ts";

const VOLUME_MONTHS = 12;
/** An item depends on one customer from this share on. */
const CONCENTRATED = 0.5;

/** How many items each class has, and its share of all that was sold in a year. */
export function classFigures(histories: readonly PreparedHistory[]): DemandProfile["classes"] {
  const counts = zeroForEachClass();
  const volumes = zeroForEachClass();
  for (const { demandClass, raw } of histories) {
    counts[demandClass] += 1;
    // A month with more returns than sales counts as 0, so it cannot lower the volume of its
    // class.
    volumes[demandClass] += sum(raw.slice(-VOLUME_MONTHS).map((qty) => Math.max(0, qty)));
  }
  const total = sum(Object.values(volumes));
  const volumeShare = zeroForEachClass();
  // Without any sales each share is 0 instead of a division by zero. Shares are rounded one by
  // one, so three equal classes give 0.333 each and add up to 0.999.
  for (const name of DEMAND_CLASSES) volumeShare[name] = total > 0 ? round3(volumes[name] / total) : 0;
  return { months: CLASS_RULES.months, counts, volumeShare };
}

const zeroForEachClass = () =>
  Object.fromEntries(DEMAND_CLASSES.map((name) => [name, 0])) as Record<DemandClass, number>;

/** How much items depend on their top customer. */
export function concentrationFigures(
  items: readonly DemandItemHistory[],
  months: readonly string[],
  cashAccounts: ReadonlySet<string>,
  sampleSize: number,
): DemandProfile["concentration"] {
  // Items for which no top customer can be told drop out, so `items` below counts just those with
  // a share.
  const rows = items.flatMap(({ itemCode, customerMonths }) => {
    const top = topCustomerShare(customerMonths, months, { cashAccounts });
    return top ? [{ itemCode, share: top.share, customers: top.customers, total: top.total }] : [];
  });
  const shares = rows.map(({ share }) => share);
  return {
    months: months.length,
    items: rows.length,
    median: rows.length > 0 ? round3(median(shares)) : null,
    buckets: CONCENTRATION_BUCKETS.slice(1).map((below, position) => {
      // `slice(1)` shifts the positions by one, so the same position in the full list is the lower
      // bound.
      const from = CONCENTRATION_BUCKETS[position]!;
      // The lower bound belongs to the bucket and the upper one does not, so a share on a boundary
      // is counted once.
      const count = shares.filter((share) => share >= from && share < below).length;
      // A bound above 1 lets a bucket take in a share of exactly 1; it is shown as 1.
      return { from, to: Math.min(1, below), count };
    }),
    sample: rows
      .filter(({ share }) => share >= CONCENTRATED)
      .sort((a, b) => b.total - a.total || compareTexts(a.itemCode, b.itemCode))
      .slice(0, sampleSize),
  };
}

interface ItemMonths {
  itemCode: string;
  months: string[];
}

/** Where empty shelves hid the demand, and where nobody asked for an item for long. */
export function stockOutFigures(
  items: readonly DemandItemHistory[],
  end: string,
  sampleSize: number,
): DemandProfile["stockOuts"] {
  // Each item is scanned once, and both summaries below draw on the same scan.
  const scans = items.map(({ itemCode, months }) => ({ itemCode, scan: stockOutMonths(months, end) }));
  // Used for stock-outs and for long gaps. Items without such months are left out first; that
  // filter also makes a new array, so sorting does not reorder `found`.
  const summary = (found: ItemMonths[]) => {
    const affected = found.filter(({ months }) => months.length > 0);
    // Two items with 3 and 1 months give `items` 2 and `itemMonths` 4, even when the sample shows
    // just one of them.
    return {
      items: affected.length,
      itemMonths: sum(affected.map(({ months }) => months.length)),
      sample: affected
        .sort((a, b) => b.months.length - a.months.length || compareTexts(a.itemCode, b.itemCode))
        .slice(0, sampleSize),
    };
  };
  // The summary of stock-outs is spread into the result itself, while that of long gaps stays
  // under its own key.
  return {
    months: STOCK_OUT_RULES.months,
    itemsWithDemand: scans.filter(({ scan }) => scan.sellingMonths >= STOCK_OUT_RULES.minSellingMonths)
      .length,
    driftMonths: sum(scans.map(({ scan }) => scan.driftMonths)),
    ...summary(scans.map(({ itemCode, scan }) => ({ itemCode, months: scan.months }))),
    longGaps: summary(scans.map(({ itemCode, scan }) => ({ itemCode, months: scan.longGapMonths }))),
  };
}

/** How much was taken out of the sales as one-off orders and spikes, beside all that was invoiced. */
export function cleaningFigures(
  items: readonly DemandItemHistory[],
  histories: readonly PreparedHistory[],
  detail: readonly string[],
): DemandProfile["cleaning"] {
  // Kept as one list for each item, so that items with an order and the orders themselves can both
  // be counted.
  const oneOffs = histories.map(({ cleaning }) =>
    cleaning.filter((driver) => driver.kind === "one_off_order"),
  );
  const spikes = histories.flatMap(({ cleaning }) =>
    cleaning.filter((driver) => driver.kind === "spike_month"),
  );
  const detailed = new Set(detail);
  let invoicedQty = 0;
  for (const { customerMonths } of items) {
    // Returns are left out, and so are months outside `detail`, so this is the gross quantity
    // invoiced in those months.
    for (const { month, qty } of customerMonths) if (qty > 0 && detailed.has(month)) invoicedQty += qty;
  }
  return {
    months: DEMAND_RULES.lookbackMonths,
    oneOffOrders: {
      items: oneOffs.filter((orders) => orders.length > 0).length,
      orders: oneOffs.flat().length,
      excessQty: round3(sum(oneOffs.flat().map(({ excess }) => excess))),
      invoicedQty: round3(invoicedQty),
    },
    spikes: { items: spikes.length, cappedQty: round3(sum(spikes.map(({ qty, cap }) => qty - cap))) },
  };
}
