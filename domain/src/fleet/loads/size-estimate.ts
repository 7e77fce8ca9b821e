import { rounded } from "../../foundation/statistics.ts";
import { normalizeArabic } from "../../foundation/text.ts";
import { asSold } from "./as-sold.ts";
import { keyOf, similarityKey, typeFacts } from "./item-type.ts";
import { perSellingUnit } from "./per-selling-unit.ts";
import { type ItemSize, type RecordedItemSize } from "./records.ts";
import { sellingUnitOf, soldByOf } from "./selling-unit.ts";
import { fullSides, positive, volumeM3 } from "./sides.ts";
import { type SimilarSize } from "./size-evidence.ts";
import { type NamedGoods, type TypeInput, typeInput } from "./size-facts.ts";
import {
  type SellingUnit,
  SIZE_CONFIDENCES,
  type SizeConfidence,
  type SizeSource,
  SOURCE_CONFIDENCE,
} from "./vocabulary.ts";

export interface SizedItem extends NamedGoods {
  itemCode: string;
  /** As the catalogue writes it. */
  unit?: string | null;
}

export interface SizeEstimateOptions {
  recorded?: Omit<RecordedItemSize, "note" | "recordedBy" | "recordedAt"> | null;
  similar?: SimilarSize | null;
  /** What the online store says. Leave out its `sallaDefaultWeights`, or cement weighs as little as screws. */
  sallaWeightKg?: number | null;
}

/** The store's weight is that of one piece or pack, so it doesn't count for goods that are sold by these. */
const UNCOUNTABLE_UNITS: readonly SellingUnit[] = ["m", "m2", "kg", "ton", "dozen"];
const SALLA_WEIGHT_MAX_KG = 2000;

interface Evidence<Value> {
  value: Value;
  source: SizeSource;
  confidence: SizeConfidence;
}

/** Weight and sides of an item as it is sold, each from the best evidence there is. */
export function estimateItemSize(item: SizedItem, options: SizeEstimateOptions = {}): ItemSize {
  const input = soldInput(item);
  const sellingUnit = sellingUnitOf(item.unit);
  const known = typeFacts(input);
  const { type } = known;
  const soldBy = soldByOf(item.unit);
  const facts = asSold(known, soldBy, input);
  const rule = perSellingUnit(facts, soldBy);
  // Facts without reasons rest on the item's category alone.
  const ruleSource = facts.basis.length > 0 ? "type_rule" : "group_default";
  const byRule = <Value>(value: Value): Evidence<Value> => ({
    value,
    source: ruleSource,
    confidence: facts.assumed ? "low" : "medium",
  });

  const recorded = options.recorded ?? null;
  const similar = options.similar && options.similar.count > 0 ? options.similar : null;
  const salla = UNCOUNTABLE_UNITS.includes(sellingUnit) ? null : options.sallaWeightKg;
  const weight =
    evidence(positive(recorded?.weightKg), recorded?.source) ??
    evidence(positive(salla, SALLA_WEIGHT_MAX_KG), "salla") ??
    evidence(positive(similar?.weightKg), "similar") ??
    byRule(rule.weightKg);
  const recordedSides = evidence(fullSides(recorded), recorded?.source);
  const sides = recordedSides ?? evidence(fullSides(similar), "similar") ?? byRule(rule.sides);

  const [length, width, height] = sides.value;
  const volume = sides.source === ruleSource ? rule.volumeM3 : volumeM3(sides.value);
  const longest = recordedSides ? length : Math.max(length, ...facts.dims);
  const side = (cm: number) => Math.max(1, rounded(cm, 1));
  const isByRule = [weight.source, sides.source].includes(ruleSource);
  return {
    itemCode: item.itemCode,
    type,
    sellingUnit,
    weightKg: rounded(Math.max(0.01, weight.value), 2),
    lengthCm: side(length),
    widthCm: side(width),
    heightCm: side(height),
    volumeM3: Math.max(0.000001, rounded(volume, 6)),
    longestCm: side(longest),
    unitsPerCarton: positive(recorded?.unitsPerCarton) ?? facts.unitsPerCarton ?? null,
    shape: facts.shape,
    fragile: recorded?.fragile ?? facts.fragile,
    stackable: recorded?.stackable ?? facts.stackable,
    weightSource: weight.source,
    dimsSource: sides.source,
    weightConfidence: weight.confidence,
    dimsConfidence: sides.confidence,
    confidence: worse(weight.confidence, sides.confidence),
    basis: isByRule ? facts.basis : [],
    similarityKey: keyOf(known, input.specs),
  };
}

/**
 * «تنر» by the gallon and «زنك» by the sheet: the unit tells what the name leaves open. A dash parts it from the name,
 * since sandpaper by the sheet is no board.
 */
const TELLING_UNIT = /^(?:سطل|جالون|برميل|bucket|pail|gal(?:lon)?|drum|barrel|لوح|الواح|صاج|sheets?)(?= |$)/u;

function soldInput({ unit, ...goods }: SizedItem): TypeInput {
  const input = typeInput(goods);
  const [told] = TELLING_UNIT.exec(normalizeArabic(unit ?? "")) ?? [];
  return told ? { ...input, text: `${input.text} - ${told}` } : input;
}

function evidence<Value>(value: Value | null, source: SizeSource | undefined): Evidence<Value> | null {
  return value === null || !source ? null : { value, source, confidence: SOURCE_CONFIDENCE[source] };
}

const worse = (a: SizeConfidence, b: SizeConfidence) =>
  SIZE_CONFIDENCES.indexOf(a) > SIZE_CONFIDENCES.indexOf(b) ? a : b;

/** Items with the same key are of one type and sizes and sold by the same unit. */
export function itemSimilarityKey(item: SizedItem): string | null {
  const key = similarityKey(soldInput(item));
  return key === null ? null : `${key};unit:${soldByOf(item.unit)}`;
}
