import { mean, round4, sum } from "../../foundation/statistics.ts";

/** The published Mulberry32: numbers from 0 up to 1, the same ones for the same seed. */
export function mulberry32(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A copy in random order; draws one number for each element but the first. */
export function shuffled<Item>(list: readonly Item[], random: () => number): Item[] {
  const copy = [...list];
  for (let last = copy.length - 1; last > 0; last -= 1) {
    const other = Math.floor(random() * (last + 1));
    [copy[last], copy[other]] = [copy[other]!, copy[last]!];
  }
  return copy;
}

/** Correlation of two series over their common length; 0 where one of them doesn't vary. */
export function pearson(xs: readonly number[], ys: readonly number[]): number {
  const length = Math.min(xs.length, ys.length);
  if (length < 2) return 0;
  let totalX = 0;
  let totalY = 0;
  for (let i = 0; i < length; i += 1) {
    totalX += xs[i]!;
    totalY += ys[i]!;
  }
  let together = 0;
  let spreadX = 0;
  let spreadY = 0;
  for (let i = 0; i < length; i += 1) {
    const x = xs[i]! - totalX / length;
    const y = ys[i]! - totalY / length;
    together += x * y;
    spreadX += x * x;
    spreadY += y * y;
  }
  return spreadX > 0 && spreadY > 0 ? together / Math.sqrt(spreadX * spreadY) : 0;
}

/** How often a shuffled sample is at least as extreme as the observed one, on either side. */
export function permutationPValue(observed: number, draw: () => number, permutations: number): number {
  const threshold = Math.abs(observed) - 1e-12;
  let reached = 0;
  for (let i = 0; i < permutations; i += 1) if (Math.abs(draw()) >= threshold) reached += 1;
  return (1 + reached) / (1 + permutations);
}

/** The q-value of each p-value, by the Benjamini-Hochberg step-up adjustment. */
export function benjaminiHochberg(pValues: readonly number[]): number[] {
  const ranked = [...pValues.keys()].sort((a, b) => pValues[a]! - pValues[b]!);
  const qValues = new Array<number>(pValues.length);
  let lowest = 1;
  for (let rank = ranked.length; rank > 0; rank -= 1) {
    const position = ranked[rank - 1]!;
    lowest = Math.min(lowest, (pValues[position]! * ranked.length) / rank);
    qValues[position] = round4(lowest);
  }
  return qValues;
}

/** Solves `matrix · x = right` by Gauss-Jordan elimination; null for a singular matrix. */
export function solveLinear(
  matrix: readonly (readonly number[])[],
  right: readonly number[],
): number[] | null {
  const size = right.length;
  const rows = right.map((value, row) => [...matrix[row]!.slice(0, size), value]);
  for (let column = 0; column < size; column += 1) {
    let pivot = column;
    for (let row = column + 1; row < size; row += 1) {
      if (Math.abs(rows[row]![column]!) > Math.abs(rows[pivot]![column]!)) pivot = row;
    }
    if (Math.abs(rows[pivot]![column]!) < 1e-10) return null;
    [rows[column], rows[pivot]] = [rows[pivot]!, rows[column]!];
    const from = rows[column]!;
    for (const row of rows) {
      if (row === from) continue;
      const factor = row[column]! / from[column]!;
      for (let i = column; i <= size; i += 1) row[i]! -= factor * from[i]!;
    }
  }
  return rows.map((row, i) => row[size]! / row[i]!);
}

/** The coefficients of the polynomial in t that fits the complementary error function, the highest power first. */
const ERFC_COEFFICIENTS = [
  0.17087277, -0.82215223, 1.48851587, -1.13520398, 0.27886807, -0.18628806, 0.09678418, 0.37409196,
  1.00002368, -1.26551223,
];

/** How likely a standard normal value is at least `z`; correct to about seven digits. */
export function normalUpperTail(z: number): number {
  const u = Math.abs(z) / Math.SQRT2;
  const t = 1 / (1 + 0.5 * u);
  const exponent = ERFC_COEFFICIENTS.reduce((value, coefficient) => value * t + coefficient, 0);
  const tail = (t * Math.exp(exponent - u * u)) / 2;
  return z >= 0 ? tail : 1 - tail;
}

/** One-sided t test, by a normal approximation: how likely such values are when their true mean is 0 or less. */
export function meanAboveZeroPValue(values: readonly number[]): number {
  const size = values.length;
  if (size < 2) return 1;
  const centre = mean(values);
  const deviation = Math.sqrt(sum(values.map((value) => (value - centre) ** 2)) / (size - 1));
  if (!(deviation > 0)) return centre > 0 ? 0 : 1;
  const t = centre / (deviation / Math.sqrt(size));
  const freedom = size - 1;
  return normalUpperTail((t * (1 - 1 / (4 * freedom))) / Math.sqrt(1 + t ** 2 / (2 * freedom)));
}
