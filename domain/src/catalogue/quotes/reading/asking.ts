import { type AskingPhrase, mayName, phrasesBehind, phrasesInFront } from "./asking-phrases.ts";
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
  const opening = phrasesInFront(words);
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
  const between = amount < end ? behindItem(words.slice(0, amount)).filter(isNotPolite) : [];
  const behind = [...between, ...ending];
  // «صباح الخير محمد» is for a person.
  const onlyGreets = behind.length === 0 && !inFront.some(isNotPolite);
  if (onlyGreets && !/\d/.test(text)) return { item: text, isQuestion: false };

  const name = words.slice(endOf(inFront), between[0]?.start ?? amount);
  const item = [...name, ...words.slice(amount, end)].join(" ");
  // "I need 10 elbows, how much?" tells how many.
  const wants = inFront.some(({ role }) => role === "wants");
  return {
    item: behind.length > 0 ? item.replace(/[,.!?؟\s-]{1,3}$/, "") : item,
    isQuestion: inFront.some(asks) || (!wants && behind.some(asks)),
  };
}

/** How many words in front of a text only ask. */
export const askingLength = (words: readonly string[]): number => endOf(phrasesInFront(words));

/** "How much?" */
export const onlyAsks = (text: string): boolean => withoutAsking(text).item === "";

/** "I need 10 pcs please" */
export function asksForAmount(text: string): boolean {
  const words = withoutAsking(text).item.split(" ");
  return startsWithAmount(words) && !words.slice(2).some(mayName);
}

const endOf = (phrases: readonly AskingPhrase[]): number => phrases.at(-1)?.end ?? 0;
const asks = ({ role }: AskingPhrase) => role === "asks" || role === "price";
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
