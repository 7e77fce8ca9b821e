import { rounded } from "../../../foundation/statistics.ts";
import { approvalFloor } from "../../approval-floor.ts";
import { QUOTE_RULES } from "../rules.ts";
import { type PriceBasis, type PriceCheck, type PriceGuidance } from "./price-records.ts";

/** The largest usual discount that a suggested price follows, since a larger one must be a slip in the books. */
const LARGEST_DISCOUNT = 0.9;

/**
 * Riyals as whole halalas, halves up; the epsilon lifts a half that floating point holds a little too low. It is sure to
 * do so only below two riyals: 8.575 is 857.
 */
export const inHalalas = (riyals: number): number => Math.round((riyals + Number.EPSILON) * 100);

/** Rounds an amount in riyals to whole halalas; the result is in riyals, too. */
export const halalas = (amount: number): number => inHalalas(amount) / 100 + 0;

/** The fewest halalas that cover a cost; floating-point noise adds none. */
export const coveringHalalas = (cost: number): number => Math.ceil(cost * 100 - 1e-6);

const halalasOrNull = (amount: number | null | undefined) => (amount == null ? null : halalas(amount));

/**
 * An item's recent sales as a quote line tells them. `priceGuidance<ItemSales>` names the type where there are none to
 * infer it from.
 */
export type ItemSales = NonNullable<PriceGuidance["sold"]>;

/** All prices are for one of the item's own unit, also where the last order was by the box. */
export interface PriceGuidanceInput<Sold> {
  cost: number | null;
  landedCost: number | null;
  listPrice?: number | null;
  /** What this customer paid last time. */
  last: { price: number; date: string } | null;
  /** As a fraction of the list price. */
  usualDiscount: number | null;
  /** What other customers paid. */
  others: PriceRange | null;
  sold: Sold | null;
  minMargin?: number;
}

export interface PriceRange {
  low: number;
  median: number;
  high: number;
  customers: number;
}

interface Suggestion {
  suggested: number | null;
  basis: PriceBasis | null;
}

/** What to ask for an item, why, and what it went for before. */
export function priceGuidance<Sold extends { last: number; average: number }>(
  input: PriceGuidanceInput<Sold>,
) {
  const { last, usualDiscount, others, sold } = input;
  const cost = Math.max(input.cost ?? 0, input.landedCost ?? 0);
  const costFloor = cost > 0 ? halalas(cost * (1 + (input.minMargin ?? QUOTE_RULES.minMargin))) : null;
  const listPrice = halalas(input.listPrice ?? 0);
  const list = listPrice > 0 ? listPrice : null;
  const floor = approvalFloor(costFloor, list);
  return {
    list,
    last: halalasOrNull(last?.price),
    lastDate: last?.date ?? null,
    usualDiscount: usualDiscount === null ? null : rounded(usualDiscount, 3),
    range: others && others.customers >= QUOTE_RULES.rangeMinCustomers ? roundedRange(others) : null,
    sold: sold && { ...sold, last: halalas(sold.last), average: halalas(sold.average) },
    costFloor,
    floor,
    ...suggestion(last?.price ?? 0, usualDiscount ?? 0, list, floor),
  };
}

const roundedRange = ({ low, median, high, customers }: PriceRange): PriceRange => ({
  low: halalas(low),
  median: halalas(median),
  high: halalas(high),
  customers,
});

function suggestion(last: number, discount: number, list: number | null, floor: number | null): Suggestion {
  if (last > 0 && last >= (floor ?? 0)) return { suggested: halalas(last), basis: "last" };
  if (list !== null && discount > 0) {
    const discounted = halalas(list * (1 - Math.min(discount, LARGEST_DISCOUNT)));
    return floor !== null && floor > discounted
      ? { suggested: floor, basis: "floor" }
      : { suggested: discounted, basis: "discount" };
  }
  if (list !== null) return { suggested: list, basis: "list" };
  return { suggested: floor, basis: floor === null ? null : "floor" };
}

export function priceCheck(price: number | null | undefined, floor: number | null): PriceCheck {
  if (price == null || floor === null) return "unknown";
  return price + 1e-9 < floor ? "under_floor" : "ok";
}

interface CostFigures extends Suggestion {
  list: number | null;
  costFloor?: number | null;
  floor: number | null;
}

/**
 * Guidance for someone who may not see costs: neither the floors nor a price that repeats one. What other customers paid
 * stays in it, so representatives get only the fields of `SalesQuoteDraftSchema`.
 */
export function maskGuidance<Guidance extends CostFigures>(
  guidance: Guidance,
  maySeeCosts: boolean,
): Guidance {
  if (maySeeCosts) return guidance;
  const { list, basis } = guidance;
  const shown: Suggestion =
    basis === "floor" ? { suggested: list, basis: list === null ? null : "list" } : guidance;
  return { ...guidance, costFloor: null, floor: null, suggested: shown.suggested, basis: shown.basis };
}
