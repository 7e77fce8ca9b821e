import { phraseReader } from "../../phrases.ts";
import { foldLetters } from "../names/prepare-text.ts";
import { countedUnit } from "../names/quote-units.ts";
import { ASKING_PHRASES, type AskingRole } from "./asking-words.ts";
import { startsWithAmount } from "./counted-pieces.ts";

export interface AskedItem {
  /** The text without the asking around its item; empty when it only asks. */
  item: string;
  /** It asks for a price, or what there is. A number is a quantity then only if it counts pieces or packs. */
  isQuestion: boolean;
}

/** Takes the asking off a prepared text. What stands next to the item and may belong to its name stays. */
export function withoutAsking(text: string): AskedItem {
  const words = text.split(" ");
  const opening = askingInFront(words);
  if (endOf(opening) === words.length) return { item: "", isQuestion: false };

  const behind = askingBehind(words);
  const end = behind[0]?.start ?? words.length;
  // "Basin mixer please 10 pcs", but there may be cards that say "Thank you".
  const amount = startsWithAmount(words.slice(0, end).slice(-2)) ? end - 2 : end;
  const between = (amount < end ? askingBehind(words.slice(0, amount)) : []).filter(
    ({ role }) => role !== "polite",
  );
  const rest = words.slice(endOf(opening), end);
  const isCounted = startsWithAmount(rest) && rest.slice(2).some(mayName);
  const lastInFront = opening.findLastIndex(({ role }) => role !== "talk" && role !== "price");
  const inFront = isCounted ? opening : opening.slice(0, lastInFront + 1);
  const asking = [...between, ...behind];
  // «صباح الخير محمد» is for a person.
  if (asking.length === 0 && !/\d/.test(text) && inFront.every(({ role }) => role === "polite")) {
    return { item: text, isQuestion: false };
  }
  const named = words.slice(endOf(inFront), between[0]?.start ?? amount);
  const item = [...named, ...words.slice(amount, end)].join(" ");
  return {
    item: asking.length > 0 ? item.replace(/[,.!?؟\s-]{1,3}$/, "") : item,
    isQuestion: inFront.some(asks) || (!inFront.some(({ role }) => role === "wants") && asking.some(asks)),
  };
}

const asks = ({ role }: Part) => role === "asks" || role === "price";

/** How many words in front of a text only ask. */
export const askingLength = (words: readonly string[]): number => endOf(askingInFront(words));

/** A phrase of asking among a text's words. */
interface Part {
  role: AskingRole;
  start: number;
  end: number;
}

const endOf = (parts: readonly Part[]): number => parts.at(-1)?.end ?? 0;

const ROLES = Object.keys(ASKING_PHRASES) as AskingRole[];
const PHRASES = ROLES.flatMap((role) =>
  ASKING_PHRASES[role].map((phrase) => ({ role, words: phrase.split(" ") })),
).sort((one, other) => other.words.length - one.words.length);
const readPhrases = phraseReader([...PHRASES, { role: "talk" as const, words: [""] }]);
const WORDS: ReadonlySet<string> = new Set(["", ...PHRASES.flatMap(({ words }) => words)]);

/** The phrases up to the first word that belongs to none. */
function askingInFront(words: readonly string[]): Part[] {
  const plain: string[] = [];
  while (plain.length < words.length) {
    const word = plainWord(words[plain.length]!);
    const person = WORDS.has(word) ? 0 : personInFront(words, plain.length);
    if (person > 0) plain.push(...new Array<string>(person).fill(PERSON));
    else if (WORDS.has(word)) plain.push(word);
    else break;
  }
  const parts = partsOf(plain, 0);
  const item = parts.findIndex(isItem);
  return (item < 0 ? parts : parts.slice(0, item)) as Part[];
}

/** The phrases behind the last word that belongs to none, without those next to it that may belong to a name. */
function askingBehind(words: readonly string[]): Part[] {
  const plain: string[] = [];
  for (let at = words.length - 1; at >= 0; at--) {
    const word = plainWord(words[at]!);
    if (!WORDS.has(word) && !isCalled(words, at)) break;
    plain.push(WORDS.has(word) ? word : PERSON);
  }
  const parts = partsOf(plain.reverse(), words.length - plain.length);
  const closing = parts.slice(parts.findLastIndex(isItem) + 1) as Part[];
  const first = closing.findIndex(({ role }) => role !== "talk");
  return first < 0 ? [] : closing.slice(first);
}

const partsOf = (plain: readonly string[], offset: number) =>
  readPhrases(plain).map(({ start, length, phrase }) => ({
    role: phrase?.role ?? null,
    start: offset + start,
    end: offset + start + length,
  }));

const isItem = ({ role }: { role: AskingRole | null }) => role === null || role === "goods";

/** In a text's phrases this word is any person. */
const PERSON = "friend";
/** Behind these stands a person's name. */
const CALLING: ReadonlySet<string> = new Set(["dear", "يا"]);
/** Behind these a person's name ends in a comma: "Hi Ahmed Ali, need cement". */
const GREETING: ReadonlySet<string> = new Set([...CALLING, "hi", "hello", "hey", "morning", "evening"]);
const FATHER_OF = "ابو";

/** «يا محمد» and «يا ابو محمد» */
function isCalled(words: readonly string[], at: number): boolean {
  const before = plainWord(words[at - 1]);
  return CALLING.has(before === FATHER_OF ? plainWord(words[at - 2]) : before);
}

/** How many words from a place on name a person in front of an item. */
function personInFront(words: readonly string[], at: number): number {
  const before = plainWord(words[at - 1]);
  const next = words.slice(at, at + 3);
  const length = next.findIndex((word) => word.endsWith(",")) + 1;
  const isGreeted = GREETING.has(before) && !words[at - 1]!.endsWith(",");
  if (isGreeted && length > 0 && next.slice(0, length).every((word) => !WORDS.has(plainWord(word))))
    return length;
  // A «خلاط ابو يد» has a handle, and «ابو فاس 10 حبات» are goods.
  const isFather = before === FATHER_OF && words.slice(at + 1).some(mayName);
  return isFather || isCalled(words, at) ? 1 : 0;
}

const mayName = (word: string) => /\p{L}/u.test(word) && countedUnit(word) === null;

/** In small letters without signs and a leading «و»; but "IS" tells a standard, "US" a country, and "A" a shape. */
function plainWord(word = ""): string {
  if (/^(?:A|IS|US)$/.test(word)) return word;
  const plain = foldLetters(word)
    .replace(/[^\p{L}\d./]+|[./](?!\d)/gu, "")
    .toLowerCase();
  return !WORDS.has(plain) && plain.startsWith("و") && WORDS.has(plain.slice(1)) ? plain.slice(1) : plain;
}
