import { UNIT_INDEX } from "../../catalogue/quotes/names/vocabulary.ts";
import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { SELLING_UNITS, type SellingUnit } from "./vocabulary.ts";

const isSellingUnit = memberOf(SELLING_UNITS);

/** The units by which goods are weighed. Those that aren't among the selling units are recorded as pieces. */
export type SoldBy = SellingUnit | "m3" | "truckload" | "bundle" | "pallet" | "thousand";

const UNIT_WORDS: ReadonlyMap<string, SoldBy> = new Map<string, SoldBy>([
  ...[...UNIT_INDEX].map(([word, unit]) => [word, unit === "pc" ? "piece" : unit] as const),
  ["جالون", "bucket"],
  ["برميل", "bucket"],
  ["اطنان", "ton"],
  ["tons", "ton"],
  ["tonne", "ton"],
  ["kgs", "kg"],
  ["كيلوجرام", "kg"],
  ["mtr", "m"],
  ["الف", "thousand"],
  ["مط", "m"],
  ...["قلاب", "قلابي", "قلابه", "نقله", "رد", "truckload"].map((word) => [word, "truckload"] as const),
  ...["طبليه", "طبالي", "باليت", "بالت", "بالته", "pallet", "pallets"].map(
    (word) => [word, "pallet"] as const,
  ),
  ...["ربطه", "حزمه", "bundle", "bdl"].map((word) => [word, "bundle"] as const),
]);
const SQUARE_METRE = /^(?:(?:م|متر) ?2|م ?مربع|متر مربع|مترمربع|م²|m2|m²|sqm|sq m|square met(?:er|re)s?)$/u;
const CUBIC_METRE = /^(?:(?:م|متر|m) ?3|(?:(?:م|متر|امتار) ?)?مكعبه?|cbm|cum|cu m|cubic met(?:er|re)s?)$/u;

/** The unit in which an item is sold, from what its record says; a piece when that names no unit. */
export function sellingUnitOf(unit: string | null | undefined): SellingUnit {
  const soldBy = soldByOf(unit);
  return isSellingUnit(soldBy) ? soldBy : "piece";
}

export function soldByOf(unit: string | null | undefined): SoldBy {
  if (!unit) return "piece";
  const folded = normalizeDigits(unit).trim().toLowerCase();
  const plain = normalizeArabic(folded);
  const isWritten = (as: RegExp) => as.test(folded) || as.test(plain);
  if (isWritten(SQUARE_METRE)) return "m2";
  if (isWritten(CUBIC_METRE)) return "m3";
  const words = plain.replace(/[^\p{L}0-9 ]/gu, "").trim();
  return UNIT_WORDS.get(words) ?? UNIT_WORDS.get(words.split(" ")[0]!) ?? "piece";
}
