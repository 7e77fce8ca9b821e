import { withoutDirectionMarks } from "../../../direction-marks.ts";
import { compatibleForm, normalizeDigits } from "../../../foundation/text.ts";
import { tokensOf } from "./quote-tokens.ts";
import { countedUnit } from "./quote-units.ts";
import { NUMBER_WORDS, SPOKEN_ABBREVIATIONS, UNIT_INDEX } from "./vocabulary.ts";
import { BETWEEN_SIDES, partNumbers, wordsForUnit } from "./written-sizes.ts";

/** Writes Arabic letters, also those of an Urdu keyboard, in one form and without marks; case and punctuation stay. */
export function foldLetters(text: string): string {
  return withoutDirectionMarks(text)
    .replace(/[\u064B-\u065F\u0670\u0640\uFEFF]/g, "")
    .replace(/[\u0622\u0623\u0625\u0671]/g, "\u0627")
    .replace(/[\u0649\u06CC]/g, "\u064A")
    .replace(/[\u0629\u06BE\u06C1\u06C3]/g, "\u0647")
    .replace(/\u06A9/g, "\u0643");
}

const THOUSANDS = /(?<![\d.,])[1-9]\d{0,2}(?:,\d{3})+(?!,?\d)/g;
/**
 * Signs that stand for a whole blessing. They name no item, and preparing would spell each out in up to eighteen
 * letters.
 */
const BLESSINGS = /[\uFDFA\uFDFB]/g;

/** Prepares what a customer wrote. Here «1,500» is fifteen hundred, while `prepareText` alone reads it as 1.5. */
export function prepareRequest(text: string): string {
  const amounts = normalizeDigits(text).replace(THOUSANDS, (number) => number.replaceAll(",", ""));
  return prepareText(amounts.replace(BLESSINGS, " "));
}

/**
 * Brings the numbers, sizes and letters of requests and item names to one spelling, with single spaces between words.
 */
export function prepareText(text: string): string {
  const spaced = normalizeDigits(text)
    // White space is shortened first, since a long run of it would hold up the patterns below.
    .replace(/\s+/g, " ")
    .replace(/(\d)(?=[\u00BC-\u00BE\u2150-\u215E])/g, "$1 ");
  const letters = foldLetters(compatibleForm(spaced)).replace(PAINT_ROLLER, "روله");
  const folded = partNumbers(letters.replace(NUMBERED_CODE, "$1").replace(GLUED_NAME, "$& "));
  const words = (/\d/.test(folded) ? withPlainSizes(folded) : folded).trim().replace(/\s+/g, " ");
  const parted = withFractions(partSigns(words)).split(" ").flatMap(withDual);
  return withWireSections(withCounts(parted).join(" ")).replaceAll(JOINT, "");
}

/**
 * Parts signs from words while these are looked up. It goes afterwards, since a sign may tell what the word beside it
 * is.
 */
const JOINT = " \n ";

/** «الكمية:3 طن», but neither «كوع:10» nor "4:30 م". */
const COLON_BEHIND_WORD = /(?<=\p{L}):(?=\p{L}|[\d.]+ \p{L})/gu;
/** The dash of «4 -بوصة» stays, so that the number belongs to the unit. */
const SIGNS_IN_FRONT = /(?<=^| )[^\p{L}\p{N} ]+(?=\p{N})|(?<=^|\D )[^\p{L}\p{N} ]+(?=\p{L})/gu;
/** Signs before a half stay: «3 طن, ونص» are 3.5 tons, but in «بوصة, ونص بوصة» the half is of another inch. */
const SIGNS_BEHIND = /(?<=[\p{L}\p{N}])[^\p{L}\p{N} ]+(?=$| (?!ونص|وربع))/gu;

const partSigns = (text: string): string =>
  text
    .replace(COLON_BEHIND_WORD, ": ")
    .replace(SIGNS_IN_FRONT, `$&${JOINT}`)
    .replace(SIGNS_BEHIND, `${JOINT}$&`);

/** The «رول» that is a paint roller, since no paint is sold by the roll. */
const PAINT_ROLLER = /(?<!\p{L})رول(?:ات)?(?= (?:ال|لل)?(?:دهان|بويه)(?!\p{L}))/gu;

/** Finds codes with a space before their number, since «DN 50» is the word «DN50». */
const NUMBERED_CODE = /(?<![\p{L}\d])(dn|pn|sdr|ip|cat)[\s-]+(?=\d)/giu;

/** Names right in front of a number, as in «كوع4» and «PPR20», but no units, as in «ملم2». */
const GLUED_NAME = new RegExp(
  `(?:[\\u0621-\\u064A]{2}(?<!مم|ملم|سم|متر)|(?<![\\p{L}\\d])(?:${SPOKEN_ABBREVIATIONS.map(([, written]) => written).join("|")}))(?=\\d)`,
  "giu",
);

const INCH_MARK = /(\d)\s*(?:["”″]|''|’’|′′|[-\s]*(?:inches|inch|in)\.?(?![\p{L}\d]))/giu;

const withPlainSizes = (text: string): string =>
  text
    .replace(INCH_MARK, "$1 inch ")
    .replace(BETWEEN_SIDES, "x")
    .replace(/(?<=\d),(?=\d)/g, ".")
    .replace(/(\d)(?=[^\s\d.x/])/g, "$1 ");

const PLAIN_NUMBER = /^\d+(?:\.\d+)?$/;

/** The number that a word is; null for any other word, and for more digits than a number can hold. */
export function plainNumber(word: string | undefined): number | null {
  if (word === undefined || !PLAIN_NUMBER.test(word)) return null;
  const number = Number(word);
  return Number.isFinite(number) ? number : null;
}

const HALVES: ReadonlyMap<string | undefined, number> = new Map([
  ["ونص", 0.5],
  ["ونصف", 0.5],
  ["وربع", 0.25],
]);
/** Without a number these count one. */
const SPOKEN_UNITS: ReadonlySet<string> = new Set([
  ...wordsForUnit("inch", 1).filter((word) => /[\u0621-\u064A]/.test(word)),
  "حصان",
]);
const isUnit = (word = "") => countedUnit(word) !== null || SPOKEN_UNITS.has(word);
/** The words for two of a unit, such as «طنين» and «لفتين», each with the unit. */
const DUALS: ReadonlyMap<string, string> = new Map(
  [...UNIT_INDEX.keys(), ...SPOKEN_UNITS].map((unit) => [`${unit.replace(/ه$/, "ت")}ين`, unit]),
);
const SPOKEN_COUNTS: ReadonlyMap<string, number> = new Map([
  ["نص", 0.5],
  ["نصف", 0.5],
  ["ربع", 0.25],
  ...NUMBER_WORDS,
]);

const THREE_QUARTERS = /(?<!\S)(?:ثلاثه?|3) ارباع(?!\p{L})/gu;
/**
 * A half is a size where it ends a name, or where only the quantity follows; in «دهان نص لامع» it belongs to a shade. In
 * front of a «×3», whose sign has a joint behind it, the half stays a word, since two numbers would be two sides.
 */
const LAST_HALF = /(?<!\p{L})(\p{L}+) نصف?(?!\p{L}| × \n)(?=[^\p{L}\p{N}]*(?:\d|عدد |$))/gu;

/**
 * Writes spoken fractions as numbers: «محبس نص» is a valve of 1/2 inch. In «كرتون نص» and «واحد نص» the half is no size
 * and stays.
 */
const withFractions = (text: string): string =>
  text
    .replace(THREE_QUARTERS, "3/4")
    .replace(LAST_HALF, (written, word: string) =>
      [UNIT_INDEX, SPOKEN_COUNTS, SPOKEN_UNITS].some((words) => words.has(word)) ? written : `${word} 1/2`,
    );

/**
 * Writes «طنين» as «2 طن» where a half or quarter follows, so that it can be added. «بوصتين» and «حصانين» are always
 * sizes, and written so wherever they stand.
 */
function withDual(word: string, at: number, words: readonly string[]): string | string[] {
  const unit = DUALS.get(word);
  return unit && (SPOKEN_UNITS.has(unit) || HALVES.has(words[at + 1])) ? ["2", unit] : word;
}

/** Writes spoken sizes as numbers: «نص بوصه» is 0.5, and a unit without a number counts 1. */
function withCounts(words: readonly string[]): string[] {
  const written: string[] = [];
  for (let at = 0; at < words.length; at++) {
    const word = words[at]!;
    const half = HALVES.get(words[at + 1]);
    const number = plainNumber(word) ?? wholeNumberWord(word, words[at - 1]);
    if (number !== undefined && half !== undefined) {
      written.push(String(number + half));
      at++;
      // With a unit of its own the half is of something else: «5 حبة ونص درزن تي».
    } else if (SPOKEN_UNITS.has(word) || (half !== undefined && isUnit(word) && !isUnit(words[at + 2]))) {
      const count = countBefore(written, half !== undefined);
      if (count !== null) {
        written.push(String(count + (half ?? 0)));
        if (half !== undefined) at++;
      }
      written.push(word);
    } else {
      written.push(word);
    }
  }
  return written;
}

/** The number that a word names, unless it only ends a larger one, as in «خمسه عشر» and «ميه و خمسه». */
const wholeNumberWord = (word: string, before = ""): number | undefined =>
  before === "و" || NUMBER_WORDS.has(before) ? undefined : NUMBER_WORDS.get(word);

/** Takes the count of a unit off the end of what is written; null when a number there must stay as it is. */
function countBefore(written: string[], halfFollows: boolean): number | null {
  const last = written.at(-1) ?? "";
  const endsInDigit = /\d$/.test(last);
  const count = endsInDigit ? plainNumber(last) : SPOKEN_COUNTS.get(last);
  if (endsInDigit && (count === null || !halfFollows)) return null;
  if (count === undefined || count === null) return 1;
  written.pop();
  return count;
}

/**
 * Cores in front of a section, as in «4 كور 6 مم». In «4 كور 100 متر» a length follows, and a «كور» of its own is a
 * valve.
 */
const CORES =
  /(?<=^| )(\d+) (?:cores?|كور) (?:x )?(?=\d)(?!\d+ (?:متر|م|m|met(?:er|re)s?|mtrs?)(?!\p{L}| مربع))/giu;

const MILLIMETRES = [...wordsForUnit("len", 1), "م2", "m2", "sqm"].join("|");
const SECTION = new RegExp(
  String.raw`(?<=(?:^| )\d[\d.x]* )(?:مربع|(?:${MILLIMETRES})(?: مربع|(?! امبير(?: |$))))(?= |$)`,
  "giu",
);

/** A wire's millimetres are its cross-section: «سلك 4 مم» is one of 4 mm², and so is "4 sqm wire". */
function withWireSections(prepared: string): string {
  const sections = prepared.replace(CORES, "$1x").replace(SECTION, "مم2");
  const isWire = sections !== prepared && tokensOf(prepared).some(({ canon }) => canon === "سلك");
  return isWire ? sections : prepared;
}
