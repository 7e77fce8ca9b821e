import { compareTexts } from "../../../collation.ts";
import { rounded, sum } from "../../../foundation/statistics.ts";
import { type ITEM_STATUSES } from "../../../foundation/vocabularies.ts";
import { canonicalHead, COLOR_WORDS, nameTokens, typeWord } from "../names/names.ts";
import { extractAttributes, type NamedItem, sizePhrases } from "../names/specs.ts";
import { coveringHalalas, inHalalas } from "../pricing/price-guidance.ts";
import {
  idleMonths,
  isWorthComparing,
  type ReadItem,
  readItem,
  scoreReadItems,
  type SubstituteReason,
  type WantedItem,
} from "./substitutes.ts";

export const DEAD_STOCK_RULES = {
  /** The share taken off the price: the lower of what buyers pay now and the dead item's own list price. */
  discount: 0.05,
  maxTargets: 6,
  /** Alternatives on one line of a quote. */
  maxPerLine: 2,
  /** The lowest confidence for callers that offer alternatives on quotes. */
  minQuoteConfidence: 0.3,
} as const;

/** How well a name tells what the thing is. */
export const PROFILE_CLARITIES = ["clear", "partial", "vague"] as const;
export type ProfileClarity = (typeof PROFILE_CLARITIES)[number];

export const DEAD_STOCK_STATUSES = ["ready", "no_match", "no_price"] as const;
export type DeadStockStatus = (typeof DEAD_STOCK_STATUSES)[number];

export const MATCH_STRENGTHS = ["strong", "good", "weak"] as const;
export type MatchStrength = (typeof MATCH_STRENGTHS)[number];

export function matchStrength(confidence: number): MatchStrength {
  if (confidence >= 0.5) return "strong";
  return confidence >= 0.3 ? "good" : "weak";
}

export interface StockedItem extends WantedItem {
  status: (typeof ITEM_STATUSES)[number];
  cost: number | null;
  /** Sales of the last six months. */
  s6: number;
  stagnantQty: number;
  lastSaleMonth: string | null;
}

export interface ItemProfile {
  head: string | null;
  type: string | null;
  sizes: string[];
  /** Each with its class, such as "mounting:wall". */
  attributes: string[];
  colors: string[];
  clarity: ProfileClarity;
}

/** A selling item whose buyers could be offered the dead one. */
export interface DeadStockMatch {
  itemCode: string;
  confidence: number;
  reasons: SubstituteReason[];
  s6: number;
  offer: number;
}

export interface AnalysedDeadStock {
  itemCode: string;
  idleMonths: number;
  available: number;
  value: number;
  profile: ItemProfile;
  status: DeadStockStatus;
  targets: DeadStockMatch[];
}

type AnalysisRules = Pick<Record<keyof typeof DEAD_STOCK_RULES, number>, "discount" | "maxTargets">;

/** Which stock lies idle, what it cost, and whose buyers might take it. */
export function analyseDeadStock(
  items: readonly StockedItem[],
  anchorMonth: string,
  rules: AnalysisRules = DEAD_STOCK_RULES,
) {
  const selling = sellingByHead(items);
  const rows = items
    .filter(({ stagnantQty }) => stagnantQty > 0)
    .map((item): AnalysedDeadStock => {
      const isOffered = item.status === "active" && isPrice(item.price);
      const related = isOffered ? selling.get(canonicalHead(item.nameAr)) : undefined;
      const targets = bestTargets(item, related ?? [], anchorMonth, rules);
      return {
        itemCode: item.itemCode,
        idleMonths: idleMonths(item.lastSaleMonth, anchorMonth, item.itemCode),
        available: item.stagnantQty,
        value: rounded(item.stagnantQty * (item.cost ?? 0), 2),
        profile: profileItem(item),
        status: targets.length > 0 ? "ready" : isPrice(item.price) ? "no_match" : "no_price",
        targets,
      };
    })
    .sort((a, b) => b.value - a.value || compareTexts(a.itemCode, b.itemCode));
  return { items: rows, summary: summaryOf(rows) };
}

const isPrice = (price: number | null | undefined): price is number =>
  price != null && Number.isFinite(price) && price > 0;

function sellingByHead(items: readonly StockedItem[]): Map<string | null, ReadItem<StockedItem>[]> {
  const groups = new Map<string | null, ReadItem<StockedItem>[]>();
  for (const item of items) {
    const head = canonicalHead(item.nameAr);
    if (head === null || item.status !== "active" || !(item.s6 > 0) || !isPrice(item.price)) continue;
    const group = groups.get(head);
    if (group) group.push(readItem(item));
    else groups.set(head, [readItem(item)]);
  }
  return groups;
}

function bestTargets(
  item: StockedItem,
  related: readonly ReadItem<StockedItem>[],
  anchorMonth: string,
  { discount, maxTargets }: AnalysisRules,
): DeadStockMatch[] {
  const candidate = readItem({ ...item, available: item.stagnantQty, kind: "dead" as const });
  const targets: DeadStockMatch[] = [];
  for (const read of related) {
    const target = read.item;
    if (!isWorthComparing(target, candidate.item)) continue;
    const score = scoreReadItems(read, candidate, 1, anchorMonth);
    const offer =
      score && deadStockOffer({ quoted: target.price, list: item.price, cost: item.cost, discount });
    if (!offer) continue;
    targets.push({
      itemCode: target.itemCode,
      confidence: score.confidence,
      reasons: score.reasons.filter((reason) => reason !== "partial"),
      s6: rounded(target.s6, 2),
      offer: offer.price,
    });
  }
  return targets
    .sort((a, b) => b.confidence - a.confidence || b.s6 - a.s6 || compareTexts(a.itemCode, b.itemCode))
    .slice(0, maxTargets);
}

function summaryOf(rows: readonly AnalysedDeadStock[]) {
  const withStatus = (status: DeadStockStatus) => rows.filter((row) => row.status === status);
  const withClarity = (clarity: ProfileClarity) =>
    rows.filter(({ profile }) => profile.clarity === clarity).length;
  const valueOf = (some: readonly AnalysedDeadStock[]) => rounded(sum(some.map(({ value }) => value)), 2);
  const ready = withStatus("ready");
  return {
    items: rows.length,
    value: valueOf(rows),
    ready: ready.length,
    readyValue: valueOf(ready),
    noMatch: withStatus("no_match").length,
    noPrice: withStatus("no_price").length,
    pairs: sum(rows.map(({ targets }) => targets.length)),
    clarity: { clear: withClarity("clear"), partial: withClarity("partial"), vague: withClarity("vague") },
  };
}

/** What an item's names tell of it, for people to judge how well it can be matched. */
export function profileItem({ nameAr, nameEn }: NamedItem): ItemProfile {
  const tokens = nameTokens(nameAr);
  const head = tokens[0] ?? null;
  const type = typeWord(tokens);
  const arabicSizes = sizePhrases(nameAr);
  const sizes = arabicSizes.length > 0 ? arabicSizes : sizePhrases(nameEn ?? "");
  const attributes = new Set(
    [nameAr, nameEn ?? ""]
      .flatMap((name) => [...extractAttributes(name)])
      .flatMap(([cls, values]) => (cls === "purpose" ? [] : [...values].map((value) => `${cls}:${value}`))),
  );
  const known = [head, type, sizes.length + attributes.size].filter(Boolean).length;
  return {
    head,
    type,
    sizes,
    attributes: [...attributes],
    colors: [...new Set(tokens.filter((word) => COLOR_WORDS.has(word)))],
    clarity: head === null || known < 2 ? "vague" : known === 2 ? "partial" : "clear",
  };
}

export interface DeadStockPrices {
  /** What buyers of the other item pay. */
  quoted?: number | null;
  list?: number | null;
  cost?: number | null;
  discount?: number | null;
}

export interface DeadStockOffer {
  price: number;
  /** The saving as a share of the quoted price. */
  saving: number;
  basis: "discount" | "cost_floor";
}

/**
 * The price at which to offer dead stock: somewhat less than buyers pay now and never below cost; null where that
 * leaves no saving.
 */
export function deadStockOffer({ quoted, list, cost, discount }: DeadStockPrices): DeadStockOffer | null {
  const prices = [quoted, list].filter(isPrice).map(inHalalas);
  if (prices.length === 0) return null;
  const reference = prices[0]!;
  const discounted = Math.round(Math.min(...prices) * (1 - (discount ?? DEAD_STOCK_RULES.discount)));
  const floor = isPrice(cost) ? coveringHalalas(cost) : 0;
  const offer = Math.max(discounted, floor);
  if (offer <= 0 || offer >= reference) return null;
  return {
    price: offer / 100,
    saving: rounded(1 - offer / reference, 3),
    basis: discounted < floor ? "cost_floor" : "discount",
  };
}
