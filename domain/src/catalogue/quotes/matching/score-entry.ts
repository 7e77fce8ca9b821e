import { rounded } from "../../../foundation/statistics.ts";
import { memoized } from "../../../memo.ts";
import { differentQuoteMeasure } from "../names/quote-units.ts";
import { addSpec, type GrowingSpecMap, type SpecMap } from "../names/specs.ts";
import { type RequestLine } from "../reading/line.ts";
import { compareRequestSpecs, type RequestSpecComparison } from "./compare-request-specs.ts";
import { nominalPipeSizes, plainInches, plainLengths } from "./compare-specs.ts";
import { type CatalogueItem, type PreparedEntry } from "./entries.ts";
import { leavesSizeOpen, ratingsIn, sizesIn, without } from "./joined-sizes.ts";
import { isArabicWord } from "./named-thing.ts";
import { sizePattern } from "./size-search.ts";
import { bestHit, coverage } from "./word-hits.ts";

export const MATCH_REASONS = [
  "name",
  "synonym",
  "spelling",
  "size",
  "size_missing",
  "size_unconfirmed",
  "unit",
  "unit_differs",
] as const;
export type MatchReason = (typeof MATCH_REASONS)[number];

/** The parts of a request line that are matched. */
export type MatchLine = Pick<RequestLine, "tokens" | "specs" | "hints"> &
  Partial<Pick<RequestLine, "unit" | "anyOf" | "phrase" | "qty" | "mayBeSize">>;

export interface EntryScore<Item extends CatalogueItem = CatalogueItem> {
  entry: Item;
  /** 0 to 1. */
  score: number;
  reasons: MatchReason[];
  /** Whether the line asks for a pipe or fitting of a size that this entry doesn't tell. */
  needsPipeSpecReview: boolean;
  /** Whether the entry's name has a word or a number that the line doesn't tell; undefined if that isn't known. */
  saysMore?: boolean;
  /**
   * Whether the entry's name has a word that the line lacks in front of one that it has. Such a word tells the kind, as
   * «معلق» does in «كرسي معلق ابيض», while the make stands at the end. Undefined if that isn't known.
   */
  tellsKind?: boolean;
  /** Whether the line has a word that the entry's name lacks; undefined if that isn't known. */
  lacksWord?: boolean;
}

/** A line with what each comparison needs to know of it, found once for all entries. */
export interface ComparedLine extends MatchLine {
  isArabic: boolean;
  isPipe: boolean;
  isBlock: boolean;
  hasBoardSize: boolean;
  /** All numbers that have a unit. */
  told: readonly number[];
}

export const comparedLine = (line: MatchLine): ComparedLine => ({
  ...line,
  isArabic: line.tokens.every(isArabicWord),
  isPipe: isPipeQuoteLine(line),
  isBlock: line.tokens.some(({ canon }) => canon === "بلوك"),
  hasBoardSize: boardSizeIn(line.specs) !== null,
  told: [...sizesIn(line.specs), ...ratingsIn(line.specs)],
});

/** How well a catalogue entry fits a line; null when it can't be what the line asks for. */
export function scoreEntry<Item extends CatalogueItem>(
  line: MatchLine,
  prepared: PreparedEntry<Item>,
): EntryScore<Item> | null {
  const fit = fitOf(comparedLine(line), prepared);
  return fit && describeFit(line, fit);
}

const PIPE_PARTS: ReadonlySet<string> = new Set(["ماسوره", "كوع", "تي", "واي", "نقاص", "نبل"]);
/** Parts of many things, which belong to a pipe only where the line names a kind of pipe. */
const PARTS_OF_MANY_THINGS: ReadonlySet<string> = new Set(["جلبه", "طبه", "محبس", "رداد", "لي"]);

export const isPipeQuoteLine = ({ tokens, specs }: Pick<MatchLine, "tokens" | "specs">): boolean =>
  tokens.some(({ canon }) => PIPE_PARTS.has(canon) || (specs.has("pipe") && PARTS_OF_MANY_THINGS.has(canon)));

/** What ranking needs to know of every entry; the reasons are found for those that it may keep. */
export interface Fit<Item extends CatalogueItem> extends Omit<EntryScore, "entry" | "reasons"> {
  prepared: PreparedEntry<Item>;
  specs: RequestSpecComparison;
  numbers: NumberComparison;
  unit: UnitComparison;
  /** How many words of the line the entry has. */
  words: number;
  /** How many of them it has only as synonyms. */
  synonyms: number;
}

/** How an entry fits a line. A line with English words may mean the English name, so the better fit counts. */
export function fitOf<Item extends CatalogueItem>(
  line: ComparedLine,
  prepared: PreparedEntry<Item>,
): Fit<Item> | null {
  const first = fitOfName(line, prepared);
  if (line.isArabic || !prepared.english) return first;
  const english = fitOfName(line, prepared.english);
  return english && english.score > (first?.score ?? 0) ? english : first;
}

function fitOfName<Item extends CatalogueItem>(
  compared: ComparedLine,
  prepared: PreparedEntry<Item>,
): Fit<Item> | null {
  const line = inUnitsOf(prepared, withBoardSizeOf(prepared, compared));
  const numbers = compareNumbers(line, prepared);
  if (!numbers) return null;
  const specs = compareRequestSpecs(line.specs, prepared.specs, line.anyOf);
  if (!specs.compatible) return null;
  const asked = coverage(line.tokens, prepared.tokens);
  if (asked.share === 0) return null;
  const { isPipe } = line;
  if (isPipe && nominalPipeSizes(line.specs, prepared.specs, line.anyOf?.has("inch")) === false) return null;
  if (isPipe && plainInches(line.specs, prepared.specs) === false) return null;

  const offered = coverage(prepared.tokens, line.tokens);
  const unit = compareUnits(line, prepared);
  const missing = specs.missing + Number(leavesSizeOpen(line, prepared));
  let score = 0.7 * asked.share + 0.3 * offered.share;
  if (!offered.firstIsFound) score *= 0.7;
  if (!asked.firstIsFound) score *= 0.7;
  score *= 0.85 ** Math.min(missing, 3);
  score *= 0.96 ** Math.min(specs.unconfirmed, 5);
  score *= 0.85 ** numbers.missing;
  if (unit !== null) score *= UNIT_FACTORS[unit];
  return {
    prepared,
    score: rounded(Math.min(score, 1), 3),
    specs: { ...specs, missing },
    numbers,
    unit,
    words: asked.words,
    synonyms: asked.synonyms,
    saysMore: offered.share < 1 || tellsOtherNumber(line, prepared),
    tellsKind: offered.hasGap,
    needsPipeSpecReview: isPipe && missing + numbers.missing > 0,
  };
}

/** The usual size of boards in feet, metres, centimetres and millimetres, without a unit and with one. */
const BOARD_SIZES: ReadonlyMap<string, readonly string[]> = new Map([
  ["dims", ["4x8", "1.2x2.4", "1.22x2.44", "120x240", "122x244", "1200x2400", "1220x2440"]],
  ["len", ["1219.2x2438.4", "1200x2400", "1220x2440"]],
]);

function boardSizeIn(specs: SpecMap): readonly [cls: string, size: string] | null {
  for (const [cls, sizes] of BOARD_SIZES) {
    const size = sizes.find((size) => specs.get(cls)?.has(size));
    // Wood of 4×8 may be a beam of so many inches.
    if (size && !(size === "4x8" && specs.get("material")?.has("wood"))) return [cls, size];
  }
  return null;
}

/** Writes the usual size of boards as the entry has it, where both tell it: a «4×8» is also a «122×244». */
function withBoardSizeOf({ specs: offered }: PreparedEntry, line: ComparedLine): ComparedLine {
  const there = line.hasBoardSize && boardSizeIn(offered);
  if (!there) return line;
  const specs: GrowingSpecMap = new Map();
  for (const [cls, values] of line.specs) {
    for (const value of values) {
      addSpec(specs, ...(BOARD_SIZES.get(cls)?.includes(value) ? there : ([cls, value] as const)));
    }
  }
  return comparedLine({ ...line, specs });
}

/**
 * Writes the numbers that may be centimetres in millimetres, where the entry has them so: «بلك 20» may be one of 20 cm,
 * and «60×60» tells the sides of a «60×60 سم».
 */
function inUnitsOf({ specs }: PreparedEntry, line: ComparedLine): ComparedLine {
  const asThere = (size: number) =>
    [10 * size, size / 10].find((other) => sizesIn(specs).includes(other)) ?? size;
  const inUnits = line.isBlock ? { ...line, hints: line.hints.map(asThere) } : line;
  if (!plainLengths(line.specs, specs)) return inUnits;
  return { ...inUnits, told: [...sizesIn(line.specs).map(asThere), ...ratingsIn(line.specs)] };
}

/**
 * Whether an entry has a number that the line doesn't tell. «60» tells both sides of a «60×60», but not its watts as
 * well. How much a bag holds doesn't count where bags are asked for.
 */
function tellsOtherNumber({ hints, told, unit }: ComparedLine, { numbers, specs }: PreparedEntry): boolean {
  const known = [...hints, ...told];
  if (numbers.some((number) => !known.includes(number))) return true;
  const held = unit === "bag" ? [...(specs.get("kg") ?? [])].map(Number) : [];
  return without(ratingsIn(specs), [...without(known, numbers), ...held]).length > 0;
}

export function describeFit<Item extends CatalogueItem>(line: MatchLine, fit: Fit<Item>): EntryScore<Item> {
  const { prepared, score, specs, numbers, unit, synonyms, saysMore, tellsKind, needsPipeSpecReview } = fit;
  const ways = new Set(line.tokens.map((token) => bestHit(token, prepared.tokens).way));
  const reasons: [MatchReason, boolean][] = [
    ["name", ways.has("name")],
    ["unit", unit === "unit"],
    ["unit_differs", unit === "unit_differs"],
    ["synonym", synonyms > 0],
    ["spelling", ways.has("spelling")],
    ["size", specs.shared + numbers.confirmed > 0],
    ["size_missing", specs.missing + numbers.missing > 0],
    ["size_unconfirmed", specs.unconfirmed > 0],
  ];
  const held = reasons.flatMap(([reason, holds]) => (holds ? [reason] : []));
  return {
    entry: prepared.entry,
    score,
    reasons: held,
    needsPipeSpecReview,
    saysMore,
    tellsKind,
    lacksWord: ways.has(null),
  };
}

interface NumberComparison {
  confirmed: number;
  missing: number;
}

const NO_NUMBERS: NumberComparison = { confirmed: 0, missing: 0 };

/**
 * Compares a line's bare numbers with those of an entry; null when the entry has others. A number may also be the
 * entry's angle, amperes or litres: «كوع 90», «قاطع 20». A number counts as missing where the entry has no sizes to
 * compare, or where its only equal there belongs to another size of the line: «كابل 4 مم 3 كور» has the 4 mm of a «كابل
 * 4 مم 4 كور», but not its 4 cores.
 */
function compareNumbers(
  { hints, specs, told }: ComparedLine,
  prepared: PreparedEntry,
): NumberComparison | null {
  if (hints.length === 0) return NO_NUMBERS;
  const offered = prepared.allNumbers;
  const unknown = hints.filter((hint) => !offered.includes(hint));
  if (unknown.length > 0 && prepared.numbers.length > 0) return null;
  // A line that names all numbers of the entry but the angle may repeat some: «كوع 110 - Elbow 110».
  const namesAll = without(offered, [...hints, ...told]).every((number) => isAngle(number, prepared.specs));
  const open = namesAll
    ? unknown
    : without(hints, without(offered, told)).filter((hint) => !isAngle(hint, specs));
  return { confirmed: hints.length - open.length, missing: open.length };
}

const isAngle = (number: number, specs: SpecMap): boolean => specs.get("angle")?.has(String(number)) ?? false;

const patternOf = memoized((size) => new RegExp(sizePattern(size)!));

/** Whether a line's quantity may be the size of an entry that fits it otherwise: a «بلك - 20» may be one of 20 cm. */
export const mayAskForSize = (
  { qty, mayBeSize }: MatchLine,
  { prepared, specs }: Fit<CatalogueItem>,
): boolean =>
  mayBeSize === true &&
  specs.missing === 0 &&
  patternOf(String(qty)).test([prepared.entry.nameAr, prepared.entry.nameEn].join(" "));

const UNIT_FACTORS = { unit: 1.1, unit_differs: 0.75 };
type UnitComparison = keyof typeof UNIT_FACTORS | null;

/** Finds packs whose name says how many pieces they hold: «علبة 100 حبة». */
const HOLDS_PIECES = /\p{Nd}\s?(?:حبات|حب[ةه]|قطع|pcs|pieces)/iu;

function compareUnits({ unit }: MatchLine, prepared: PreparedEntry): UnitComparison {
  const isOfPieces = unit === "pc" && (prepared.unit === "box" || prepared.unit === "pack");
  if (isOfPieces && HOLDS_PIECES.test(prepared.entry.nameAr)) return "unit_differs";
  if (unit && unit === prepared.unit) return "unit";
  return differentQuoteMeasure(unit, prepared.unit) ? "unit_differs" : null;
}
