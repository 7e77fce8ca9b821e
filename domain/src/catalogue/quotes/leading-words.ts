import { normalizeArabic } from "../../foundation/text.ts";
import { LEADING_FILLER, REQUEST_OPENERS } from "./vocabulary.ts";

const OPENERS = REQUEST_OPENERS.map((opener) => opener.split(" "));
const hasLetterOrDigit = (word: string) => /[\p{L}\p{N}]/u.test(word);

/** What is left behind list marks, words of politeness and the phrases that open a request. */
export function dropLeading(words: readonly string[]): readonly string[] {
  let start = 0;
  for (let dropped = 1; dropped > 0 && start < words.length; start += dropped) {
    dropped = leadingWords(words, start);
  }
  return withFirst(words, start, (word) => word.replace(/^[-–—•*]+/, ""));
}

function leadingWords(words: readonly string[], start: number): number {
  if (!hasLetterOrDigit(words[start]!)) return 1;
  const first = normalizeArabic(words[start]!);
  if (LEADING_FILLER.has(first)) return 1;
  const opener = OPENERS.find(
    (parts) =>
      parts[0] === first &&
      parts.every((part, offset) => offset === 0 || normalizeArabic(words[start + offset] ?? "") === part),
  );
  return opener?.length ?? 0;
}

/** What parts a quantity or a list number from the item goes, also where it stands alone. */
export function dropMarks(words: readonly string[]): readonly string[] {
  const start = words.findIndex(hasLetterOrDigit);
  return start < 0 ? [] : withFirst(words, start, (word) => word.replace(/^[-_–—:.)]+/, ""));
}

const withFirst = (words: readonly string[], start: number, write: (word: string) => string) =>
  words.slice(start).map((word, at) => (at === 0 ? write(word) : word));
