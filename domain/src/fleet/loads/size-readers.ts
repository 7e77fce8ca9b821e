import { foldLetters } from "../../catalogue/quotes/names/prepare-text.ts";
import { type SpecMap, unitlessNumbers } from "../../catalogue/quotes/names/specs.ts";
import { SPOKEN_ABBREVIATIONS } from "../../catalogue/quotes/names/vocabulary.ts";
import { wholeWords } from "../../catalogue/quotes/names/whole-words.ts";
import { type SizeBasis } from "./records.ts";
import { type Sides } from "./sides.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { type SizeBasisCode } from "./vocabulary.ts";

export function because(code: SizeBasisCode, value?: string | number): SizeBasis {
  return value === undefined ? { code } : { code, value: String(value) };
}

/** Facts with defaults for what isn't given: one piece that is robust, stackable and of typical size. */
export function piece(facts: Pick<SizeFacts, "weightKg" | "dims" | "shape"> & Partial<SizeFacts>): SizeFacts {
  return {
    fragile: false,
    stackable: true,
    per: { kind: "piece" },
    assumed: false,
    basis: [because("typical")],
    ...facts,
  };
}

/** Both names as they are written, or in one form when the caller gives no others. */
export const writtenNames = ({ names, text }: TypeInput): string => names ?? text;

const OTHER_SPELLING: ReadonlyMap<string, string> = new Map(
  SPOKEN_ABBREVIATIONS.flatMap(([spoken, written]) => [
    [spoken, written],
    [written, spoken],
  ]),
);
const ABBREVIATION = new RegExp(`(?<!\\p{L})(?:${[...OTHER_SPELLING.keys()].join("|")})(?!\\p{L})`, "gu");

/**
 * Brings an alternation of words into the form of `TypeInput`, so that a rule may say «طاولة» or «أبواب», and adds the
 * other spelling of abbreviations: beside «بانل ليد» also «بانل led».
 */
export function ruleWords(words: string): string {
  const plain = foldLetters(words);
  const respelled = plain.replace(ABBREVIATION, (spelling) => OTHER_SPELLING.get(spelling)!);
  return respelled === plain ? plain : `${plain}|${respelled}`;
}

/** Tests names for any of the words of an alternation, also behind an article and in the plural or feminine form. */
export function says(words: string): (input: TypeInput) => boolean {
  const pattern = wholeWords(`(?:ال|لل)?(?:${ruleWords(words)})(?:ات|ه|s)?`, "u");
  return ({ text }) => pattern.test(text);
}

/** The sizes of a class that are one number, in the name's order. */
export function singles(specs: SpecMap, cls: string): number[] {
  return [...(specs.get(cls) ?? [])].filter((value) => !value.includes("x")).map(Number);
}

/** The sizes of a class that are several numbers: «3x2.5». */
export function multiples(specs: SpecMap, cls: string): number[][] {
  return [...(specs.get(cls) ?? [])]
    .filter((value) => value.includes("x"))
    .map((value) => value.split("x").map(Number));
}

/** The largest size of a class that is one number within the bounds. */
export function largest(specs: SpecMap, cls: string, low = 0, high = Infinity): number | null {
  const values = singles(specs, cls).filter((value) => value >= low && value <= high);
  return values.length > 0 ? Math.max(...values) : null;
}

/** In metres. What is shorter than half a metre is a width or a diameter. */
export function lengthInName(specs: SpecMap): number | null {
  const mm = largest(specs, "len", 500);
  return mm === null ? null : mm / 1000;
}

/**
 * The sides of the first size that has several, in cm and from the longest down. `bareCm` tells from the longest side how
 * many cm one unit is where the name gives none.
 */
export function sidesInName(specs: SpecMap, bareCm: (longest: number) => number): number[] | null {
  const bare = multiples(specs, "dims").map((sides) =>
    sides.map((side) => side * bareCm(Math.max(...sides))),
  );
  const inMm = multiples(specs, "len").map((sides) => sides.map((side) => side / 10));
  const inInches = multiples(specs, "inch").map((sides) => sides.map((side) => side * 2.54));
  const [first] = [...inMm, ...inInches, ...bare];
  return first?.every((side) => side > 0) ? first.sort((a, b) => b - a) : null;
}

/** Length and width in cm, the longer first: the two largest sides within the bounds, since a third is the height. */
export function cmPair(specs: SpecMap, low: number, high: number): [number, number] | null {
  const inMm = multiples(specs, "len").map((sides) => sides.map((side) => side / 10));
  for (const sides of [...multiples(specs, "dims"), ...inMm]) {
    const fitting = sides.filter((side) => side >= low && side <= high).sort((a, b) => b - a);
    const [length, width] = fitting;
    if (length && width) return [length, width];
  }
  return null;
}

/** Outside diameters in mm of pipes that are named by inches. */
const INCH_OD_MM = [
  [0.5, 20],
  [0.75, 25],
  [1, 32],
  [1.25, 40],
  [1.5, 50],
  [2, 63],
  [2.5, 75],
  [3, 90],
  [4, 110],
  [5, 140],
  [6, 160],
  [8, 200],
  [10, 250],
  [12, 315],
] as const;

function odFromInch(inches: number): number {
  const distance = (row: (typeof INCH_OD_MM)[number]) => Math.abs(row[0] - inches);
  return INCH_OD_MM.reduce((nearest, row) => (distance(row) < distance(nearest) ? row : nearest))[1];
}

/** A bare 2 or 4 is inches. Other small numbers count things, and a bare 90 is more often the angle of an elbow. */
function bareDiameterMm(size: number): number | null {
  if (size === 2 || size === 4) return odFromInch(size);
  return size >= 50 && size !== 90 && INCH_OD_MM.some(([, mm]) => mm === size) ? size : null;
}

/** "DN 100" is the same pipe as one of 4 inches. */
const NOMINAL_DIAMETER = /(?<=^| )dn ?(\d{2,3})(?= |$)/;

/** Beside a diameter may stand the wall or the length, with a unit of its own: «110×3.2», «110×6 متر», «4×6». */
function diameterWithoutUnit(input: TypeInput): number | null {
  const nominal = NOMINAL_DIAMETER.exec(input.text)?.[1];
  if (nominal) return odFromInch(Number(nominal) / 25);
  const sizes = ["len", "dims", "inch"].flatMap((cls) => multiples(input.specs, cls)).flat();
  const bare = sizes.map((size) => (size >= 1000 ? size / 1000 : size));
  const mm = Math.max(...bare.filter((size) => size >= 15 && size <= 400));
  if (mm > 0) return mm;
  return [...bare, ...unitlessNumbers(writtenNames(input))].map(bareDiameterMm).find(Boolean) ?? null;
}

interface Diameter {
  mm: number;
  basis: SizeBasis;
  /** The diameter has no unit, so it isn't among the item's specs: «ماسورة 110». */
  variant?: string;
}

export function diameterOf(input: TypeInput): Diameter | null {
  const mm = largest(input.specs, "len", 10, 400);
  if (mm !== null) return { mm, basis: because("diameter_mm", mm) };
  const inches = largest(input.specs, "inch", 0, 12);
  if (inches) return { mm: odFromInch(inches), basis: because("diameter_inch", inches) };
  const bare = diameterWithoutUnit(input);
  return bare ? { mm: bare, basis: because("diameter_mm", bare), variant: `${bare} mm` } : null;
}

/** The box around a cylinder that is `ratio` times as high as wide. */
export function cylinderBox(litres: number, ratio: number): Sides {
  const diameter = Math.cbrt((4 * litres * 1000) / (Math.PI * ratio));
  return [diameter, diameter, diameter * ratio];
}
