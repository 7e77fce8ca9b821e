import { compareTexts } from "../../../collation.ts";
import { isYearMonth, monthDiff } from "../../../foundation/months.ts";
import { rounded } from "../../../foundation/statistics.ts";
import { normalizeArabic } from "../../../foundation/text.ts";
import { memoized } from "../../../memo.ts";
import { compareSpecs } from "../matching/compare-specs.ts";
import { colorsDiffer, type ItemTokens, itemTokens, tokensFit } from "../names/names.ts";
import { numbersDiffer, type SpecMap, specsOf, tellingNumbers } from "../names/specs.ts";
import { coveringHalalas, inHalalas } from "../pricing/price-guidance.ts";

export const SUBSTITUTE_RULES = {
  maxResults: 5,
  /** The range in which the candidate's price may lie, as a share of the wanted item's. */
  priceRatioMin: 0.5,
  priceRatioMax: 2,
  minNameFit: 0.3,
  minConfidence: 0.1,
  /** What the confidence is multiplied with when a size or attribute is known of only one of the two items. */
  unconfirmedSizeFactor: 0.85,
  otherColorFactor: 0.85,
  /** How slowly a higher price costs confidence: the smaller this is, the faster. */
  premiumScale: 0.15,
  /** The most idle months that count; an item that was never sold has as many. */
  idleMonthsCap: 24,
} as const;

export const SUBSTITUTE_REASONS = [
  "same_specs",
  "specs_unconfirmed",
  "cheaper",
  "same_price",
  "pricier",
  "discounted",
  "partial",
  "other_color",
] as const;
export type SubstituteReason = (typeof SUBSTITUTE_REASONS)[number];

export type SubstituteKind = "dead" | "overstock";

export interface WantedItem {
  itemCode: string;
  nameAr: string;
  nameEn: string | null;
  category: string | null;
  unit: string | null;
  price: number | null;
}

/** Stock that the firm would like to move. */
export interface SubstituteCandidate extends WantedItem {
  cost: number | null;
  available: number;
  kind: SubstituteKind;
  lastSaleMonth: string | null;
}

export interface ScoredSubstitute<Candidate extends SubstituteCandidate = SubstituteCandidate> {
  candidate: Candidate;
  listPrice: number;
  offerPrice: number;
  sellQty: number;
  confidence: number;
  expectedValue: number;
  reasons: SubstituteReason[];
}

/** The candidates that can stand in for the wanted item, the most promising first. */
export function rankSubstitutes<Candidate extends SubstituteCandidate>(
  wanted: WantedItem,
  candidates: readonly Candidate[],
  qty: number,
  anchorMonth: string,
  limit: number = SUBSTITUTE_RULES.maxResults,
): ScoredSubstitute<Candidate>[] {
  return candidates
    .map((candidate) => scoreSubstitute(wanted, candidate, qty, anchorMonth))
    .filter((score) => score !== null)
    .sort(
      (a, b) =>
        b.expectedValue - a.expectedValue ||
        b.confidence - a.confidence ||
        compareTexts(a.candidate.itemCode, b.candidate.itemCode),
    )
    .slice(0, limit);
}

/** Scores a candidate; null when it can't stand in for the wanted item. */
export const scoreSubstitute = <Candidate extends SubstituteCandidate>(
  wanted: WantedItem,
  candidate: Candidate,
  qty: number,
  anchorMonth: string,
): ScoredSubstitute<Candidate> | null =>
  isWorthComparing(wanted, candidate)
    ? scoreReadItems(readItem(wanted), readItem(candidate), qty, anchorMonth)
    : null;

/** Whether two items are worth comparing, as far as that can be told before their names are read. */
export function isWorthComparing(wanted: WantedItem, candidate: SubstituteCandidate): boolean {
  if (candidate.itemCode === wanted.itemCode || !(candidate.available > 0)) return false;
  if (candidate.price === null || !(candidate.price > 0)) return false;
  const ratio = candidate.price / (wantedPriceOf(wanted) ?? candidate.price);
  return (
    ratio >= SUBSTITUTE_RULES.priceRatioMin &&
    ratio <= SUBSTITUTE_RULES.priceRatioMax &&
    isSoldAlike(wanted, candidate)
  );
}

const wantedPriceOf = ({ price }: WantedItem) => (price !== null && price > 0 ? price : null);

/** An item with what its names tell, looked up once for all comparisons. */
export interface ReadItem<Item> {
  item: Item;
  specs: SpecMap;
  tokens: ItemTokens;
  /** The numbers that tell it from others, such as an angle, the phases of a breaker or the «1/2» of a valve. */
  numbers: SpecMap;
}

const numbersIn = memoized<SpecMap>(tellingNumbers);

export function readItem<Item extends WantedItem>(item: Item): ReadItem<Item> {
  const numbers = new Map([...numbersIn(item.nameEn ?? ""), ...numbersIn(item.nameAr)]);
  return { item, specs: specsOf(item), tokens: itemTokens(item), numbers };
}

/** Does the same as `scoreSubstitute` with items that are read already. The candidate must be worth comparing. */
export function scoreReadItems<Candidate extends SubstituteCandidate>(
  wanted: ReadItem<WantedItem>,
  offered: ReadItem<Candidate>,
  qty: number,
  anchorMonth: string,
): ScoredSubstitute<Candidate> | null {
  if (numbersDiffer(wanted.numbers, offered.numbers)) return null;
  const specs = compareSpecs(wanted.specs, offered.specs);
  if (!specs.compatible) return null;
  const fit = tokensFit(wanted.tokens, offered.tokens);
  if (fit === null || fit < SUBSTITUTE_RULES.minNameFit) return null;

  const candidate = offered.item;
  const listPrice = candidate.price!;
  const wantedPrice = wantedPriceOf(wanted.item);
  const offer = offerPrice(listPrice, candidate.cost, wantedPrice);
  const premium = wantedPrice === null ? 0 : Math.max(0, offer / wantedPrice - 1);
  const sellQty = Math.min(qty, candidate.available);
  const otherColor = colorsDiffer(wanted.tokens.arabic, offered.tokens.arabic);
  const confidence =
    fit *
    (specs.unconfirmed > 0 ? SUBSTITUTE_RULES.unconfirmedSizeFactor : 1) *
    (otherColor ? SUBSTITUTE_RULES.otherColorFactor : 1) *
    (1 - 0.5 * Math.abs(Math.log2(listPrice / (wantedPrice ?? listPrice)))) *
    Math.exp(-premium / SUBSTITUTE_RULES.premiumScale) *
    (qty > 0 ? sellQty / qty : 0);
  if (confidence < SUBSTITUTE_RULES.minConfidence) return null;

  const holds: Record<SubstituteReason, boolean> = {
    same_specs: specs.shared > 0 && specs.unconfirmed === 0,
    specs_unconfirmed: specs.unconfirmed > 0,
    cheaper: wantedPrice !== null && offer < wantedPrice,
    same_price: offer === wantedPrice,
    pricier: wantedPrice !== null && offer > wantedPrice,
    discounted: offer < listPrice,
    partial: sellQty < qty,
    other_color: otherColor,
  };
  const idle = idleMonths(candidate.lastSaleMonth, anchorMonth, candidate.itemCode);
  const weight = urgency(candidate.kind, idle);
  return {
    candidate,
    listPrice,
    offerPrice: offer,
    sellQty,
    confidence: rounded(confidence, 2),
    expectedValue: rounded(confidence * weight * sellQty * offer, 2),
    reasons: SUBSTITUTE_REASONS.filter((reason) => holds[reason]),
  };
}

/**
 * The folded form of a category or unit, since people write them in many ways. It is remembered, since there are few.
 */
const labelKey = memoized(normalizeArabic);
const sameLabel = (a: string, b: string) => a === b || labelKey(a) === labelKey(b);

/**
 * Whether two items have the same category and unit. An item without a category is like no other; a unit that isn't
 * known is no obstacle.
 */
const isSoldAlike = (a: WantedItem, b: WantedItem): boolean =>
  labelKey(a.category ?? "") !== "" &&
  sameLabel(a.category ?? "", b.category ?? "") &&
  (!a.unit || !b.unit || sameLabel(a.unit, b.unit));

/**
 * The price at which to offer an item: its list price, but no more than the wanted item's unless the cost asks for it.
 */
export function offerPrice(listPrice: number, cost: number | null, wantedPrice: number | null): number {
  const list = inHalalas(listPrice);
  const offer = wantedPrice !== null && wantedPrice > 0 ? Math.min(list, inHalalas(wantedPrice)) : list;
  return (cost !== null && cost > 0 ? Math.max(offer, coveringHalalas(cost)) : offer) / 100;
}

/**
 * Whole months since the last sale, whose day doesn't matter. With an item code, a month that can't be read raises an
 * error that names the item.
 */
export function idleMonths(lastSaleMonth: string | null, anchorMonth: string, itemCode?: string): number {
  if (!lastSaleMonth) return SUBSTITUTE_RULES.idleMonthsCap;
  const month = lastSaleMonth.slice(0, 7);
  if (itemCode !== undefined && !isYearMonth(month)) {
    throw new Error(`Item ${itemCode} was last sold in "${lastSaleMonth}", which is no month`);
  }
  return Math.max(0, monthDiff(month, anchorMonth));
}

/** Dead stock counts up to twice as much, the longer it has lain. */
export const urgency = (kind: SubstituteKind, idle: number): number =>
  kind === "overstock"
    ? 1
    : 1 + Math.min(idle, SUBSTITUTE_RULES.idleMonthsCap) / SUBSTITUTE_RULES.idleMonthsCap;
