import { plainNumber } from "../names/prepare-text.ts";
import { countedUnit, isPieceWord } from "../names/quote-units.ts";
import { NUMBER_WORDS } from "../names/vocabulary.ts";
import { QUANTITY_WORDS } from "./columns.ts";
import { isCount } from "./written-counts.ts";

const SETS: ReadonlySet<string> = new Set(["set", "kit", "طقم"]);
const isSet = (word: string) => SETS.has(word.toLowerCase());

/**
 * Whether the first two words tell how many, as «10 حبات» and «عدد 10» do. A "24 pcs tool set" is one, and a "2 piece
 * closet" a kind.
 */
export function startsWithAmount([number = "", unit = "", ...rest]: readonly string[]): boolean {
  if (QUANTITY_WORDS.includes(number.toLowerCase())) return plainNumber(unit) !== null;
  const isNumber = plainNumber(number) !== null || NUMBER_WORDS.has(number);
  const counts = isPieceWord(unit) || isCount(countedUnit(unit));
  return isNumber && counts && !/^(?:piece|each|ea)$/i.test(unit) && !rest.some(isSet);
}

/**
 * Whether a text begins with the parts of a set: "108 pcs tool set" is one. Of smaller numbers people order so many, as
 * in "5 pcs shower set".
 */
export const startsWithParts = ([number, unit = "", ...rest]: readonly string[]): boolean =>
  (plainNumber(number) ?? 0) > 10 && /^(?:pcs?|pieces?|قطعه?)$/i.test(unit) && rest.some(isSet);

/** Whether the last two words may tell of what a set consists: "socket set 12 pcs", «كرسي قطعتين». */
export function endsWithParts(words: readonly string[]): boolean {
  const unit = words.at(-1);
  const count = plainNumber(words.at(-2));
  if (count === null || countedUnit(unit) !== "pc") return false;
  return words.slice(-4, -2).some(isSet) || (count < 4 && /^(?:قطعه?|pieces)$/i.test(unit!));
}

/** Whether a text begins with a grade of steel: "304 stainless sheets". */
export const startsWithGrade = (words: readonly string[]): boolean =>
  /^(?:201|304|316|430) (?:ss|inox|steel|stainless|ستانلس|ستيل)$/i.test(words.slice(0, 2).join(" "));

/** "Stainless 304 sheets" tell their grade. */
const GRADE = /^(?:ss|inox|steel|stainless|alumin\p{L}*|\p{L}*(?:ستانلس|ستيل|نيوم)) \d{3,4}$/iu;

/** «10 لوح جبس» and «جبس 10 لوح» with «10 حبه لوح»: the name keeps its sheets. */
export function withCountedPieces(words: readonly string[]): readonly string[] {
  const isNumber = (word: string, at: number) => /^\d+$/.test(word) || (at === 0 && NUMBER_WORDS.has(word));
  const at = words.findIndex((word, place) => isNumber(word, place) && isPieceWord(words[place + 1]));
  const endsLine = !words.slice(at + 2).some((word) => /[\p{L}\p{N}]/u.test(word));
  const isCounted = at === 0 || (at > 0 && endsLine && !GRADE.test(`${words[at - 1]} ${words[at]}`));
  return isCounted ? [...words.slice(0, at + 1), "حبه", ...words.slice(at + 1)] : words;
}
