import { phraseReader } from "../../phrases.ts";
import { EMPTY_WORDS, SAME_PHRASES } from "./customers-words.ts";
import { nameTokens } from "./names.ts";
import { canonicalWord, FILLER, PHRASES, SPOKEN_ABBREVIATIONS, UNIT_INDEX } from "./vocabulary.ts";

/** A word of an item's name, or a phrase that counts as one. */
export interface QuoteToken {
  /** As written, the words of a phrase joined by "_". An abbreviation stands in Latin letters. */
  word: string;
  /** What all spellings and synonyms of the word share. */
  canon: string;
}

/** Takes a phrase apart as names are, which drops the «في» of «بي في سي». */
const wordsOf = (phrase: string) => nameTokens(phrase).map(canonicalWord);
const readPhrases = phraseReader<{ words: readonly string[]; canon: string; word?: string }>([
  ...[...PHRASES, ...SAME_PHRASES].map(([phrase, canon]) => ({ words: wordsOf(phrase), canon })),
  ...SPOKEN_ABBREVIATIONS.flatMap(([spoken, word]) =>
    [spoken, `ال${spoken}`].map((phrase) => ({ words: wordsOf(phrase), canon: word, word })),
  ),
]);

/** «لل» means "for the" and is left out: «خلاط للمطبخ» is «خلاط مطبخ». */
const FOR_THE = /^لل(?=\p{L}{2})/u;

/** Words that turn the word behind them into another: «غير لامع» is not «لامع». */
const TURNING: ReadonlySet<string | undefined> = new Set([
  ...["بدون", "بلا", "غير", "نصف", "نص", "ربع", "شبه"],
  ...["without", "non", "semi"],
]);
const joinTurned = (words: readonly string[]): string[] =>
  words.flatMap((word, at) => {
    if (TURNING.has(word) && at < words.length - 1) return [];
    return TURNING.has(words[at - 1]) ? `${words[at - 1]}_${word}` : word;
  });

/** The tokens of a prepared text. */
export function tokensOf(prepared: string): QuoteToken[] {
  const words = joinTurned(nameTokens(prepared));
  const canons = words.map((word) => canonicalWord(word.replace(FOR_THE, "")));
  return readPhrases(canons)
    .map(({ start, length, phrase }) => ({
      word: phrase?.word ?? words.slice(start, start + length).join("_"),
      canon: phrase?.canon ?? canons[start]!,
    }))
    .filter(({ canon }) => ![FILLER, EMPTY_WORDS, UNIT_INDEX].some((words) => words.has(canon)));
}
