/*
 * Builds a made-up trading history as input for the demand engine, together with the truth it was
 * made from. One random stream runs through everything: first the shocks of the leading
 * categories, then for each item in turn its plan and its monthly sales. A draw that is added or
 * moved therefore changes the data that comes after it. Customers and coverage are counted at the
 * end from the finished items, without further draws.
 */
import { monthsEnding, monthDiff, shiftYearMonth } from "../../foundation/months.ts";
import { sum, type QuantityRow } from "../../foundation/statistics.ts";
import { type DemandCustomer, type DemandEngineInput, type DemandItemHistory } from "./input.ts";
import { type DemandCoverage } from "./profile-records.ts";
import { mulberry32 } from "./statistics.ts";
import {
  normalDraw,
  planItem,
  sellItem,
  type SyntheticCategory,
  type SyntheticMarket,
} from "./synthetic-items.ts";
import { type DemandClass } from "./vocabulary.ts";

/**
 * The order matters: a category's position sets its item codes and when its items are drawn. A
 * leader needs `leads`, or its followers find no shocks to read. With a gain of 0.8, a PIPES shock
 * of 0.5 multiplies SANITARY demand by exp(0.4), about 1.49, two months later.
 */
export const SYNTHETIC_CATEGORIES: readonly SyntheticCategory[] = [
  { key: "AC-PARTS", season: { months: [6, 7, 8, 9], factor: 1.7 } },
  { key: "SANITARY", follows: { leader: "PIPES", lag: 2, gain: 0.8 } },
  { key: "PIPES", leads: true },
  { key: "ELECTRICAL" },
  { key: "LIGHTING", ramadanFactor: 0.6 },
  { key: "TOOLS" },
];

/**
 * Numbers run from C001 to C060; the first 15 have a site, and projects go only to those.
 */
const CUSTOMERS = Array.from({ length: 60 }, (_, position) => ({
  customerNo: `C${String(position + 1).padStart(3, "0")}`,
  name: `عميل تجريبي ${position + 1}`,
  hasSite: position < 15,
}));
const CASH_CUSTOMER = { customerNo: "C000", name: "عميل نقدي عام", hasSite: false };

interface LostDemand {
  itemCode: string;
  month: string;
  lostDemand: number;
}

/** What was planted, to compare with what the engine finds. */
export interface SyntheticTruth {
  seasonal: string[];
  ramadan: string[];
  leads: { from: string; to: string; lag: number }[];
  oneOffs: { itemCode: string; month: string; customer: string; qty: number }[];
  projects: { itemCode: string; customer: string; months: string[] }[];
  supplyGaps: { itemCode: string; months: string[] }[];
  /** Months in which nothing at all could be sold. */
  stockOuts: LostDemand[];
  /** The stock-outs, and months in which the shelf gave only a part of what was wanted. */
  censored: LostDemand[];
  cashAccounts: string[];
  classes: Record<string, DemandClass>;
  demand: Record<string, QuantityRow[]>;
}

export interface SyntheticDemandSet extends Omit<DemandEngineInput, "options"> {
  end: string;
  truth: SyntheticTruth;
}

export interface SyntheticDemandOptions {
  seed?: number;
  /** The last whole month; the running one comes after it. */
  end?: string;
  /**
   * At most 1000, since the codes of two categories are 1000 apart: item 1001 of the first would
   * get 2010101001, the code of the second one's first item.
   */
  itemsPerCategory?: number;
}

/** Data as a trader's would be, for trying the engine out; the same options always give the same data. */
export function generateSyntheticDemand({
  seed = 1,
  end = "2026-10",
  itemsPerCategory = 40,
}: SyntheticDemandOptions = {}): SyntheticDemandSet {
  const market = openMarket(mulberry32(seed), end);
  const truth = emptyTruth();
  const items: DemandItemHistory[] = [];
  let oneOffBuyers = 0;
  // Counts up only when a plan has a one-off order, so the buyers are C901, C902 and so on, apart
  // from the numbers of the known customers.
  const nextOneOffBuyer = () => `C9${String((oneOffBuyers += 1)).padStart(2, "0")}`;

  SYNTHETIC_CATEGORIES.forEach((category, categoryPosition) => {
    for (let number = 1; number <= itemsPerCategory; number += 1) {
      const itemCode = String(2_010_100_000 + 1000 * categoryPosition + number);
      const plan = planItem(itemCode, market, nextOneOffBuyer);
      const { item, demand, lost } = sellItem(plan, category, market);
      items.push(item);

      const { demandClass, supplyGap, oneOff, project } = plan;
      truth.classes[itemCode] = demandClass;
      truth.demand[itemCode] = demand;
      if (supplyGap) truth.supplyGaps.push({ itemCode, months: supplyGap });
      if (oneOff) {
        const { customer, months, qty } = oneOff;
        // A one-off order has a single month. The quantity is what was ordered; in a supply gap
        // less may be invoiced.
        truth.oneOffs.push({ itemCode, month: months[0]!, customer, qty });
      }
      if (project) {
        truth.projects.push({ itemCode, customer: project.customer, months: [...project.months] });
      }
      // A month that wanted 50 with 20 on the shelf lost 30 and is only censored; with an empty
      // shelf it loses all 50 and stands in both lists.
      for (const { month, lostDemand, shelfWasEmpty } of lost) {
        truth.censored.push({ itemCode, month, lostDemand });
        if (shelfWasEmpty) truth.stockOuts.push({ itemCode, month, lostDemand });
      }
    }
  });

  const current = shiftYearMonth(end, 1);
  const customers = customersOf(items);
  const coverage = coverageOf(items, customers, market);
  return { current, anchor: current, end, items, customers, coverage, truth };
}

function openMarket(random: () => number, end: string): SyntheticMarket {
  const current = shiftYearMonth(end, 1);
  // The history starts in a January, where a year's opening stock is set, and covers at least the
  // 24 months up to `end`. For 2026-10, going back 24 months gives 2024-10 and so 2024-01; the
  // running 2026-11 is 34 months later, which makes 35 with both ends.
  const january = `${shiftYearMonth(end, -24).slice(0, 4)}-01`;
  const months = monthsEnding(current, monthDiff(january, current) + 1);
  return {
    months,
    end,
    lastYear: monthsEnding(end, 12),
    lastTwoYears: monthsEnding(end, 24),
    shocks: new Map(
      SYNTHETIC_CATEGORIES.filter(({ leads }) => leads).map(({ key }) => [key, shocksOver(months, random)]),
    ),
    customers: CUSTOMERS.map(({ customerNo }) => customerNo),
    sitedCustomers: CUSTOMERS.filter(({ hasSite }) => hasSite).map(({ customerNo }) => customerNo),
    cashCustomer: CASH_CUSTOMER,
    random,
  };
}

/** Each month keeps a part of the shock before it. */
function shocksOver(months: readonly string[], random: () => number): number[] {
  // Zero is usual demand, as these are logarithms. Without new noise a shock of 0.5 fades to 0.3
  // and then 0.18. Sales look shocks up by position, so there must be one for every month.
  let shock = 0;
  return months.map(() => (shock = 0.6 * shock + 0.25 * normalDraw(random)));
}

function emptyTruth(): SyntheticTruth {
  return {
    seasonal: SYNTHETIC_CATEGORIES.filter(({ season }) => season).map(({ key }) => key),
    ramadan: SYNTHETIC_CATEGORIES.filter(({ ramadanFactor }) => ramadanFactor).map(({ key }) => key),
    leads: SYNTHETIC_CATEGORIES.flatMap(({ key, follows }) =>
      follows ? [{ from: follows.leader, to: key, lag: follows.lag }] : [],
    ),
    oneOffs: [],
    projects: [],
    supplyGaps: [],
    stockOuts: [],
    censored: [],
    cashAccounts: [CASH_CUSTOMER.customerNo],
    classes: {},
    demand: {},
  };
}

/** The known customers, then the one-off buyers as they came. */
function customersOf(items: readonly DemandItemHistory[]): DemandCustomer[] {
  // Each invoice line counts as a document of its own, as in the coverage, while an item counts
  // once however often it was bought.
  const bought = new Map<string, { documents: number; items: Set<string> }>();
  for (const { itemCode, customerMonths } of items) {
    for (const { customer } of customerMonths) {
      if (!bought.has(customer)) bought.set(customer, { documents: 0, items: new Set() });
      const own = bought.get(customer)!;
      own.documents += 1;
      own.items.add(itemCode);
    }
  }
  const known = [CASH_CUSTOMER, ...CUSTOMERS];
  const numbers = new Set(known.map(({ customerNo }) => customerNo));
  // Found through invoice lines, so a one-off buyer whose order met an empty shelf is not listed.
  const others = [...bought.keys()]
    .filter((customerNo) => !numbers.has(customerNo))
    .map((customerNo) => ({ customerNo, name: null, hasSite: false }));
  return [...known, ...others].map((customer) => {
    const own = bought.get(customer.customerNo);
    return { ...customer, documents: own?.documents ?? 0, items: own?.items.size ?? 0 };
  });
}

function coverageOf(
  items: readonly DemandItemHistory[],
  customers: readonly DemandCustomer[],
  { months, lastYear }: SyntheticMarket,
): DemandCoverage {
  const lineMonths = new Set(items.flatMap((item) => item.customerMonths.map(({ month }) => month)));
  const lines = sum(items.map(({ customerMonths }) => customerMonths.length));
  // A sale in the running month does not count, as `lastYear` stops at `end`.
  const soldLastYear = items.filter((item) =>
    item.months.some(({ month, sales }) => sales > 0 && lastYear.includes(month)),
  );
  const total = items.length;
  // Every item has a row for every month of the market, so one span fits them all: 240 items over
  // 35 months give 8400 rows.
  const span = { firstMonth: months[0]!, lastMonth: months[months.length - 1]!, months: months.length };
  // Neither credit notes nor purchase bills are generated; purchases exist only as quantities in
  // the movement.
  const nothing = { count: 0, firstMonth: null, lastMonth: null, months: 0 };
  return {
    movement: { ...span, items: total, rows: total * months.length },
    invoices: { ...span, count: lines },
    creditNotes: nothing,
    lines: { count: lines, documents: lines, months: months.filter((month) => lineMonths.has(month)) },
    purchases: { ...nothing, lines: 0 },
    items: {
      total,
      active: total,
      withSales12m: soldLastYear.length,
      withHistory24m: total,
      withCost: total,
      withCategory: total,
    },
    customers: {
      total: customers.length,
      withSales12m: customers.filter(({ documents }) => documents > 0).length,
      withSites: customers.filter(({ hasSite }) => hasSite).length,
    },
  };
}
