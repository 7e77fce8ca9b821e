import { phraseReader } from "../../phrases.ts";
import { nameTokens } from "./names.ts";
import { canonicalWord, FILLER, PHRASES, UNIT_INDEX } from "./vocabulary.ts";

/** A word of an item's name, or a phrase that counts as one. */
export interface QuoteToken {
  /** As written, the words of a phrase joined by "_". */
  word: string;
  /** What all spellings and synonyms of the word share. */
  canon: string;
}

const readPhrases = phraseReader(
  PHRASES.map(([phrase, canon]) => ({ words: phrase.split(" ").map(canonicalWord), canon })),
);

/** The tokens of a prepared text. */
export function tokensOf(prepared: string): QuoteToken[] {
  const words = nameTokens(prepared);
  return readPhrases(words.map(canonicalWord))
    .map(({ start, length, phrase }) => ({
      word: words.slice(start, start + length).join("_"),
      canon: phrase?.canon ?? canonicalWord(words[start]!),
    }))
    .filter(({ word, canon }) => word.length > 1 && !FILLER.has(canon) && !UNIT_INDEX.has(canon));
}
