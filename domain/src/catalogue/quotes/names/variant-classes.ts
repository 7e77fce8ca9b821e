import { normalizeArabic } from "../../../foundation/text.ts";
import { type QuoteToken } from "./quote-tokens.ts";
import { QUOTE_ATTRIBUTES, type QuoteAttribute } from "./vocabulary.ts";

const classesOf = (attributes: readonly QuoteAttribute[]): ReadonlyMap<string, string> =>
  new Map(
    attributes.flatMap(({ cls, values }) => values.flatMap(([, words]) => words.map((word) => [word, cls]))),
  );
export const ATTRIBUTE_CLASSES = classesOf(QUOTE_ATTRIBUTES);
/** Colours and temperatures: what a line can name alone and take its item from the line above. */
const VARIANT_CLASSES = classesOf(QUOTE_ATTRIBUTES.filter(({ families }) => !families));

export const classOfWord = (word: string): string | undefined => VARIANT_CLASSES.get(normalizeArabic(word));
export const classOf = ({ word, canon }: QuoteToken): string | undefined =>
  classOfWord(word) ?? classOfWord(canon);
