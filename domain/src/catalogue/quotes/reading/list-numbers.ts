import { normalizeDigits } from "../../../foundation/text.ts";
import { askingLength } from "./asking.ts";
import { asksCount, asksFor } from "./line.ts";
import { labelOf } from "./order-fields.ts";
import { startsWithSizeUnit } from "./written-counts.ts";

const MARKED = /^\s*[([]?(\d{1,3})((?:\s*[-)\]–—:_ـ]+|\s*[./](?!\d))\s*)(\S.*)$/;
/** Leaves out "2 × tap", whose number counts goods in any list, and "2 - tap", whose number has a mark. */
const UNMARKED = /^\s*(\d{1,4})(\s+)((?![×\p{Pd}]|x\s)\S.*)$/iu;
/** «1️⃣» is never a quantity. */
const KEYCAPS = /^\s*(?:\d\uFE0F?\u20E3\s*)+/;

interface Numbered {
  number: number;
  /** The marks and spaces between the number and the rest. */
  mark: string;
  rest: string;
}

function numberedText(text: string, pattern: RegExp): Numbered | null {
  const [, number, mark, rest] = pattern.exec(normalizeDigits(text)) ?? [];
  return rest === undefined
    ? null
    : { number: Number(number), mark: mark!, rest: text.slice(text.length - rest.length) };
}

/**
 * Whether the number may belong to the words behind it, since only spaces or one dash lie between, as in "1-inch tee" and
 * "1 - 1/2 inch". In "1- tee" the dash belongs to the number.
 */
const joins = ({ mark }: Numbered) => /^(?:\s*\p{Pd}?|\s+\p{Pd}\s+)$/u.test(mark);
const startsWithHalf = ({ rest }: Numbered) => /^(?:1\/[24](?!\d)|[½¼])/.test(normalizeDigits(rest));

/**
 * Whether the numbers are sizes: half of them stand before a unit ("1 inch tee"), or one or two before a fraction
 * ("1-1/2 tee").
 */
function areSizes(run: readonly Numbered[]): boolean {
  const joined = run.filter(joins);
  return (
    joined.filter(({ rest }) => startsWithSizeUnit(rest)).length * 2 >= run.length ||
    (run.length < 3 && joined.filter(startsWithHalf).length === run.length)
  );
}

const asksQuantity = ({ rest }: Numbered) => asksFor(rest, asksCount);
const UP_TO_LAST_LETTER = /^[^]*\p{L}/u;
/** «كوع 110 - 20». The words are cut off first: a search for the end from each digit takes long in a long number. */
const endsInNumber = ({ rest }: Numbered) => /\p{Nd}/u.test(rest.replace(UP_TO_LAST_LETTER, ""));

/**
 * Whether numbers in front count the lines, and aren't quantities: at least three count on, or four without a mark
 * behind the number. A shorter run must begin with 1 and tell its quantities elsewhere.
 */
function isList(run: readonly Numbered[], isMarked: boolean): boolean {
  if (run.length > (isMarked ? 2 : 3)) return true;
  const tellsOthers =
    (isMarked && run.some(asksQuantity)) ||
    (run.length > 1 && run.every((line) => asksQuantity(line) || endsInNumber(line)));
  return run[0]!.number === 1 && tellsOthers;
}

/** The blank before a list's first number and its mark. With a digit behind the mark, «1-5 كوع» may be a range. */
const BEFORE_FIRST = / (?=[([]?1 ?[^\p{L}\p{N}\s]+[ \p{L}])/u;

/** Where a list begins behind words of asking, as in «ابغى 1- كوع»; 0 in any other text. */
function listStart(text: string): number {
  const start = normalizeDigits(text).search(BEFORE_FIRST) + 1;
  const wordsInFront = text.slice(0, start).split(" ").length - 1;
  return wordsInFront > 0 && askingLength(text.split(" ")) >= wordsInFront ? start : 0;
}

/**
 * Finds the numbers of lists among the texts; the answer gives a text without its number, and apart from it the words of
 * asking in front, since of «السلام عليكم قفازات» nobody could tell whether «قفازات» is a person.
 */
export function listNumbers(texts: readonly string[]): (at: number) => string[] {
  const tellsApart = texts.some((text) => labelOf(text) === "qty");
  const starts = texts.map(listStart);
  const numbered = texts.map((text, at) => text.slice(starts[at]));
  const withoutMarked = numbersOf(numbered, true, tellsApart);
  const withoutUnmarked = numbersOf(numbered, false, tellsApart);
  return (at) => {
    const text = numbered[at]!;
    const item = withoutMarked(at) ?? withoutUnmarked(at) ?? text.replace(KEYCAPS, "");
    return item === text ? [texts[at]!] : [texts[at]!.slice(0, starts[at]), item].filter(Boolean);
  };
}

/** `tellsApart`: quantities stand apart from their items. */
function numbersOf(
  texts: readonly string[],
  isMarked: boolean,
  tellsApart: boolean,
): (at: number) => string | null {
  const runs: { members: Numbered[]; isList?: boolean }[] = [];
  const places = texts.map((text) => {
    const numbered = numberedText(text, isMarked ? MARKED : UNMARKED);
    if (!numbered) return null;
    const last = runs.at(-1);
    const goesOn = last?.members.at(-1)!.number === numbered.number - 1;
    const run = goesOn ? last! : { members: [] };
    if (!goesOn) runs.push(run);
    run.members.push(numbered);
    return { run, rest: numbered.rest };
  });
  // Where a message has a longer list, or tells its quantities elsewhere, a single 1 is a list number, too.
  const hasLists = tellsApart || runs.some(({ members }) => members.length > 3);
  return (at) => {
    const place = places[at];
    if (!place) return null;
    const { members } = place.run;
    // Judged when asked for, because a request may be read only in part.
    place.run.isList ??=
      !areSizes(members) && (isList(members, isMarked) || (hasLists && members[0]!.number === 1));
    return place.run.isList ? place.rest : null;
  };
}
