import { normalizeArabic } from "../../../foundation/text.ts";
import { withoutSizeLabels } from "../names/pipe-sizes.ts";
import { plainNumber, prepareRequest } from "../names/prepare-text.ts";
import { countedUnit, unitWord } from "../names/quote-units.ts";
import { NUMBER_WORDS, type QuoteUnit } from "../names/vocabulary.ts";
import { asksForAmount, withoutAsking } from "./asking.ts";
import { QUANTITY_WORDS } from "./columns.ts";
import {
  endsWithParts,
  startsWithAmount,
  startsWithGrade,
  startsWithParts,
  withCountedPieces,
} from "./counted-pieces.ts";
import { restOfNumber, withSpokenCounts } from "./spoken-counts.ts";
import {
  COUNT_BEHIND_CROSS,
  isCount,
  prepareLine,
  startsWithSizeUnit,
  wordsWithCounts,
} from "./written-counts.ts";

/** How much a line asks for, and the words that name the item. */
export interface Asked {
  qty: number | null;
  unit: QuoteUnit | null;
  words: readonly string[];
  note?: "number_word" | "qty_at_end";
  /** Whether the text tells a quantity that a person must make out, as in «20-25 كيس». */
  isUnclear?: boolean;
}

/**
 * Returns how much a line asks for, or null when it has no words for an item. A number in front belongs to the name where
 * the whole text is one (`isName`), and so do words of asking where a name may hold them (`keepsAsking`).
 */
export function askedIn(text: string, isName = false, keepsAsking = isName): Asked | null {
  const prepared = prepareLine(text);
  const asking = keepsAsking ? { item: prepared, isQuestion: false } : withoutAsking(prepared);
  const words = wordsWithCounts(asking.item);
  if (words.length === 0) return null;
  const named = words.flatMap((_, at) => namedQuantity(words, at) ?? []);
  if (named.length > 1 || named[0]?.qty === null) return unclear(words);
  if (text.includes("❌")) return uncounted(words);
  const counted = withCountedPieces(withSpokenCounts(words));
  const asked = askedBy(counted, isName, asking.isQuestion);
  const isDone = asked.qty !== null || counted.join(" ") === words.join(" ");
  return isDone ? asked : askedBy(words, isName, asking.isQuestion);
}

function askedBy(words: readonly string[], isName: boolean, isQuestion: boolean): Asked {
  const mayBeSize = (isQuestion && !startsWithAmount(words)) || startsWithParts(words);
  const leading = mayBeSize ? null : ((isName ? null : leadingNumber(words)) ?? leadingNumberWord(words));
  if (!leading) {
    const rest = dropMarks(words);
    if (isQuestion && endsWithParts(rest)) return uncounted(rest);
    return countBehind(rest) ?? (isQuestion ? null : metresBehind(rest)) ?? withLeadingUnit(uncounted(rest));
  }
  const asked = withLeadingUnit({ ...leading, words: dropMarks(leading.words) });
  // A second count leaves the quantity open, as in "2 cable ties 100 pcs", unless the first counts pieces or packs: «2
  // كرتون مسامير 100 حبه» are two cartons.
  const isSettled =
    asked.qty === null ||
    isCount(asked.unit) ||
    !(countBehind(words) || COUNT_BEHIND_CROSS.test(words.join(" ")));
  return isSettled ? asked : uncounted(words);
}

/** «10 حبات», «عدد القطع: 6» or "need 10 pcs" and no more, for which few texts need to be read. */
export function asksOnlyQuantity(text: string): boolean {
  const [first = "", ...more] = text.match(/\p{L}+/gu) ?? [];
  const isCalledQuantity = more.length === 0 || QUANTITY_WORDS.includes(normalizeArabic(first));
  const mayAsk = first !== "" && (isCalledQuantity || (more.length < 7 && asksForAmount(text)));
  const asked = mayAsk ? askedIn(text) : null;
  return asked !== null && asked.qty !== null && !asked.words.some(hasLetterOrDigit);
}

/** An item without a quantity, so that a person is asked for it. */
const uncounted = (words: readonly string[]): Asked => ({ qty: null, unit: null, words });
const unclear = (words: readonly string[]): Asked => ({ ...uncounted(words), isUnclear: true });

/** Reads an item whose quantity is told beside its name, so that no number in the name is taken for the quantity. */
export function countedItem(name: string, qty: number | null, unit: QuoteUnit | null): Asked {
  const asked = { qty, unit, words: dropMarks(prepareRequest(name).split(" ")) };
  return unit ? asked : withLeadingUnit(asked);
}

const hasLetter = (word: string) => /\p{L}/u.test(word);
const hasLetterOrDigit = (word: string) => /[\p{L}\p{N}]/u.test(word);

/** Drops the marks between a quantity or list number and the item, whether they are words of their own or not. */
function dropMarks(words: readonly string[]): readonly string[] {
  const [first, ...rest] = words.slice(words.findIndex(hasLetterOrDigit));
  return first && hasLetterOrDigit(first) ? [first.replace(/^[-_–—~:.)+]+/, ""), ...rest] : [];
}

const NUMBER_AND_MARKS = /^(\d+(?:\.\d+)?)[-_–—:.)x]*$/;

function leadingNumber(words: readonly string[]): Asked | null {
  const named = namedQuantity(words, 0);
  if (named) return { ...named, words: words.slice(2) };
  const qty = plainNumber(NUMBER_AND_MARKS.exec(words[0]!)?.[1]);
  const rest = words.slice(1);
  if (qty === null || isNoQuantity(words[0]!, rest)) return null;
  // A number in front of another quantity may be a row or list number, as in "1 40 m cable" and «1 عدد 6 كوع», or the
  // lower end of a range: «20-25 كيس».
  const behind = dropMarks(rest);
  const isRow = plainNumber(behind[0]) !== null && countedUnit(behind.find(hasLetter)) !== null;
  if (isRow || namedQuantity(behind, 0)) return unclear(words);
  return withoutLargeNumber(rest) ?? { qty, unit: null, words: rest };
}

/** «عدد 10» counts pieces, «الكميه 10» whatever the item is sold by. In «الكميه 20-25 كيس» the quantity is open. */
function namedQuantity(words: readonly string[], at: number): Pick<Asked, "qty" | "unit"> | null {
  const word = normalizeArabic(words[at] ?? "");
  const qty = plainNumber(words[at + 1]);
  if (qty === null || !QUANTITY_WORDS.includes(word)) return null;
  const [next, unit] = dropMarks(words.slice(at + 2, at + 5).filter((behind) => !RANGE.test(behind)));
  const isRange = plainNumber(next) !== null && isCount(countedUnit(unit));
  return { qty: isRange ? null : qty, unit: unitWord(word) };
}

/** Between two numbers, either of which may be the quantity. */
const RANGE = /^(?:الي|او|to|or)$/i;

/**
 * Whether a number in front is no quantity: a size («2.5 سلك», «2 1/2 محبس»), a code («10245 كوع»), or unclear, as "5 or
 * 6 elbows" are and "1.000", which may be a thousand.
 */
const isNoQuantity = (number: string, [next = "", after = ""]: readonly string[]): boolean =>
  startsWithGrade([number, next]) ||
  startsWithSizeUnit(`${next} ${after}`) ||
  (RANGE.test(next) && plainNumber(after) !== null) ||
  /\d{4}[1-9]$|\.\d{3}$/.test(number) ||
  (/\.\d/.test(number) && !countedUnit(next)) ||
  // Nobody asks for parts of a piece, so in «1.10 حبات» the 1 may be a list number. "12.00 pcs" are twelve.
  (/\.0*[1-9]/.test(number) && countedUnit(next) === "pc") ||
  (/^\d$/.test(number) && /^\d+\/\d+$/.test(next));

function leadingNumberWord(words: readonly string[]): Asked | null {
  if (words.length < 2) return null;
  const qty = NUMBER_WORDS.get(normalizeArabic(words[0]!));
  if (qty === undefined) return null;
  const rest = words.slice(1);
  return withoutLargeNumber(rest) ?? { qty, unit: null, words: rest, note: "number_word" };
}

/**
 * Where a number word goes on, as in «خمسه وعشرين كوع», takes the whole number off the item and leaves the quantity to
 * a person; null where the number word is the whole number.
 */
function withoutLargeNumber(rest: readonly string[]): Asked | null {
  const more = restOfNumber(rest);
  return more === 0 ? null : { qty: null, unit: null, words: rest.slice(more), note: "number_word" };
}

function withLeadingUnit(asked: Asked): Asked {
  if (asked.qty === null && asked.words.length < 2) return asked;
  // "5 coil nails" are nails, while "red wire 5 coil" counts rolls.
  if (/^coil$/i.test(asked.words[0] ?? "")) return asked;
  const unit = (asked.qty === null ? unitWord : countedUnit)(asked.words[0]);
  return unit ? { ...asked, unit, words: asked.words.slice(1) } : asked;
}

/** The words without those of the quantity and without single marks behind it, such as its closing bracket. */
const without = (words: readonly string[], from: number, to: number) => [
  ...words.slice(0, from),
  ...words.slice(to).filter(hasLetterOrDigit),
];

/** How many pieces, packs or rolls the words ask for behind the item's name; without a quantity when that is unclear. */
function countBehind(words: readonly string[]): Asked | null {
  const asked = namedBehind(words) ?? unitBeforeNumber(words) ?? countedBehind(words);
  // Parts of a piece or roll are a size: «صاروخ 4.5 حبه», «سلك 2.5 لفه».
  const hasParts = (asked?.unit === "pc" || asked?.unit === "roll") && !Number.isInteger(asked.qty ?? 0);
  return hasParts ? unclear(words) : asked;
}

/** «كوع 4 بوصه عدد 10», with or without a unit behind the number. */
function namedBehind(words: readonly string[]): Asked | null {
  const at = words.findIndex((_, place) => place > 0 && namedQuantity(words, place));
  if (at < 0) return null;
  const named = namedQuantity(words, at)!;
  const unit = countedUnit(words[at + 2]);
  const end = at + (unit ? 3 : 2);
  const item = { ...named, words: without(words, at, end), note: "qty_at_end" } as const;
  // «كيس اسمنت عدد 10» asks for bags.
  return unit ? { ...item, unit } : withLeadingUnit(item);
}

/** «كوع 4 بوصه حبه 40», as a table's cells follow each other. */
function unitBeforeNumber(words: readonly string[]): Asked | null {
  const [before = "", word = "", last] = words.slice(-3);
  const qty = plainNumber(last);
  // "Units" in front of a number belongs to the name, since "kitchen units 600" are 600 mm wide.
  const unit = /^(?:.|units)$/iu.test(word) ? null : countedUnit(word);
  if (qty === null || (unit !== "pc" && unit !== "m")) return null;
  // In «كابل 150 متر 10» it may be either number.
  if (/^[\d./]+$/.test(before)) return uncounted(words);
  return { qty, unit, words: words.slice(0, -2), note: "qty_at_end" };
}

/** «ماسوره 3 متر 20 حبه» asks for pieces of that length. */
function countedBehind(words: readonly string[]): Asked | null {
  const asked = amountBehind(
    words,
    (unit, place) => isCount(unit) || (unit === "ton" && isMark(words[place - 1])),
    // The quantity is open where another number follows («كوع 40 حبه 12.5») or another item («كوع 5 حبات تي 3 حبات»).
    ([next, ...more]) =>
      plainNumber(next) === null
        ? more.every((word) => !isCount(countedUnit(word)))
        : countedUnit(more[0]) !== null,
  );
  const soldBy = unitWord(words[0]);
  if (!asked || !soldBy) return asked;
  // Pieces of an item sold by the roll are rolls («لفه سلك 2 حبه»), but a carton or a set may hold so many pieces.
  const isSame = asked.unit === soldBy || (asked.unit === "pc" && soldBy === "roll");
  return isSame ? { ...asked, unit: soldBy, words: asked.words.slice(1) } : null;
}

/**
 * The metres behind a name, as in «ماسوره 4 بوصه 6 متر», if only sizes follow: other words may say what they measure.
 */
const metresBehind = (words: readonly string[]): Asked | null =>
  unitWord(words[0]) ? null : amountBehind(words, (unit) => unit === "m", tellsSizes);

const tellsSizes = (words: readonly string[]) =>
  withoutSizeLabels(words.join(" "))
    .split(" ")
    .every((word, at, all) => startsWithSizeUnit(word) || startsWithSizeUnit(all[at + 1] ?? ""));

/** Left alone behind its length, such a word would count as part of the item's name. */
const LENGTH_WORDS: ReadonlySet<string> = new Set(["بطول", "طوله", "طولها", "length"]);
const isMark = (word: string | undefined) => /^[-–—([،,=/]+$/.test(word ?? "");

/**
 * Finds the first amount that counts. The quantity stays open where the words in front of it or behind leave a doubt.
 */
function amountBehind(
  words: readonly string[],
  counts: (unit: QuoteUnit | null, at: number) => boolean,
  mayFollow: (words: readonly string[]) => boolean,
): Asked | null {
  const unitAt = (at: number) => (plainNumber(words[at]) === null ? null : countedUnit(words[at + 1]));
  const at = words.findIndex((_, place) => place > 0 && counts(unitAt(place), place));
  if (at < 0) return null;
  const before = words[at - 1]!;
  const behind = words.slice(at + 2).filter(hasLetterOrDigit);
  const isRange = RANGE.test(before) && plainNumber(words[at - 2]) !== null;
  const unit = unitAt(at);
  const other = plainNumber(behind[0]) === null ? null : countedUnit(behind[1]);
  // Where two amounts follow each other, either may be the quantity: «10 حبات 5 حبات», "50 pcs 3 boxes".
  const isToldTwice = other !== null && (other === unit || (unit === "pc" && isCount(other)));
  if (isRange || isToldTwice || (behind.length > 0 && !mayFollow(behind))) return uncounted(words);
  const start = isMark(before) || LENGTH_WORDS.has(normalizeArabic(before)) ? at - 1 : at;
  return {
    qty: plainNumber(words[at]),
    unit,
    words: without(words, start, at + 2),
    note: "qty_at_end",
  };
}
