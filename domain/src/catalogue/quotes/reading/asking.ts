import { countedUnit } from "../names/quote-units.ts";
import { NUMBER_WORDS } from "../names/vocabulary.ts";
import {
  ADDRESS,
  ENDING,
  ENDS_WITH_SET,
  OPENING,
  STARTS_WITH_AMOUNT,
  STARTS_WITH_NUMBER,
  STARTS_WITH_PIECES,
} from "./asking-patterns.ts";
import { ASKING_TALK, OPENERS } from "./asking-words.ts";
import { startsWithSizeUnit } from "./written-counts.ts";

export interface AskedItem {
  /** The text without the asking around its item. */
  item: string;
  /** It asks for a price, or what there is. A number is a quantity then only if it counts pieces or packs. */
  isQuestion: boolean;
  /** The number in front of "316 sheet" or «45 كوع» belongs to the name. */
  startsWithSize: boolean;
}

/** Nobody asks at greater length. */
const MOST_WORDS = 24;

/**
 * Takes the asking off a prepared text: in front up to the last word behind which an item follows at once, and behind
 * the item from the first word that asks or thanks. Any other word between them belongs to the item. In doubt the text
 * stays as it is.
 */
export function withoutAsking(text: string): AskedItem {
  const unchanged = { item: text, isQuestion: false, startsWithSize: false };
  const words = text.split(" ");
  const start = plainText(words.slice(0, MOST_WORDS));
  const opening = OPENING.exec(start);
  const ending = ENDING.exec(plainText(words.slice(countWords(opening?.[0])).slice(-MOST_WORDS)));
  const address = ending && !opening ? ADDRESS.exec(start) : null;
  const opened = words.slice(0, countWords((opening ?? address)?.[0]));
  const named = words.slice(opened.length, words.length - countWords(ending?.[0]));
  const isUsual = opened.every((word) => OPENERS.has(plainWord(word)));
  if ((isUsual && !ending) || !named.some(mayName)) return unchanged;

  const asksFirst = opening !== null && !isUsual && opening.groups?.wants === undefined;
  const asksBehind = ending?.groups?.asks !== undefined;
  const plain = plainText(named.slice(0, MOST_WORDS));
  if ((asksFirst || asksBehind) && ENDS_WITH_SET.test(plain)) return unchanged;
  const startsWithSize = STARTS_WITH_NUMBER.test(plain) && !STARTS_WITH_AMOUNT.test(plain);
  if (startsWithSize && !startsWithSizeUnit(named.slice(1, 3).join(" "))) {
    // «10 كوع بكم» may ask for ten, and nothing tells a "2 piece closet" from others.
    if (asksFirst ? STARTS_WITH_PIECES.test(plain) : asksBehind) return unchanged;
  }
  const item = (isUsual ? [...opened, ...named] : named).join(" ");
  return {
    item: ending ? item.replace(/[,.!?؟-]{1,3}$/, "") : item,
    isQuestion: asksFirst || asksBehind,
    // "Need a 90 elbow" asks for one.
    startsWithSize: startsWithSize && (asksFirst || opening?.groups?.the !== undefined),
  };
}

/** In small letters without signs; but "IS" tells a standard, and "US" a country. */
const plainWord = (word: string): string =>
  /^(?:IS|US)$/.test(word) ? word : word.replace(/[^\p{L}\d./]+|[./](?!\d)/gu, "").toLowerCase();
const plainText = (words: readonly string[]): string => ` ${words.map(plainWord).join(" ")} `;
const countWords = (plain = " "): number => plain.split(" ").length - 2;

function mayName(word: string): boolean {
  const plain = plainWord(word);
  const isOther = ASKING_TALK.has(plain) || NUMBER_WORDS.has(plain) || countedUnit(plain) !== null;
  return !isOther && /\p{L}/u.test(plain);
}
