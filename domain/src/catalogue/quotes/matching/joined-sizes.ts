import { type ItemPhrase } from "../names/item-phrase.ts";
import { type QuoteToken } from "../names/quote-tokens.ts";
import { type SpecMap } from "../names/specs.ts";

export const SIZE_CLASSES: readonly string[] = ["len", "inch", "dims", "area"];

const numbersIn = (specs: SpecMap, holds: (cls: string) => boolean): number[] =>
  [...specs]
    .flatMap(([cls, values]) => (holds(cls) ? [...values] : []))
    .flatMap((value) => value.split("x").map(Number))
    .filter(Number.isFinite);

/** The sides of all sizes. */
export const sizesIn = (specs: SpecMap): number[] => numbersIn(specs, (cls) => SIZE_CLASSES.includes(cls));

/** Amperes, litres and other numbers with a unit, and counts such as that of a «فيش مزدوج». */
export const ratingsIn = (specs: SpecMap): number[] => numbersIn(specs, (cls) => !SIZE_CLASSES.includes(cls));

const HALF_A_METRE = 500;

/**
 * The sizes of an item that only together tell which it is: both of a «تي 32×25», and of a cable «4×4». A pipe has
 * none, since it is known by its diameter, and a single wire («1×6») only its section. Lengths from half a metre on
 * don't count, since they tell how much there is.
 */
export function joinedSizes(specs: SpecMap, things: readonly QuoteToken[]): number[] {
  const is = (family: string) => things.some(({ canon }) => canon === family);
  if (is("ماسوره")) return [];
  const sizes = sizesIn(specs).filter((size) => size < HALF_A_METRE);
  return is("سلك") ? sizes.filter((size) => size !== 1) : [...new Set(sizes)];
}

/** Two sides without a unit, as those of a sheet; «40×40» may be a steel tube, of which the thickness isn't enough. */
const SHEET = /^\d{3,}x\d{3,}$/;

/**
 * Whether a line names some of the sizes that an item joins, and leaves others out. Of a sheet the thickness is enough:
 * «لوح جبس 12 مم» leaves nothing out of a «لوح جبس 12 مم 120×240».
 */
export function leavesSizeOpen(
  { specs, hints }: Pick<ItemPhrase, "specs" | "hints">,
  { joined, specs: offered }: { joined: readonly number[]; specs: SpecMap },
): boolean {
  if (joined.length < 2) return false;
  const named = [...hints, ...sizesIn(specs)];
  if (!joined.some((size) => named.includes(size))) return false;
  const sheets = [...(offered.get("dims") ?? [])].filter((size) => SHEET.test(size));
  const sides = sheets.flatMap((size) => size.split("x").map(Number));
  const told = sides.some((side) => named.includes(side)) ? named : [...named, ...sides];
  return without(joined, told).length > 0;
}

/**
 * The values without the others. Each of the others takes away only one: of two sides of 60, one 60 leaves the other.
 */
export function without<Value>(values: readonly Value[], others: readonly Value[]): Value[] {
  const left = [...others];
  return values.filter((value) => {
    const at = left.indexOf(value);
    if (at >= 0) left.splice(at, 1);
    return at < 0;
  });
}
