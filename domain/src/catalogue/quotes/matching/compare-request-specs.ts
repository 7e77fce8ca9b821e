import { type SpecMap } from "../names/specs.ts";
import { eachSide, isLengthOf, plainLengths } from "./compare-specs.ts";
import { SIZE_CLASSES, without } from "./joined-sizes.ts";

export interface RequestSpecComparison {
  compatible: boolean;
  /** Classes of the line that the entry confirms, and those of which it says nothing. */
  shared: number;
  missing: number;
  /** Classes that only the entry has. */
  unconfirmed: number;
}

const NO_CLASSES: ReadonlySet<string> = new Set();

/** Doubtful sides count as this many missing things: with only one, the online store would ask nobody. */
const DOUBTFUL_SIDES = 2;

/**
 * Compares what a line asks for with what an entry has. All of a line's values must fit; of a class in `anyOf` one is
 * enough.
 */
export function compareRequestSpecs(
  asked: SpecMap,
  offered: SpecMap,
  anyOf: ReadonlySet<string> = NO_CLASSES,
): RequestSpecComparison {
  const result = { compatible: false, shared: 0, missing: 0, unconfirmed: 0 };
  let confirmed = 0;
  for (const [cls, values] of asked) {
    const others = offered.get(cls);
    const needed = anyOf.has(cls) ? 1 : values.size;
    const lacking = others ? needed - countFitting(values, others) : 0;
    if (lacking > 0) {
      if (cls !== "len" || countPlain(values, offered) < lacking) return result;
      confirmed += 1;
      result.missing += DOUBTFUL_SIDES;
      continue;
    }
    const isLength = !others && (cls === "dims" || cls === "len") && plainLengths(asked, offered);
    if (others || isLength) confirmed += 1;
    // A thing of more colours than were asked for may be another: the earth wire, green and yellow, is no yellow wire.
    const hasMore = cls === "colour" && others && others.size > needed;
    const isTold = others || isLength || [...values].every((value) => isPartOfAny(value, offered));
    if (isTold && !hasMore) result.shared += 1;
    else result.missing += SIZE_CLASSES.includes(cls) && haveOtherSides(asked, offered) ? DOUBTFUL_SIDES : 1;
  }
  result.unconfirmed = offered.size - confirmed;
  result.compatible = true;
  return result;
}

/** How many lengths an entry tells without a unit: «122×244» may be millimetres or centimetres. */
function countPlain(lengths: ReadonlySet<string>, offered: SpecMap): number {
  const plain = offered.get("dims");
  return plain && isLengthOf(plain, lengths) ? plain.size : 0;
}

/** Whether sides without a unit in one name can't be what the other tells: «60×120» is no «60×60 سم». */
const haveOtherSides = (asked: SpecMap, offered: SpecMap): boolean =>
  areOtherSides(asked, offered) || areOtherSides(offered, asked);

function areOtherSides(plain: SpecMap, told: SpecMap): boolean {
  const sides = plain.get("dims");
  if (!sides || told.has("dims")) return false;
  const sizes = without(sizesOf(told), sizesOf(plain));
  // «60×60×2 سم» and «600×600×20 مم» tell the sides of «60×60», too, and add a thickness.
  const isTold = (size: string) => isPartOfAny(size, told) || isPartOfAny(cmInMm(size), told);
  if (sizes.length === 0 || [...sides].every(isTold)) return false;
  // Each side for itself, since «60 سم × 120 سم» are two lengths.
  const [plainSides, toldSides] = [new Set(eachSide(sides)), new Set(eachSide(sizes))];
  return plainSides.size !== toldSides.size || !isLengthOf(plainSides, toldSides);
}

const cmInMm = (size: string) => size.replace(/[^x]+/g, (side) => String(10 * Number(side)));

const sizesOf = (specs: SpecMap) => SIZE_CLASSES.flatMap((cls) => [...(specs.get(cls) ?? [])]);

function countFitting(values: ReadonlySet<string>, others: ReadonlySet<string>): number {
  let count = 0;
  for (const value of values) if (others.has(value) || isPartOf(value, others)) count += 1;
  return count;
}

/**
 * Whether every side of a size is a side of one of the others: «6x4» and «6» fit «4x6x4», but «6x6» doesn't. The sides
 * that a line leaves out are judged by `leavesSizeOpen`.
 */
function isPartOf(value: string, others: ReadonlySet<string>): boolean {
  for (const other of others) {
    if (other.includes("x") && without(value.split("x"), other.split("x")).length === 0) return true;
  }
  return false;
}

/** Whether a size is part of a size of any class, since a «10x9» without a unit has a class of its own. */
function isPartOfAny(value: string, offered: SpecMap): boolean {
  for (const others of offered.values()) if (isPartOf(value, others)) return true;
  return false;
}
