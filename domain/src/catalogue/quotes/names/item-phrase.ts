import { normalizeArabic } from "../../../foundation/text.ts";
import { memoized } from "../../../memo.ts";
import { SIZE_LABELS } from "./customers-words.ts";
import { pipeSpecs, withoutSizeLabels } from "./pipe-sizes.ts";
import { plainNumber, prepareRequest } from "./prepare-text.ts";
import { type QuoteToken, tokensOf } from "./quote-tokens.ts";
import { addSpec, extractAttributes, extractSpecs, type GrowingSpecMap, type SpecMap } from "./specs.ts";
import { QUOTE_ATTRIBUTES, UNIT_INDEX } from "./vocabulary.ts";
import { wholeWords } from "./whole-words.ts";

const PIPE = "ماسوره";

/** What a text says about an item. Requests and catalogue names are read by the same rules. */
export interface ItemPhrase {
  tokens: QuoteToken[];
  specs: SpecMap;
  /** Its numbers without a unit. */
  hints: number[];
}

export function readItemPhrase(text: string): ItemPhrase {
  const prepared = prepareRequest(text);
  const tokens = tokensOfPrepared(prepared);
  const hints = bareNumbersOf(prepared);
  const canons = tokens.map(({ canon }) => canon);
  return { tokens, specs: specsOfPrepared(prepared, text, canons, hints), hints };
}

export const canonicalTokens = (text: string): QuoteToken[] => tokensOfPrepared(prepareRequest(text));

export const bareNumbers = (text: string): number[] => bareNumbersOf(prepareRequest(text));

/** `canons` are the canonical forms of the text's tokens, `hints` its bare numbers. */
export const specsOfText = (text: string, canons: readonly string[], hints: readonly number[]): SpecMap =>
  specsOfPrepared(prepareRequest(text), text, canons, hints);

/**
 * The word for degrees belongs to no name, so «كوع 90 درجة» and "elbow 90 deg." are named like a mere «كوع 90». In
 * «درجة اولى» the same word is a grade.
 */
const DEGREES = /(?<=\d )(?:درجه|degrees?|deg)(?![\p{L}\d]| (?:ال)?(?:اول|ثان|ثالث))/giu;

/** A word that leads to a size, but not that of a measuring tool: «متر قياس 5 متر». */
const SIZE_LABEL = new RegExp(`(?<!^|\\p{L}|متر |شريط |ليزر )(?:${SIZE_LABELS.join("|")})(?= \\d)`, "gu");

function tokensOfPrepared(prepared: string): QuoteToken[] {
  const named = prepared.replace(DEGREES, " ").replace(SIZE_LABEL, " ");
  const tokens = tokensOf(named);
  if (!tokens.some(({ canon }) => canon === PIPE)) return tokens;
  const unlabelled = withoutSizeLabels(named);
  return unlabelled === named ? tokens : tokensOf(unlabelled);
}

/** What parts the words of a text from its numbers, since «(90)», «/90/» and «#8» hold numbers, too. */
const BESIDE_NUMBERS = /[\s()[\]]+|(?<!\d)[#/-](?=\d)|(?<=\d)\/(?!\d)/;

function bareNumbersOf(prepared: string): number[] {
  const words = prepared.split(BESIDE_NUMBERS);
  return words.flatMap((word, at) => {
    const number = plainNumber(word);
    const next = words[at + 1];
    return number !== null && (next === undefined || !measuresNumber(next)) ? [number] : [];
  });
}

/** Whether the word makes a number in front of it a quantity or a size. «48» isn't part of the size in «48 60x60». */
const measuresNumber = memoized(
  (word) =>
    UNIT_INDEX.has(normalizeArabic(word)) || (!/^[\d.]+x/.test(word) && extractSpecs(`1 ${word}`).size > 0),
);

function specsOfPrepared(
  prepared: string,
  text: string,
  canons: readonly string[],
  hints: readonly number[],
): SpecMap {
  const isPipe = canons.includes(PIPE);
  const specs = isPipe ? pipeSpecs(prepared) : extractSpecs(prepared);
  for (const [cls, values] of extractAttributes(text)) {
    if (cls !== "purpose") for (const value of values) addSpec(specs, cls, value);
  }
  addQuoteAttributes(specs, new Set(canons), hints);
  if (isPipe) {
    if (specs.get("pipe")?.has("pressure")) addSpec(specs, "pipe_service", "pressure");
    if (DRAINAGE.test(normalizeArabic(text))) addSpec(specs, "pipe_service", "drainage");
  }
  return specs;
}

const DRAINAGE = wholeWords("صرف|الصرف|تصريف|التصريف|drain|drainage|sewer", "u");

function addQuoteAttributes(
  specs: GrowingSpecMap,
  canons: ReadonlySet<string>,
  hints: readonly number[],
): void {
  for (const { cls, families, values } of QUOTE_ATTRIBUTES) {
    if (families && !families.some((family) => canons.has(family))) continue;
    for (const [value, words] of values) {
      const isNumbered = cls === "angle" && hints.includes(Number(value));
      if (isNumbered || words.some((word) => canons.has(word))) addSpec(specs, cls, value);
    }
  }
}
