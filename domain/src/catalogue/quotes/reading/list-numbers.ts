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
  /** The place of its text. */
  at: number;
  number: number;
  /** The marks and spaces between the number and the rest. */
  mark: string;
  rest: string;
}

function numberedText(text: string, at: number, pattern: RegExp): Numbered | null {
  const [, number, mark, rest] = pattern.exec(normalizeDigits(text)) ?? [];
  return rest === undefined
    ? null
    : { at, number: Number(number), mark: mark!, rest: text.slice(text.length - rest.length) };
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
 * The texts without the numbers of lists. Words of asking in front of a number stand apart, since of «السلام عليكم
 * قفازات» nobody could tell whether «قفازات» is a person.
 */
export function withoutListNumbers(texts: readonly string[]): string[][] {
  const tellsApart = texts.some((text) => labelOf(text) === "qty");
  const starts = texts.map(listStart);
  const numbered = texts.map((text, at) => text.slice(starts[at]));
  const marked = listed(numbered, true, tellsApart);
  const unmarked = listed(numbered, false, tellsApart);
  return texts.map((text, at) => {
    const item = marked.get(at) ?? unmarked.get(at) ?? numbered[at]!.replace(KEYCAPS, "");
    return item === numbered[at] ? [text] : [text.slice(0, starts[at]), item].filter(Boolean);
  });
}

/** What stands behind the numbers of lists, by the text's place. `tellsApart`: quantities stand apart from their items. */
function listed(
  texts: readonly string[],
  isMarked: boolean,
  tellsApart: boolean,
): ReadonlyMap<number, string> {
  const runs: Numbered[][] = [];
  for (const [at, text] of texts.entries()) {
    const numbered = numberedText(text, at, isMarked ? MARKED : UNMARKED);
    if (!numbered) continue;
    const run = runs.at(-1);
    if (run?.at(-1)!.number === numbered.number - 1) run.push(numbered);
    else runs.push([numbered]);
  }
  // Where a message has a longer list, or tells its quantities elsewhere, a single 1 is a list number, too.
  const hasLists = tellsApart || runs.some((run) => run.length > 3);
  const lists = runs.filter(
    (run) => !areSizes(run) && (isList(run, isMarked) || (hasLists && run[0]!.number === 1)),
  );
  return new Map(lists.flat().map(({ at, rest }) => [at, rest]));
}
