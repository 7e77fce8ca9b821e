import { monthOfYear, shiftYearMonth } from "../../foundation/months.ts";
import { round3, sum, type QuantityRow } from "../../foundation/statistics.ts";
import { ramadanShare } from "./calendar.ts";
import { type CustomerMonthLine, type DemandItemHistory, type MovementMonth } from "./input.ts";
import { type DemandClass } from "./vocabulary.ts";

export interface SyntheticCategory {
  key: string;
  season?: { months: readonly number[]; factor: number };
  /** Whether the category has shocks of its own, which its followers feel later. */
  leads?: boolean;
  follows?: { leader: string; lag: number; gain: number };
  ramadanFactor?: number;
}

/** What all items have in common. */
export interface SyntheticMarket {
  /** Oldest first; the last one is the running month, after `end`. */
  months: readonly string[];
  end: string;
  lastYear: readonly string[];
  lastTwoYears: readonly string[];
  /** How far the demand of each leader is from usual in every month, as a logarithm. */
  shocks: ReadonlyMap<string, readonly number[]>;
  customers: readonly string[];
  sitedCustomers: readonly string[];
  cashCustomer: { customerNo: string; name: string };
  random: () => number;
}

type SyntheticClass = Exclude<DemandClass, "sparse">;

const CLASS_MIX: readonly { name: SyntheticClass; weight: number }[] = [
  { name: "smooth", weight: 0.35 },
  { name: "erratic", weight: 0.15 },
  { name: "intermittent", weight: 0.25 },
  { name: "lumpy", weight: 0.15 },
  { name: "none", weight: 0.1 },
];

/** How often a month has demand, how much it varies, and how much more than usual is kept in stock for that. */
const CLASS_SHAPES: Record<SyntheticClass, { chance: number; spread: number; stockFactor: number }> = {
  smooth: { chance: 1, spread: 0.15, stockFactor: 1 },
  erratic: { chance: 1, spread: 0.8, stockFactor: 4 },
  intermittent: { chance: 0.35, spread: 0.3, stockFactor: 1 },
  lumpy: { chance: 0.35, spread: 0.9, stockFactor: 5 },
  none: { chance: 0, spread: 0.9, stockFactor: 1 },
};

const GAP_CHANCE = 0.15;
const GAP_MONTHS = 4;
const ONE_OFF_CHANCE = 0.13;
const PROJECT_CHANCE = 0.05;
const PROJECT_MONTHS = 3;
const RUNNING_MONTH_SHARE = 0.35;
const CASH_SHARE = 0.3;

export interface SpecialOrder {
  customer: string;
  months: readonly string[];
  /** The quantity bought in each of the months. */
  qty: number;
}

/** What is drawn for an item before its months are. */
export interface ItemPlan {
  itemCode: string;
  demandClass: SyntheticClass;
  base: number;
  typicalLine: number | null;
  buyers: { customer: string; weight: number }[];
  /** Months without a delivery. */
  supplyGap: string[] | null;
  oneOff: SpecialOrder | null;
  project: SpecialOrder | null;
}

export function pick<Item>(list: readonly Item[], random: () => number): Item {
  return list[Math.floor(random() * list.length)]!;
}

export function normalDraw(random: () => number): number {
  const radius = Math.sqrt(-2 * Math.log(Math.max(random(), 1e-12)));
  return radius * Math.cos(2 * Math.PI * random());
}

const monthsFrom = (start: string, count: number) =>
  Array.from({ length: count }, (_, position) => shiftYearMonth(start, position));

/** Draws the plan of an item. The draws must keep their order, since a seed always gives the same data. */
export function planItem(itemCode: string, market: SyntheticMarket, nextOneOffBuyer: () => string): ItemPlan {
  const { random, months, end, lastYear, lastTwoYears } = market;
  const demandClass = drawClass(random);
  const sells = demandClass !== "none";
  const base = sells ? 20 + Math.floor(random() * 180) : 0;
  const typicalLine = sells ? Math.max(1, Math.round(base / 4)) : null;
  const picked = Array.from({ length: 2 + Math.floor(random() * 4) }, () => pick(market.customers, random));
  const buyers = picked.map((customer) => ({ customer, weight: 0.2 + random() }));
  const plan: ItemPlan = {
    itemCode,
    demandClass,
    base,
    typicalLine,
    buyers,
    supplyGap: null,
    oneOff: null,
    project: null,
  };
  if (typicalLine === null) return plan;

  if (random() < GAP_CHANCE) {
    const starts = months
      .slice(1, -1)
      .filter((month) => month >= lastTwoYears[0]! && shiftYearMonth(month, GAP_MONTHS - 1) <= end);
    plan.supplyGap = monthsFrom(pick(starts, random), GAP_MONTHS);
  }
  if (random() < ONE_OFF_CHANCE) {
    const month = pick(lastYear, random);
    const customer = nextOneOffBuyer();
    plan.oneOff = { customer, months: [month], qty: typicalLine * (6 + Math.floor(random() * 5)) };
  }
  if (random() < PROJECT_CHANCE) {
    const start = pick(monthsFrom(shiftYearMonth(end, -11), 9), random);
    const customer = pick(market.sitedCustomers, random);
    plan.project = { customer, months: monthsFrom(start, PROJECT_MONTHS), qty: typicalLine * 3 };
  }
  return plan;
}

function drawClass(random: () => number): SyntheticClass {
  let left = random();
  for (const { name, weight } of CLASS_MIX) {
    if (weight > left) return name;
    left -= weight;
  }
  return "smooth";
}

export interface SyntheticSales {
  item: DemandItemHistory;
  /** What customers wanted, whether the shelf had it or not. */
  demand: QuantityRow[];
  lost: { month: string; lostDemand: number; shelfWasEmpty: boolean }[];
}

/** Lets an item sell month by month from a stock that is filled up whenever there is a delivery. */
export function sellItem(
  plan: ItemPlan,
  category: SyntheticCategory,
  market: SyntheticMarket,
): SyntheticSales {
  const { itemCode, base, demandClass, typicalLine } = plan;
  const months: MovementMonth[] = [];
  const customerMonths: CustomerMonthLine[] = [];
  const demand: QuantityRow[] = [];
  const lost: SyntheticSales["lost"] = [];
  const target = 3 * base * CLASS_SHAPES[demandClass].stockFactor;
  let balance = target;
  let opening = target;
  market.months.forEach((month, position) => {
    if (position > 0 && monthOfYear(month) === 1) opening = balance;
    const special = qtyIn(month, plan.oneOff) + qtyIn(month, plan.project);
    const wanted = round3(baseDemand(plan, category, market, position) + special);
    const isCutOff = plan.supplyGap?.includes(month) ?? false;
    const purchases = isCutOff ? 0 : round3(Math.max(0, target - balance) + special);
    const available = round3(balance + purchases);
    const sales = round3(Math.min(wanted, available));
    demand.push({ month, qty: wanted });
    if (sales < wanted) {
      lost.push({ month, lostDemand: round3(wanted - sales), shelfWasEmpty: available <= 0 });
    }
    balance = round3(available - sales);
    months.push({ month, opening, purchases, sales });
    customerMonths.push(...invoiceLines(plan, market, month, sales));
  });
  return { item: { itemCode, category: category.key, months, customerMonths, typicalLine }, demand, lost };
}

const qtyIn = (month: string, order: SpecialOrder | null) => (order?.months.includes(month) ? order.qty : 0);

function baseDemand(
  { base, demandClass }: ItemPlan,
  { season, leads, follows, key, ramadanFactor = 1 }: SyntheticCategory,
  { months, shocks, random }: SyntheticMarket,
  position: number,
): number {
  const { chance, spread } = CLASS_SHAPES[demandClass];
  if (demandClass === "none" || random() >= chance) return 0;
  const month = months[position]!;
  const shock = leads ? shocks.get(key)![position]! : 0;
  const echo = follows ? follows.gain * (shocks.get(follows.leader)![position - follows.lag] ?? 0) : 0;
  const multiplier =
    (season?.months.includes(monthOfYear(month)) ? season.factor : 1) *
    (1 - (1 - ramadanFactor) * ramadanShare(month)) *
    Math.exp(shock) *
    Math.exp(echo);
  const isRunning = position === months.length - 1;
  return base * multiplier * Math.exp(spread * normalDraw(random)) * (isRunning ? RUNNING_MONTH_SHARE : 1);
}

/**
 * Shares a month's sales out among the customers. Special orders are served first; of the rest a part goes over the
 * counter for cash.
 */
function invoiceLines(
  { oneOff, project, buyers }: ItemPlan,
  { cashCustomer }: SyntheticMarket,
  month: string,
  sales: number,
): CustomerMonthLine[] {
  const lines: CustomerMonthLine[] = [];
  const invoice = (customer: string, qty: number, customerName: string | null = null) => {
    if (qty > 0) lines.push({ month, customer, customerName, qty });
    return qty;
  };
  let left = sales;
  for (const order of [oneOff, project]) {
    if (order) left -= invoice(order.customer, round3(Math.min(left, qtyIn(month, order))));
  }
  const cash = invoice(cashCustomer.customerNo, round3(left * CASH_SHARE), cashCustomer.name);
  const rest = round3(left - cash);
  const weights = sum(buyers.map(({ weight }) => weight));
  for (const { customer, weight } of buyers) invoice(customer, round3((rest * weight) / weights));
  return lines;
}
