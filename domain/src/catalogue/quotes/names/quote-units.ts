import { rounded } from "../../../foundation/statistics.ts";
import { normalizeArabic } from "../../../foundation/text.ts";
import { type QuoteUnit, UNIT_INDEX } from "./vocabulary.ts";

const byWord = (units: Partial<Record<QuoteUnit, readonly string[]>>): ReadonlyMap<string, QuoteUnit> =>
  new Map(Object.entries(units).flatMap(([unit, words]) => words.map((word) => [word, unit as QuoteUnit])));

/** Words that are units only behind a number or by themselves, since «دهان بلاستيك مط» is matt paint. */
const WRITTEN_UNITS = byWord({
  m: ["مط", "lm", "rm", "rmt", "mtr", "mtrs", "م2", "م3", "m2", "m3", "sqm", "cum"],
  pc: ["nos", "ea", "each", "units", "حبوب", "lengths", "habba", "habbat"],
  carton: ["ctns"],
  // A pair counts as a pack, so that nobody quotes 5 hinges for 5 pairs.
  pack: ["packs", "packets", "pkt", "pkts", "pairs", "ازواج"],
  box: ["tin", "tins", "can", "cans"],
  bucket: ["buckets", "سطول", "pail", "pails", "drum", "drums", "درام", "درامات"],
  bag: ["شكاير"],
  roll: ["رولات", "coil", "coils"],
  kg: ["kgs", "كلغ", "كلو", "كيلوجرام", "كيلوغرام"],
  ton: ["اطنان", "tons"],
});
/** The words that name a unit behind a number. */
export const COUNTED_UNITS = [...UNIT_INDEX.keys(), ...WRITTEN_UNITS.keys()];

export const PIECE_WORDS: ReadonlySet<string> = new Set(["لوح", "الواح", "سيخ", "اسياخ", "sheets"]);

/**
 * Whether a number in front of the word counts pieces. The word belongs to the item's name as well, since «10 لوح حديد»
 * asks for iron sheets, not for bars.
 */
export const isPieceWord = (word: string | null | undefined): boolean =>
  PIECE_WORDS.has(normalizeArabic(word ?? ""));

/** The unit that a word names. */
export const unitWord = (word: string | undefined): QuoteUnit | null =>
  UNIT_INDEX.get(normalizeArabic(word ?? "")) ?? null;

/** The unit that a word names beside a number. */
export function countedUnit(word: string | undefined): QuoteUnit | null {
  const normal = normalizeArabic(word ?? "");
  return UNIT_INDEX.get(normal) ?? WRITTEN_UNITS.get(normal.replaceAll(" ", "")) ?? null;
}

/** The unit that a catalogue or a table names first: "10 pcs" is sold by the piece, and «م2» counts as metres. */
export function unitOf(text: string | null | undefined): QuoteUnit | null {
  for (const word of normalizeArabic(text ?? "").split(/[^\p{L}]+/u)) {
    const unit = UNIT_INDEX.get(word) ?? WRITTEN_UNITS.get(word) ?? (word === "no" ? "pc" : null);
    if (unit) return unit;
  }
  return null;
}

/** The unit that a table's cell names by itself, such as "No". */
export const unitAlone = (cell: string): QuoteUnit | null =>
  /^[^\s\d]+[23]?$/.test(cell) ? unitOf(cell) : null;

/**
 * What each unit measures. Where this differs between a request and the catalogue, a person must look. So kilograms and
 * tons differ, too, since 5 tons must not be quoted as 5 kg.
 */
const MEASURE_OF_UNIT: Record<QuoteUnit, string> = {
  pc: "count",
  carton: "count",
  box: "count",
  pack: "count",
  dozen: "count",
  set: "count",
  m: "length",
  roll: "roll",
  kg: "mass",
  ton: "ton",
  bag: "bag",
  bucket: "bucket",
};

export const differentQuoteMeasure = (
  a: QuoteUnit | null | undefined,
  b: QuoteUnit | null | undefined,
): boolean => Boolean(a && b && MEASURE_OF_UNIT[a] !== MEASURE_OF_UNIT[b]);

export interface PackCheck {
  qty: number;
  /** What `qty` counts: pieces where it was dozens. */
  unit: QuoteUnit | null;
  note: "dozen_pieces" | "pack_unit" | null;
}

/**
 * How much of an item to quote: dozens become pieces where the item is sold by the piece. What other packs hold is for
 * a person to count, as the note says.
 */
export function packCheck(qty: number, unit: QuoteUnit | null, entryUnit: QuoteUnit | null): PackCheck {
  if (entryUnit === "pc" && unit === "dozen") {
    return { qty: rounded(qty * 12, 3), unit: "pc", note: "dozen_pieces" };
  }
  return { qty, unit, note: unit && unit !== entryUnit && isOtherPack(unit, entryUnit) ? "pack_unit" : null };
}

/**
 * Whether one unit is a pack that the other can't stand for. A dozen or a carton always is. A box or a pack may be a
 * single piece, so a piece may be sold by the box, but nobody who asks for a box wants a piece.
 */
const isOtherPack = (unit: QuoteUnit, entryUnit: QuoteUnit | null) =>
  [unit, entryUnit].some((one) => one === "carton" || one === "dozen") ||
  (entryUnit === "pc" && (unit === "box" || unit === "pack"));
