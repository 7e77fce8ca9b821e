import { phraseReader } from "../../phrases.ts";
import { foldLetters } from "../names/prepare-text.ts";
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
  const openingEnd = endOf(opening);
  if (openingEnd === words.length) return { item: "", isQuestion: false };

  const closing = askingBehind(words);
  const firstBehind = closing.findIndex(({ role }) => role !== "talk");
  const behind = firstBehind < 0 ? [] : closing.slice(firstBehind);
  const lastInFront = opening.findLastIndex(({ role }) => role !== "talk" && role !== "price");
  const isCounted = startsWithAmount(words.slice(openingEnd));
  const inFront = isCounted ? opening : opening.slice(0, lastInFront + 1);
  const asking = [...inFront, ...behind];
  // «صباح الخير محمد» is for a person.
  if (behind.length === 0 && !/\d/.test(text) && asking.every(({ role }) => role === "polite")) {
    return { item: text, isQuestion: false };
  }
  const item = words.slice(endOf(inFront), behind[0]?.start).join(" ");
  return {
    item: behind.length > 0 ? item.replace(/[,.!?؟\s-]{1,3}$/, "") : item,
    isQuestion: inFront.some(asks) || (!inFront.some(({ role }) => role === "wants") && behind.some(asks)),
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
  for (const at of words.keys()) {
    const word = askingWord(words, at) ?? (plain.at(-1) === FATHER_OF ? NAME : null);
    if (word === null) break;
    plain.push(word);
  }
  const parts = partsOf(plain, 0);
  const item = parts.findIndex(isItem);
  return (item < 0 ? parts : parts.slice(0, item)) as Part[];
}

/** The phrases behind the last word that belongs to none. */
function askingBehind(words: readonly string[]): Part[] {
  const plain: string[] = [];
  for (let at = words.length - 1; at >= 0; at--) {
    const word = askingWord(words, at);
    if (word === null) break;
    plain.push(word);
  }
  const parts = partsOf(plain.reverse(), words.length - plain.length);
  return parts.slice(parts.findLastIndex(isItem) + 1) as Part[];
}

const partsOf = (plain: readonly string[], offset: number) =>
  readPhrases(plain).map(({ start, length, phrase }) => ({
    role: phrase?.role ?? null,
    start: offset + start,
    end: offset + start + length,
  }));

const isItem = ({ role }: { role: AskingRole | null }) => role === null || role === "goods";

/** Behind these stands a person's name, which counts as this word. */
const CALLING: ReadonlySet<string> = new Set(["dear", "mr", "يا"]);
const NAME = "friend";
/** «ابو محمد» is a person in front of an item, but a «خلاط ابو يد» has a handle. */
const FATHER_OF = "ابو";

/** A word as the table has it; null when no phrase holds it. */
function askingWord(words: readonly string[], at: number): string | null {
  const plain = plainWord(words[at]!);
  if (WORDS.has(plain)) return plain;
  const before = at > 0 ? plainWord(words[at - 1]!) : "";
  const caller = at > 1 && before === FATHER_OF ? plainWord(words[at - 2]!) : before;
  return CALLING.has(caller) ? NAME : null;
}

/** In small letters without signs and a leading «و»; but "IS" tells a standard, and "US" a country. */
function plainWord(word: string): string {
  if (/^(?:IS|US)$/.test(word)) return word;
  const plain = foldLetters(word)
    .replace(/[^\p{L}\d./]+|[./](?!\d)/gu, "")
    .toLowerCase();
  return !WORDS.has(plain) && plain.startsWith("و") && WORDS.has(plain.slice(1)) ? plain.slice(1) : plain;
}
