import { UNIT_INDEX } from "../../catalogue/quotes/names/vocabulary.ts";
import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { type SellingUnit } from "./vocabulary.ts";

const UNIT_WORDS: ReadonlyMap<string, SellingUnit> = new Map([
  ...[...UNIT_INDEX].map(([word, unit]) => [word, unit === "pc" ? "piece" : unit] as const),
  ["جالون", "bucket"],
  ["برميل", "bucket"],
]);
const SQUARE_METRE = /^(?:م2|م ?مربع|متر مربع|مترمربع|م²|m2|m²|sqm|sq m)$/u;

/** The unit in which an item is sold, from what its record says; a piece when that names no unit. */
export function sellingUnitOf(unit: string | null | undefined): SellingUnit {
  if (!unit) return "piece";
  const folded = normalizeDigits(unit).trim().toLowerCase();
  const plain = normalizeArabic(folded);
  if (SQUARE_METRE.test(folded) || SQUARE_METRE.test(plain)) return "m2";
  const words = plain.replace(/[^\p{L}0-9 ]/gu, "").trim();
  return UNIT_WORDS.get(words) ?? UNIT_WORDS.get(words.split(" ")[0]!) ?? "piece";
}
