import { plainNumber, prepareRequest } from "../names/prepare-text.ts";
import { unitWord } from "../names/quote-units.ts";
import { classOf, classOfWord } from "../names/variant-classes.ts";
import { parseLine, type RequestLine } from "./line.ts";

/** «5 احمر» names no item of its own. */
export const isVariantLine = ({ tokens, phrase }: RequestLine): boolean =>
  tokens.length > 0 && !/\d/.test(phrase) && tokens.every((token) => classOf(token) !== undefined);

/** «5 احمر، 3 اسود» in one cell as texts of their own; empty when it says anything else. */
export function variantParts(cell: string): string[] {
  if (!/\p{N}/u.test(cell)) return [];
  const words = prepareRequest(cell).split(/[ ،؛,;+/]/);
  const parts: string[][] = [];
  for (const word of words) {
    if (word === "" || word === "و" || word === "-") continue;
    if (plainNumber(word) !== null) parts.push([word]);
    else if (parts.length === 0) return [];
    else parts.at(-1)!.push(word);
  }
  return parts.every(asksForVariant) ? parts.map((part) => part.join(" ")) : [];
}

function asksForVariant([, ...words]: readonly string[]): boolean {
  // The 1 takes the place of the number, since a line that asks for 0 would be read as none.
  const line = parseLine(["1", ...words].join(" "), 1, null);
  return line !== null && line.qty !== null && isVariantLine(line);
}

/** Gives lines that name only a colour or temperature the item above them, and drops an item that they add up to. */
export function resolveVariants(lines: readonly RequestLine[]): RequestLine[] {
  const families: { base: RequestLine | null; variants: RequestLine[] }[] = [];
  for (const line of lines) {
    const family = families.at(-1);
    if (!isVariantLine(line)) families.push({ base: line, variants: [] });
    else if (family?.base?.group !== line.group) families.push({ base: null, variants: [line] });
    else if (mayTellSize(family.base, line)) families.push({ base: withNumber(line), variants: [] });
    else family.variants.push(inheritItem(family.base, line));
  }
  return families.flatMap(({ base, variants }) =>
    base && !isSpelledOut(base, variants) ? [base, ...variants] : variants,
  );
}

/**
 * Whether the number in front of a colour may be the size of another item: «4 احمر» below «سلك 2.5 احمر», and «4 اخضر
 * لفه», since several would be «لفات». Below an item with a number but no colour, such as «كوع 4 بوصه», it counts, and
 * so does one in front of another unit, unless the item has both.
 */
function mayTellSize(base: RequestLine, variant: RequestLine): boolean {
  const { tokens, phrase, qty, unit, notes } = variant;
  if (unit !== null || notes.length > 0) return false;
  if (tokens.every(({ canon }) => base.tokens.some((token) => token.canon === canon))) return true;
  // «1 ازرق لفه» is one roll: few things have a size of 1.
  if (qty === 1) return false;
  const singular = /(?:ات|s)$/i.test(phrase) ? null : unitWord(phrase.split(" ").at(-1));
  const hasColour = tellsClass(base, variant);
  const hasNumber = /\p{N}/u.test(base.raw);
  return singular === "roll" ? hasColour || !hasNumber : singular !== null && hasColour && hasNumber;
}

/** Leaves a line's quantity to a person. */
export const withoutQuantity = (line: RequestLine): RequestLine => ({
  ...line,
  qty: null,
  notes: ["no_qty"],
});

/** The line by itself, its number left to a person. */
const withNumber = (line: RequestLine): RequestLine => ({
  ...withoutQuantity(line),
  phrase: `${line.qty} ${line.phrase}`,
  hints: [line.qty!],
});

/** Whether an item has a colour where the variant has one. */
const tellsClass = (base: RequestLine, { tokens }: RequestLine): boolean =>
  tokens.some((token) => base.specs.has(classOf(token) ?? ""));

function inheritItem(base: RequestLine, variant: RequestLine): RequestLine {
  const replaced = new Set(variant.tokens.map(classOf));
  const stays = (cls: string | undefined) => cls === undefined || !replaced.has(cls);
  const words = base.phrase.split(" ").filter((word) => stays(classOfWord(word)));
  return {
    ...variant,
    unit: variant.unit ?? base.unit,
    phrase: [...words, variant.phrase].join(" "),
    tokens: [...base.tokens.filter((token) => stays(classOf(token))), ...variant.tokens],
    specs: new Map([...base.specs, ...variant.specs]),
    hints: base.hints,
    anyOf: new Set([...base.anyOf].filter(stays)),
    notes: [...variant.notes, "variant"],
  };
}

/** Whether the variants are all of what the line asks, so that it would count twice. */
function isSpelledOut(base: RequestLine, variants: readonly RequestLine[]): boolean {
  if (variants.length === 0) return false;
  const hasOwn = variants.some((variant) => tellsClass(base, variant));
  const total = variants.reduce((sum, { qty }) => sum + (qty ?? 1), 0);
  return !hasOwn && (base.qty === null || Math.abs(base.qty - total) < 1e-6);
}
