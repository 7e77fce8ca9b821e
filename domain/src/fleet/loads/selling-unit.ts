import { countedUnit } from "../../catalogue/quotes/names/quote-units.ts";
import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { SELLING_UNITS, type SellingUnit } from "./vocabulary.ts";

const isSellingUnit = memberOf(SELLING_UNITS);

/** The units by which goods are weighed. Those that aren't among the selling units are recorded as pieces. */
export type SoldBy = SellingUnit | "m3" | "truckload" | "bundle" | "pallet" | "thousand";

/** The units that requests for quotes don't know. */
const OTHER_UNITS: ReadonlyMap<string, SoldBy> = new Map(
  Object.entries({
    bucket: ["جالون", "برميل"],
    ton: ["tonne"],
    kg: ["كيلوجرام"],
    thousand: ["الف"],
    roll: ["بكره"],
    // About as much as a jumbo bag holds.
    m3: ["جامبو", "كيس جامبو", "كيس جمبو", "jumbo bag"],
    truckload: ["قلاب", "قلابي", "قلابه", "نقله", "رد", "truckload"],
    pallet: ["طبليه", "طبالي", "باليت", "بالت", "بالته", "pallet", "pallets"],
    bundle: ["ربطه", "حزمه", "bundle", "bdl"],
  } satisfies Partial<Record<SoldBy, string[]>>).flatMap(([unit, words]) =>
    words.map((word) => [word, unit as SoldBy]),
  ),
);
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
  return unitNamed(words) ?? unitNamed(words.split(" ")[0]!) ?? "piece";
}

function unitNamed(word: string): SoldBy | null {
  const counted = countedUnit(word);
  return counted === "pc" ? "piece" : (counted ?? OTHER_UNITS.get(word) ?? null);
}
