import { memoized } from "../../../memo.ts";
import { DESCRIPTIVE_WORDS } from "../names/names.ts";
import { type QuoteToken, tokensOf } from "../names/quote-tokens.ts";
import { extractAttributes, type SpecMap } from "../names/specs.ts";
import { bestHit, canHit } from "./word-hits.ts";

type Tokens = readonly QuoteToken[];

export const isArabic = (tokens: Tokens): boolean => tokens.some(isArabicWord);
export const isArabicWord = ({ word }: QuoteToken) => /[\u0621-\u064A]/.test(word);

/**
 * The words that say what the item of a name is. An Arabic name begins with the thing, an English one ends with it, or
 * goes on with a size, a mark or what it is for.
 */
export const thingsIn = (name: string, tokens: Tokens): Tokens =>
  isArabic(tokens) ? firstThing(tokens) : lastThings(name, tokens);

interface NamedThing {
  things: Tokens;
  english?: NamedThing;
}

/**
 * Whether a line asks for such a thing, and not for one that it is used with. An English line must fit both names. In
 * an Arabic line an English word may name the thing, too: «valve أسود».
 */
export function asksForThing(line: Tokens, { things, english }: NamedThing): boolean {
  const asked = [...firstThing(line), ...line.filter((token) => !isArabicWord(token))];
  // A material names only what is called the same: who asks for «حديد» doesn't want just any «سيخ».
  const names = ({ word, canon }: QuoteToken, thing: QuoteToken) =>
    canon === thing.canon || (!describes(word) && canHit(canon, thing.canon));
  const isNamed = things.length === 0 || things.some((thing) => asked.some((word) => names(word, thing)));
  return isNamed && (english === undefined || isArabic(line) || asksForThing(line, english));
}

/** Whether a line has only the Latin word of an Arabic name: «ليد» may mean a «شريط ليد», but also an LED lamp. */
export const leavesThingOut = (line: Tokens, { tokens, things }: NamedThing & { tokens: Tokens }): boolean =>
  isArabic(tokens) && !things.some((thing) => isArabicWord(thing) && bestHit(thing, line).way !== null);

/** Forms in which many things come and which a name may leave out: «تفلون» is a «شريط تفلون». */
const FORMS: ReadonlySet<string> = new Set(["شريط", "لوح", "الواح", "ورق"]);

/** The attributes that a single word tells. */
export const attributesOf = memoized((word): SpecMap => extractAttributes(word));
/** Whether a word tells only what a thing is made of or looks like. */
export const describes = (word: string): boolean =>
  DESCRIPTIVE_WORDS.has(word) || attributesOf(word).size > 0;

/** The first thing that a name tells, with the forms in front of it, since a line may mean either. */
function firstThing(tokens: Tokens): Tokens {
  const words = tokens.filter(isArabicWord);
  const thing = words.findIndex(({ word }) => !FORMS.has(word));
  return thing < 0 ? tokens : words.slice(0, thing + 1);
}

/** What follows "for" or "with" is not the thing itself: a "Bracket for basin" is no basin. */
const USED_WITH = /\s(?:for|with)\s.*/is;
const BESIDE_THING = /[^\p{L}\s.]+/u;

function lastThings(name: string, tokens: Tokens): Tokens {
  const parts = name.replace(USED_WITH, "").split(BESIDE_THING).map(tokensOf);
  const things = new Set(parts.map((part) => part.findLast(({ word }) => !describes(word))?.canon));
  return tokens.filter(({ canon }) => things.has(canon));
}
