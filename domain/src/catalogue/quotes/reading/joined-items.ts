import { countedUnit, isPieceWord } from "../names/quote-units.ts";
import { type AskingPhrase, isKnownGoods, mayName, needsBehind } from "./asking-phrases.ts";
import { askingLength, countsGoods, greetingLength, questionStart } from "./asking.ts";
import { asksCount, asksFor } from "./line.ts";
import { namesItem } from "./order-fields.ts";
import { isNumberWord } from "./spoken-counts.ts";

/** «10 ماسوره مع اضافه 5 كوع» asks for two items. */
const ADDITION = /(?<!\s)\s+(?:مع\s+[اإأ]ضاف[ةهہۃ]|و[اإأ]ضاف[ةهہۃ]|بال[اإأ]ضاف[ةهہۃ]\s+[اإأ]ل[ىيی])\s+/;

/**
 * What may join two items, as in «5 كوع و 3 تي» and "elbow 5 pcs, tee 3 pcs". In «12 واط» are watts, and «ونص» belongs to
 * the number in front.
 */
const JOINT =
  /(?<![\s,])\s+(?:(?=و(?!(?:ا[طت]|نصف?|ربع)(?!\p{L})))|(?:and|also|plus|[&+/])(?=\s))|(?<!\s)\s*(?:,(?!(?<=\p{Nd},)\p{Nd})|\.(?=\s))/giu;

/** Words whose first «و» is no "and", with any ending, such as «وصلات». */
const WAW_STEMS = ["وصل", "ورد", "ورق", "ورنيش", "وزر", "واير", "واقي"];
/**
 * Further ones, with no other ending, since «وسطل» is "and a bucket" and «وحديد» "and steel". «وليد» is a person, and no
 * «ليد» (LED).
 */
const WAW_WORDS: ReadonlySet<string> = new Set([
  ...["وجه", "وحدة", "وحده", "وحدتين", "وحدات"],
  ...["وزن", "وسط", "واي", "وطني", "ونش", "وليد"],
  ...["وش", "وين", "ودي", "ودنا", "وفر"],
]);

/** "And", «وكمان» and the like in front of a further item. */
const AND = /^\s*(?:(?:and|also|plus)\s+|و\s*(?:(?:كمان|[اأ]يضا|معها|معاها)\s+)?)/iu;

/** Takes the "and" off an item. */
export function withoutAnd(text: string): string {
  const [word = ""] = /\p{L}+/u.exec(text) ?? [];
  const isOwn = WAW_WORDS.has(word) || WAW_STEMS.some((stem) => word.startsWith(stem));
  return isOwn ? text : text.replace(AND, "");
}

/** Takes the «و» off a line where a count, a pack or known goods follow it. In front of other words it may be a letter. */
export function withoutFirstAnd(line: string): string {
  const [, next = ""] = /^و\s*(\S+)/.exec(line) ?? [];
  return counts(next) || isKnownGoods(next) ? withoutAnd(line) : line;
}

/** So many characters beside a joint tell what it joins; to look at more would take long texts too long. */
const NEAR = 100;
/** "1 in. valve" and "pipe sch. 40" go on behind their full stop. */
const ABBREVIATED = /(?<!\p{L})(?:no|in|sq|dia|sch|gr|cl|thk|approx|incl|excl|max|min|st|bldg)$/iu;
/** An item that tells what it holds isn't cut, as in "2 boards with 3 switches and 1 socket". */
const HOLDS_OTHERS = /\([^)]*$|(?<!\p{L})(?:with|مع)\s+\p{Nd}/iu;

/** Cuts a text into its items where each part has a quantity or pack: «خلاط حار و بارد 5 حبات» is one item. */
function joinedItems(text: string): string[] {
  const words = text.split(" ");
  // No greeting is cut at its «و».
  const opening = words.splice(0, askingLength(words));
  const question = words.splice(questionStart(words)).join(" ");
  const [start = "", ...rest] = partsOf(words.join(" "));
  const first = [...opening, start].join(" ");
  if (rest.length === 0 || !asksForItem(first)) return [text];
  const items = [first];
  for (let at = 0; at < rest.length; at += 2) {
    const next = rest[at + 1]!;
    items.push(asksForItem(next) ? next : `${items.pop()}${rest[at]}${next}`);
  }
  // In «5 كوع و 3 تي بكم» the numbers are quantities, but in «25 كوع و 32 كوع بكم» they may be sizes.
  const names = new Set(items.map((item) => item.match(/\p{L}+/gu)?.join(" ")));
  const areOthers = items.length > 1 && names.size === items.length;
  return areOthers ? [...items, question] : items.map((item) => `${item} ${question}`);
}

/** The text's parts, and between them what joins them. */
function partsOf(text: string): string[] {
  const parts: string[] = [];
  let start = 0;
  for (const { 0: joint, index } of text.matchAll(JOINT)) {
    // The "and" of "5 pcs. and 3 tees" went with the full stop.
    if (index < start) continue;
    const before = text.slice(Math.max(start, index - NEAR), index);
    const behind = text.slice(index + joint.length, index + joint.length + NEAR);
    const next = withoutAnd(behind);
    if (HOLDS_OTHERS.test(before) || (joint.includes(".") && ABBREVIATED.test(before))) continue;
    if (!joint.includes(",") && !standApart(before, next)) continue;
    const end = index + joint.length + behind.length - next.length;
    parts.push(text.slice(start, index), text.slice(index, end));
    start = end;
  }
  return [...parts, text.slice(start)];
}

/**
 * A «و» or "and" joins two items only next to a quantity or pack: "screw & nut" are one. A mere number behind a single
 * word is neither, as in «مفتاح 2 واي».
 */
function standApart(before: string, next: string): boolean {
  const words = before.trim().split(" ");
  const last = words.at(-1)!;
  const mayEnd = words.length > 2 || !/^\p{Nd}+$/u.test(last);
  return counts(next.trim().split(" ", 1)[0]!) || (mayEnd && counts(last) && words.some(mayName));
}

/** Whether a word may tell how many: «5», «خمس», «حبتين», «كيس». */
const counts = (word: string): boolean =>
  /\p{Nd}|ين$/u.test(word) || isNumberWord(word) || countedUnit(word) !== null || isPieceWord(word);

/** Whether a text asks for a number of an item or for a pack, as «كيس اسمنت» does. */
const asksForItem = (text: string) =>
  asksFor(text, (asked) => asksCount(asked) || (asked.qty === null && asked.unit !== null)) &&
  namesItem(text);

/**
 * Begins a part at each "need 5 tees" behind other words, without the "and" between. The greeting in front is a part, too,
 * since an Arabic text that begins with one is chat.
 */
function partsAtNeeds(text: string): string[] {
  const words = text.split(" ");
  const from = askingLength(words);
  const needs = needsBehind(words, from).filter(
    (need) => countsGoods(words, need) && !tellsKind(words, from, need),
  );
  if (needs.length === 0) return [text];
  const starts = [0, greetingLength(words), ...needs.map(({ start }) => start)];
  return starts.map((start, at) =>
    words
      .slice(start, starts[at + 1])
      .join(" ")
      .replace(/\s(?:and|و|[&+-])$/i, ""),
  );
}

/** «باب ابغى 5 حبات خشب» asks for wooden doors, but «محمد ابغى 5 حبات خشب» and «اسمنت وابغى 5 حبات خشب» for wood. */
const tellsKind = (words: readonly string[], from: number, need: AskingPhrase): boolean =>
  need.start - from === 1 &&
  isKnownGoods(words[from]!) &&
  !words[need.start]!.startsWith("و") &&
  words.slice(need.end).filter(mayName).length === 1;

/** The parts of a text that each ask for an item. */
export const itemsIn = (text: string): string[] =>
  text.split(ADDITION).flatMap(partsAtNeeds).flatMap(joinedItems);
