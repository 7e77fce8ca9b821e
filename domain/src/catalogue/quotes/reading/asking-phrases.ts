import { memoized } from "../../../memo.ts";
import { phraseReader } from "../../phrases.ts";
import { foldLetters } from "../names/prepare-text.ts";
import { countedUnit } from "../names/quote-units.ts";
import { classOfWord } from "../names/variant-classes.ts";
import { ASKING_PHRASES, type AskingRole } from "./asking-words.ts";
import { namesGoods } from "./common-goods.ts";

/** A phrase of asking or a person's name, with its place among a text's words. */
export interface AskingPhrase {
  role: AskingRole | "person";
  start: number;
  end: number;
}

const ROLES = Object.keys(ASKING_PHRASES) as AskingRole[];
const LONGEST_FIRST = ROLES.flatMap((role) =>
  ASKING_PHRASES[role].map((phrase) => ({ role, words: phrase.split(" ") })),
).sort((one, other) => other.words.length - one.words.length);
/** Stands for each word of a person's name. */
const PERSON = "(person)";
const PHRASES: readonly { role: AskingPhrase["role"]; words: readonly string[] }[] = [
  ...LONGEST_FIRST,
  { role: "person", words: [PERSON] },
  // Signs by themselves hold nothing up.
  { role: "talk", words: [""] },
];
const readPhrases = phraseReader(PHRASES);
const WORDS: ReadonlySet<string> = new Set(PHRASES.flatMap(({ words }) => words));

/** The phrases in front of the first word that belongs to none. */
export function phrasesInFront(words: readonly string[]): AskingPhrase[] {
  const plain: string[] = [];
  // Looked for once, since a text may be full of words that stand before a name, and only if there is one.
  let lastItem: number | undefined;
  const itemFollows = (from: number) => (lastItem ??= words.findLastIndex(namesItem)) >= from;
  while (plain.length < words.length) {
    const word = plainWord(words[plain.length]);
    const person = personInFront(words, plain.length, itemFollows);
    if (person === 0 && !WORDS.has(word)) break;
    plain.push(...(person > 0 ? new Array<string>(person).fill(PERSON) : [word]));
  }
  const phrases = phrasesOf(plain, 0);
  const item = phrases.findIndex(isItem);
  return item < 0 ? phrases : phrases.slice(0, item);
}

/** The phrases behind the last word that belongs to none. */
export function phrasesBehind(words: readonly string[]): AskingPhrase[] {
  const plain: string[] = [];
  while (plain.length < words.length) {
    const at = words.length - 1 - plain.length;
    const word = isCalled(words, at) ? PERSON : plainWord(words[at]);
    if (!WORDS.has(word)) break;
    plain.push(word);
  }
  const phrases = phrasesOf(plain.reverse(), words.length - plain.length);
  return phrases.slice(phrases.findLastIndex(isItem) + 1);
}

/** Where somebody says "need 5" behind a place. */
export const needsBehind = (words: readonly string[], from: number): AskingPhrase[] =>
  phrasesOf(words.slice(from).map(plainWord), from).filter(
    ({ role, start, end }) => role === "needs" && start > from && /^\p{Nd}/u.test(words[end] ?? ""),
  );

/** A word that only belongs to longer phrases may name goods. */
const phrasesOf = (plain: readonly string[], offset: number): AskingPhrase[] =>
  readPhrases(plain).map(({ start, length, phrase }) => ({
    role: phrase?.role ?? "goods",
    start: offset + start,
    end: offset + start + length,
  }));

const isItem = ({ role }: AskingPhrase) => role === "goods";

/** Behind these stands a person's name. */
const CALLING: ReadonlySet<string> = new Set(["dear", "يا", "استاذ"]);
/** Behind these only a comma tells that a name was one: "Hi Ahmed Ali, need cement". */
const GREETING: ReadonlySet<string> = new Set(["hi", "hello", "hey", "morning", "afternoon", "evening"]);
const FATHER_OF: ReadonlySet<string> = new Set(["ابو", "بو"]);

/** «يا محمد», «يا ابو محمد» */
function isCalled(words: readonly string[], at: number): boolean {
  const before = plainWord(words[at - 1]);
  if (FATHER_OF.has(before)) return CALLING.has(plainWord(words[at - 2]));
  return CALLING.has(before) && !beginsPhrase(words, at);
}

/** How many words from a place on name a person in front of an item; 0 where none stands there. */
function personInFront(words: readonly string[], at: number, itemFollows: (from: number) => boolean): number {
  const before = plainWord(words[at - 1]);
  // «ابو 4 بوصة» is a size.
  if (/^\p{Nd}/u.test(words[at] ?? "")) return 0;
  if (FATHER_OF.has(before)) return isCalled(words, at) || itemFollows(at + 1) ? 1 : 0;
  if (!CALLING.has(before) && !GREETING.has(before)) return 0;
  const length = words[at - 1]!.endsWith(",") ? 0 : nameLength(words, at);
  const isWhole = at + length === words.length;
  if (length > 0 && (isWhole || itemFollows(at + length))) return length;
  return isCalled(words, at) ? 1 : 0;
}

/** How many words from a place on, up to three, end in a comma and neither ask, count nor name goods. */
function nameLength(words: readonly string[], at: number): number {
  for (let end = at; end < at + 3 && /^\p{L}+[.,]*$/u.test(words[end] ?? ""); end++) {
    if (beginsPhrase(words, end) || isKnownGoods(words[end]!)) return 0;
    if (words[end]!.endsWith(",")) return end + 1 - at;
  }
  return 0;
}

/**
 * «ابو محمد» and "Hi Ahmed," are persons only where an item follows, for which a colour isn't enough: «ابو فاس 10 حبات»
 * and "paint, white" are goods.
 */
const namesItem = (word: string) =>
  !WORDS.has(plainWord(word)) && mayName(word) && classOfWord(word) === undefined;

const beginsPhrase = (words: readonly string[], at: number) =>
  readPhrases(words.slice(at, at + 4).map(plainWord))[0]!.phrase !== null;

export const isKnownGoods = (word: string): boolean => namesGoods(plainWord(word));

/** Whether a word may belong to an item's name; numbers and units don't. */
export const mayName = (word: string): boolean => /\p{L}/u.test(word) && countedUnit(word) === null;

/** No word of asking is longer, and whole texts would only fill the memory. */
const LONGEST_WORD = 20;
const plainWord = (word = ""): string => (word.length > LONGEST_WORD ? word : rememberedPlain(word));

/** In small letters without signs and a leading «و»; but "IS" tells a standard, and "US" a country. */
const rememberedPlain = memoized((word) => {
  const letters = foldLetters(word).replace(/[^\p{L}\d./]+|[./](?!\d)/gu, "");
  if (letters === "IS" || letters === "US") return letters;
  const plain = letters.toLowerCase();
  return !WORDS.has(plain) && plain.startsWith("و") && WORDS.has(plain.slice(1)) ? plain.slice(1) : plain;
}, 5000);
