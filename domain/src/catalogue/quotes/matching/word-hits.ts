import { type QuoteToken } from "../names/quote-tokens.ts";
import { mayMeanSame } from "../names/similar-words.ts";

export type HitWay = "name" | "synonym" | "spelling";

export interface WordHit {
  /** 0 for no hit, 1 for the same word or a synonym. */
  similarity: number;
  way: HitWay | null;
}

const NO_HIT: WordHit = { similarity: 0, way: null };
const SAME_WORD: WordHit = { similarity: 1, way: "name" };
const SYNONYM: WordHit = { similarity: 1, way: "synonym" };
const HEAD: WordHit = { similarity: 0.6, way: "name" };
const MISSPELT: WordHit = { similarity: 0.75, way: "spelling" };

/** How well a word is found among others. */
export function bestHit(token: QuoteToken, tokens: readonly QuoteToken[]): WordHit {
  let best = NO_HIT;
  for (const { word, canon } of tokens) {
    if (canon === token.canon) {
      if (word === token.word) return SAME_WORD;
      best = SYNONYM;
    } else if (best.similarity < HEAD.similarity && isHeadOfOther(canon, token.canon)) {
      best = HEAD;
    } else if (best.similarity < MISSPELT.similarity && mayBeSame(canon, token.canon)) {
      // «خلاطات» is the plural of «خلاط», although its canonical form is «خلاطه».
      best = word === `${token.canon}ات` || token.word === `${canon}ات` ? SYNONYM : MISSPELT;
    }
  }
  return best;
}

/** Whether `bestHit` finds anything between two canonical forms. */
export const canHit = (a: string, b: string): boolean => a === b || isHeadOfOther(a, b) || mayBeSame(a, b);

/** Whether one is the first word of the other, as «محبس» is of «محبس_زاويه». */
const isHeadOfOther = (a: string, b: string) => isHeadOf(a, b) || isHeadOf(b, a);
const isHeadOf = (head: string, phrase: string) => phrase[head.length] === "_" && phrase.startsWith(head);

/** Whether one may be the other written or called otherwise, as a person must decide. */
const mayBeSame = (a: string, b: string) => isMisspelt(a, b) || mayMeanSame(a, b);

/** Whether two words differ in one letter at most. */
export const isMisspelt = (a: string, b: string): boolean =>
  a.length > 2 && b.length > 2 && editDistanceAtMostOne(a, b);

function editDistanceAtMostOne(a: string, b: string): boolean {
  if (Math.abs(a.length - b.length) > 1) return false;
  let start = 0;
  while (start < a.length && a.charCodeAt(start) === b.charCodeAt(start)) start++;
  let endOfA = a.length;
  let endOfB = b.length;
  while (endOfA > start && endOfB > start && a.charCodeAt(endOfA - 1) === b.charCodeAt(endOfB - 1)) {
    endOfA--;
    endOfB--;
  }
  return endOfA - start <= 1 && endOfB - start <= 1;
}

export interface Coverage {
  /** 0 to 1; earlier words weigh more. */
  share: number;
  /** How many words are found; one found only in part counts less. */
  words: number;
  firstIsFound: boolean;
  /** Whether a word is missing in front of one that is found. */
  hasGap: boolean;
  /** How many words are found only as synonyms. */
  synonyms: number;
}

/** How much of one name another holds. */
export function coverage(tokens: readonly QuoteToken[], others: readonly QuoteToken[]): Coverage {
  let found = 0;
  let words = 0;
  let total = 0;
  let firstIsFound = false;
  let hasGap = false;
  let isMissing = false;
  let synonyms = 0;
  for (let place = 0; place < tokens.length; place++) {
    const { similarity, way } = bestHit(tokens[place]!, others);
    const weight = 1 / (place + 1);
    found += weight * similarity;
    words += similarity;
    total += weight;
    if (place === 0) firstIsFound = similarity > 0;
    if (similarity === 0) isMissing = true;
    else hasGap ||= isMissing;
    if (way === "synonym") synonyms++;
  }
  return { share: total > 0 ? found / total : 0, words, firstIsFound, hasGap, synonyms };
}
