import { normalizeArabic } from "../../../foundation/text.ts";
import {
  type AskingPhrase,
  isKnownGoods,
  mayName,
  needsBehind,
  phrasesBehind,
  phrasesInFront,
} from "./asking-phrases.ts";
import { startsWithAmount } from "./counted-pieces.ts";
import { prepareLine } from "./written-counts.ts";

export interface AskedItem {
  /** The text without the asking around its item; empty when it only asks. */
  item: string;
  /** Whether the text asks for a price or for what there is. The number in "price of 316 sheet" is no quantity. */
  isQuestion: boolean;
  /** The names of persons that were taken off with the asking. */
  people: string;
}

/** Takes the asking off a prepared text. What stands next to the item and may belong to its name stays. */
export function withoutAsking(text: string): AskedItem {
  const words = text.split(" ");
  const opening = openingOf(words);
  const start = endOf(opening);
  // Talk alone may be goods: a «لي» is a hose.
  const isWhole = start === words.length && opening.some(({ role }) => role !== "talk");
  if (isWhole) return { item: "", isQuestion: false, people: "" };

  const ending = behindItem(words);
  const end = ending[0]?.start ?? words.length;
  const asked = words.slice(start, end);
  const inFront = startsWithAmount(asked) && asked.slice(2).some(mayName) ? opening : beforeItem(opening);
  // People also ask between an item and its quantity, as in "basin mixer please 10 pcs".
  const amount = startsWithAmount(asked.slice(-2)) ? end - 2 : end;
  const between = amount < end ? behindItem(words.slice(0, amount)) : [];
  const behind = [...between, ...ending];
  // «صباح الخير محمد» is for a person.
  const onlyGreets = behind.length === 0 && inFront.every(greets) && !asked.some(isKnownGoods);
  if (onlyGreets && !/\d/.test(text)) return { item: text, isQuestion: false, people: "" };

  const name = words.slice(endOf(inFront), between[0]?.start ?? amount);
  const item = [...name, ...words.slice(amount, end)].join(" ");
  // "I need 10 elbows, how much?" tells how many, and so does "the customer wants 10".
  const wants = inFront.some(({ role }) => role === "needs" || role === "wants");
  const needs = inFront.findLastIndex(({ role }) => role === "needs");
  return {
    item: item.replace(/[,.!?؟\s-]{1,3}$/, ""),
    isQuestion: inFront.slice(needs + 1).some(asks) || (!wants && behind.some(asks)),
    people: [...inFront, ...behind]
      .filter(({ role }) => role === "person")
      .flatMap(({ start, end }) => words.slice(start, end))
      .join(" "),
  };
}

/** The persons whom a line greets or names as its sender, which nothing else of the line tells. */
export const peopleIn = (text: string): string => withoutAsking(prepareLine(text)).people;

/**
 * The phrases in front of the item. Between a greeting and "need 5 pumps" people tell who they are, unless they name
 * goods or say that there is more to come: "hello, bottle trap and I need 5 tees".
 */
function openingOf(words: readonly string[]): AskingPhrase[] {
  const opening = phrasesInFront(words);
  const start = endOf(opening);
  const [need] = opening.some(greets) && !opening.some(asksItself) ? needsBehind(words, start) : [];
  if (!need) return opening;
  const said = words.slice(start, need.start);
  const isItem = ENDS_ITEM.test([...said, words[need.start]].join(" ")) || said.some(isKnownGoods);
  const isPerson = !isItem && (words.slice(0, need.start - 1).some(introduces) || countsGoods(words, need));
  return isPerson ? [...opening, { role: "person", start, end: need.start }, need] : opening;
}

/**
 * What tells an item from a person: a number, a question mark, or an "and" that leads on to the need. The و of «ودي» is
 * its own.
 */
const ENDS_ITEM = /[?؟\p{Nd}]|(?:^| )(?:(?:and|[&+]|و) \S+|و(?!د)\S*)$/iu;

/**
 * The words by which people tell who they are, as in «معك محمد من شركة النور». Right before the need they tell nothing,
 * since «انا ابغى» is a mere «ابغى».
 */
const INTRODUCING: ReadonlySet<string> = new Set([
  ...["انا", "معك", "معاك", "شركه", "موسسه", "مؤسسه"],
  ...["this", "company"],
]);
const introduces = (word: string): boolean => INTRODUCING.has(normalizeArabic(word).toLowerCase());

/** Behind these stands what the goods are for, or others: «5 لفات للمطبخ», "10 bags and 5 tees". */
const ENDS_NAME = /^(?:for|with|and|[&+]|مع|و\p{Nd}*|لل\p{L}+)$/iu;

/** So many words tell what is counted; to look at more would take long texts too long. */
const LONGEST_NAME = 12;

/** Whether known goods follow "need 5", so that it asks for something else than what stands before. */
export function countsGoods(words: readonly string[], need: AskingPhrase): boolean {
  const counted = words.slice(need.end, need.end + LONGEST_NAME);
  const end = counted.findIndex((word) => ENDS_NAME.test(word));
  return counted.slice(0, end < 0 ? undefined : end).some(isKnownGoods);
}

/** How many words in front of a text only ask. */
export const askingLength = (words: readonly string[]): number => endOf(openingOf(words));

/** How many words in front of a text only greet. */
export function greetingLength(words: readonly string[]): number {
  const opening = openingOf(words);
  return opening.find((phrase) => !greets(phrase))?.start ?? endOf(opening);
}

/** Where the question behind an item begins; the text's length where there is none. */
export function questionStart(words: readonly string[]): number {
  const behind = behindItem(words);
  return behind.some(asks) ? behind[0]!.start : words.length;
}

/** "How much?" */
export const onlyAsks = (text: string): boolean => withoutAsking(text).item === "";

/** "I need 10 pcs please" */
export function asksForAmount(text: string): boolean {
  const words = withoutAsking(text).item.split(" ");
  return startsWithAmount(words);
}

const endOf = (phrases: readonly AskingPhrase[]): number => phrases.at(-1)?.end ?? 0;
const asks = ({ role }: AskingPhrase) => role === "asks" || role === "price";
const asksItself = (phrase: AskingPhrase) => !greets(phrase) && phrase.role !== "talk";
const greets = ({ role }: AskingPhrase) => role === "polite" || role === "person";

/** Without the last phrases that may begin the item's name. */
const beforeItem = (phrases: readonly AskingPhrase[]) =>
  phrases.slice(0, phrases.findLastIndex(({ role }) => role !== "talk" && role !== "price") + 1);

/** The phrases at the end, without the first that may belong to the item's name. */
function behindItem(words: readonly string[]): AskingPhrase[] {
  const phrases = phrasesBehind(words);
  const first = phrases.findIndex(({ role }) => role !== "talk");
  return first < 0 ? [] : phrases.slice(first);
}
