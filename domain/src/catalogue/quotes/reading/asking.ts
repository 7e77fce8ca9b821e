import { normalizeArabic } from "../../../foundation/text.ts";
import { findName } from "../names/item-phrase.ts";
import { plainNumber } from "../names/prepare-text.ts";
import { extractSpecs } from "../names/specs.ts";
import { classOf } from "../names/variant-classes.ts";
import { type AskingPhrase, isKnownGoods, mayName, phrasesBehind, phrasesInFront } from "./asking-phrases.ts";
import { startsWithAmount } from "./counted-pieces.ts";

export interface AskedItem {
  /** The text without the asking around its item; empty when it only asks. */
  item: string;
  /** Whether the text asks for a price or for what there is, so that only a number of pieces or packs is a quantity. */
  isQuestion: boolean;
}

/** Takes the asking off a prepared text. What stands next to the item and may belong to its name stays. */
export function withoutAsking(text: string): AskedItem {
  const words = text.split(" ");
  const opening = openingOf(words);
  const start = endOf(opening);
  // Talk alone may be goods: a «لي» is a hose.
  const isWhole = start === words.length && opening.some(({ role }) => role !== "talk");
  if (isWhole) return { item: "", isQuestion: false };

  const ending = behindItem(words);
  const end = ending[0]?.start ?? words.length;
  const asked = words.slice(start, end);
  const inFront = startsWithAmount(asked) && asked.slice(2).some(mayName) ? opening : beforeItem(opening);
  // People also ask between an item and its quantity, as in "basin mixer please 10 pcs".
  const amount = startsWithAmount(asked.slice(-2)) ? end - 2 : end;
  const between = amount < end ? behindItem(words.slice(0, amount)) : [];
  const behind = [...between, ...ending];
  // «صباح الخير محمد» is for a person.
  const onlyGreets = behind.length === 0 && !inFront.some(isNotPolite);
  if (onlyGreets && !/\d/.test(text)) return { item: text, isQuestion: false };

  const name = words.slice(endOf(inFront), between[0]?.start ?? amount);
  const item = [...name, ...words.slice(amount, end)].join(" ");
  // "I need 10 elbows, how much?" tells how many, and so does "the customer wants 10".
  const wants = inFront.some(({ role }) => role === "needs" || role === "wants");
  const needs = inFront.findLastIndex(({ role }) => role === "needs");
  return {
    item: behind.length > 0 ? item.replace(/[,.!?؟\s-]{1,3}$/, "") : item,
    isQuestion: inFront.slice(needs + 1).some(asks) || (!wants && behind.some(asks)),
  };
}

/**
 * The phrases in front of the item. Between a greeting and "we need 5 pumps" people introduce themselves, so that is
 * talk, too, unless it may name an item: "hello, black paint and I need 5 brushes", "hello cement need 50 bags Dammam".
 */
function openingOf(words: readonly string[]): AskingPhrase[] {
  const opening = phrasesInFront(words);
  const amount = words.findIndex((word) => plainNumber(word) !== null);
  if (amount <= endOf(opening) || !opening.some(({ role }) => role === "polite") || opening.some(asksItself))
    return opening;
  const need = phrasesBehind(words.slice(0, amount)).find(({ role }) => role === "needs");
  const said = words.slice(endOf(opening), need?.start);
  const counted = words.slice(amount);
  const isTalk =
    need &&
    !ENDS_ITEM.test(words.slice(0, need.start + 1).join(" ")) &&
    namesThing(counted) &&
    !said.some(isKnownGoods) &&
    (words.slice(0, need.start - 1).some(introduces) || counted.some(isKnownGoods));
  return isTalk ? [{ role: "needs", start: 0, end: amount }] : opening;
}

/** A question mark, or an "and" in front of the next word or as its first letter. */
const ENDS_ITEM = /[?؟]|(?:^| )(?:(?:and|&) \S+|و\S*)$/iu;

/**
 * The words by which people tell who they are, as in «معك محمد من شركة النور». Right before the need they tell nothing,
 * since «انا ابغى» is a mere «ابغى».
 */
const INTRODUCING: ReadonlySet<string> = new Set([
  ...["انا", "معك", "من", "شركه", "موسسه", "مؤسسه", "عندي"],
  ...["this", "from", "company", "discussed", "informed"],
]);
const introduces = (word: string): boolean => INTRODUCING.has(normalizeArabic(word).toLowerCase());

/** Whether an amount counts something of its own: «5 لفات احمر» and "10 bags for the villa" belong to the item before. */
function namesThing(words: readonly string[]): boolean {
  const isMeasured = extractSpecs(words.slice(0, 2).join(" ")).size > 0;
  const name = words.slice(isMeasured ? 2 : 1, behindItem(words)[0]?.start);
  const isFor = /^(?:for$|لل)/i.test(name.find(mayName) ?? "");
  return !isFor && findName(name.join(" ")).tokens.some((token) => classOf(token) === undefined);
}

/** How many words in front of a text only ask. */
export const askingLength = (words: readonly string[]): number => endOf(phrasesInFront(words));

/** "How much?" */
export const onlyAsks = (text: string): boolean => withoutAsking(text).item === "";

/** "I need 10 pcs please" */
export function asksForAmount(text: string): boolean {
  const words = withoutAsking(text).item.split(" ");
  return startsWithAmount(words);
}

const endOf = (phrases: readonly AskingPhrase[]): number => phrases.at(-1)?.end ?? 0;
const asks = ({ role }: AskingPhrase) => role === "asks" || role === "price";
const asksItself = ({ role }: AskingPhrase) => role !== "polite" && role !== "talk";
const isNotPolite = ({ role }: AskingPhrase) => role !== "polite";

/** Without the last phrases that may begin the item's name. */
const beforeItem = (phrases: readonly AskingPhrase[]) =>
  phrases.slice(0, phrases.findLastIndex(({ role }) => role !== "talk" && role !== "price") + 1);

/** The phrases at the end, without the first that may belong to the item's name. */
function behindItem(words: readonly string[]): AskingPhrase[] {
  const phrases = phrasesBehind(words);
  const first = phrases.findIndex(({ role }) => role !== "talk");
  return first < 0 ? [] : phrases.slice(first);
}
