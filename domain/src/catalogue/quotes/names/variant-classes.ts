import { normalizeArabic } from "../../../foundation/text.ts";
import { type QuoteToken } from "./quote-tokens.ts";
import { QUOTE_ATTRIBUTES } from "./vocabulary.ts";

/** Colours and temperatures: what a line can name alone and take its item from the line above. */
const VARIANT_CLASSES: ReadonlyMap<string, string> = new Map(
  QUOTE_ATTRIBUTES.filter(({ families }) => !families).flatMap(({ cls, values }) =>
    values.flatMap(([, words]) => words.map((word) => [word, cls] as const)),
  ),
);

export const classOfWord = (word: string): string | undefined => VARIANT_CLASSES.get(normalizeArabic(word));
export const classOf = ({ word, canon }: QuoteToken): string | undefined =>
  classOfWord(word) ?? classOfWord(canon);
