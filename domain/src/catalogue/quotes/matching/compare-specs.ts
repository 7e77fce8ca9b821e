import { memoized } from "../../../memo.ts";
import { type SpecMap } from "../names/specs.ts";
import { without } from "./joined-sizes.ts";

type Values = ReadonlySet<string>;

/**
 * Whether inch sizes on one side are the pipes that the other gives in millimetres; null unless one side has only
 * inches and the other only millimetres.
 */
export function nominalPipeSizes(first: SpecMap, second: SpecMap, anyInch = false): boolean | null {
  const wanted = loneValues(first, second, "inch", "len");
  if (wanted && anyInch) return [...wanted.from].some((inch) => isPipeOf(new Set([inch]), wanted.to));
  const found = wanted ?? loneValues(second, first, "inch", "len");
  return found && isPipeOf(found.from, found.to);
}

/** As `nominalPipeSizes`, and also whether plain dimensions are the lengths or inches that the other side gives. */
export function crossSizes(first: SpecMap, second: SpecMap): boolean | null {
  const pipes = nominalPipeSizes(first, second);
  if (pipes === false) return false;
  return plainInches(first, second) ?? plainLengths(first, second) ?? pipes;
}

/**
 * Whether a «2x1» on one side may be the size that the other gives in inches, as all sizes with a half are: «2x1 1/2».
 * Sides that differ may be in millimetres or centimetres. Null unless one side has only such dimensions and the other
 * only inches.
 */
export function plainInches(first: SpecMap, second: SpecMap): boolean | null {
  const found = loneValues(first, second, "inch", "dims") ?? loneValues(second, first, "inch", "dims");
  if (!found) return null;
  const [inches, plain] = [eachSide(found.from), eachSide(found.to)];
  if (inches.length < 2) return null;
  const [left, others] = [without(inches, plain), without(plain, inches)];
  if (left.length === 0 || others.length === 0) return true;
  const [from, to] = [new Set([left.join("x")]), new Set([others.join("x")])];
  return isPipeOf(from, to) || nearEvery(from, to, CM_PER_INCH, 0.98, () => 1.02);
}
export const eachSide = (sizes: Iterable<string>) => [...sizes].flatMap((size) => size.split("x"));

/**
 * Whether «60x60» on one side are the centimetres or millimetres of the other; null unless one side has only sizes
 * without a unit and the other only lengths.
 */
export function plainLengths(first: SpecMap, second: SpecMap): boolean | null {
  const found = loneValues(first, second, "dims", "len") ?? loneValues(second, first, "dims", "len");
  return found && isLengthOf(found.from, found.to);
}

/** The values to compare when one side has only the class `of` and the other only the class `against`; else null. */
function loneValues(
  a: SpecMap,
  b: SpecMap,
  of: string,
  against: string,
): { from: Values; to: Values } | null {
  const from = a.get(of);
  const to = b.get(against);
  return from && to && !a.has(against) && !b.has(of) ? { from, to } : null;
}

const MM_PER_INCH = 25.4;
const CM_PER_INCH = 2.54;
const isPipeOf = (inches: Values, lengths: Values) =>
  nearEvery(inches, lengths, MM_PER_INCH, 0.95, outerToNominal);

/**
 * How many times its nominal size a pipe may measure outside. A pipe is named after its bore, and on thin pipes the
 * wall adds most.
 */
function outerToNominal(inches: number): number {
  if (inches <= 0.5) return 1.6;
  return inches <= 1.25 ? 1.32 : 1.3;
}

/** Whether dimensions without a unit are the given lengths, either in centimetres or in millimetres. */
export const isLengthOf = (dims: Values, lengths: Values) =>
  [10, 1].some((scale) => nearEvery(dims, lengths, scale, 0.98, () => 1.02));

function nearEvery(
  sizes: Values,
  others: Values,
  scale: number,
  low: number,
  high: (size: number) => number,
): boolean {
  const candidates = [...others].map(sides);
  return [...sizes].map(sides).every((size) =>
    candidates.some(
      (other) =>
        other.length === size.length &&
        size.every((side, i) => {
          const ratio = other[i]! / (side * scale);
          return side > 0 && ratio >= low && ratio <= high(side);
        }),
    ),
  );
}

const sides = memoized((value): readonly number[] =>
  value
    .split("x")
    .map(Number)
    .sort((a, b) => a - b),
);

const PLASTIC_PIPES = ["pressure", "rubber", "thermal"];
const METALS = ["iron", "stainless", "brass"];

const metalAgainstPlastic = (plastic: SpecMap, metal: SpecMap): boolean =>
  !plastic.has("material") &&
  !metal.has("pipe") &&
  PLASTIC_PIPES.some((kind) => plastic.get("pipe")?.has(kind)) &&
  METALS.some((material) => metal.get("material")?.has(material));

/** What a substitute must not lack when the wanted item has it. */
const NEEDED = new Set(["purpose", "switch"]);

export interface SpecComparison {
  compatible: boolean;
  /** Classes that agree, up to the first that doesn't. */
  shared: number;
  /** Classes that only one side tells of. */
  unconfirmed: number;
}

/** Whether the second thing can stand in for the first. */
export function compareSpecs(wanted: SpecMap, offered: SpecMap): SpecComparison {
  const result = { compatible: false, shared: 0, unconfirmed: 0 };
  if (crossSizes(wanted, offered) === false) return result;
  if (metalAgainstPlastic(wanted, offered) || metalAgainstPlastic(offered, wanted)) return result;
  for (const [cls, values] of wanted) {
    const others = offered.get(cls);
    if (others ? !sameValues(values, others) : NEEDED.has(cls)) return result;
    if (others) result.shared += 1;
    else result.unconfirmed += 1;
  }
  for (const cls of offered.keys()) if (!wanted.has(cls)) result.unconfirmed += 1;
  return { ...result, compatible: true };
}

const sameValues = (a: Values, b: Values) => a.size === b.size && [...a].every((value) => b.has(value));
