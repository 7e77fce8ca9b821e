/** Three sides in cm. */
export type Sides = readonly [number, number, number];

export function descending(sides: Sides): Sides {
  const [a, b, c] = [...sides].sort((one, other) => other - one);
  return [a!, b!, c!];
}

export const volumeM3 = ([a, b, c]: Sides) => (a * b * c) / 1_000_000;

interface MaybeSides {
  lengthCm: number | null;
  widthCm: number | null;
  heightCm: number | null;
}

/** All three sides from the longest down, or none. */
export function fullSides(size: Partial<MaybeSides> | null): Sides | null {
  const length = positive(size?.lengthCm);
  const width = positive(size?.widthCm);
  const height = positive(size?.heightCm);
  return length && width && height ? descending([length, width, height]) : null;
}

/** A usable figure: finite and above 0. */
export function positive(value: number | null | undefined, most = Number.MAX_VALUE): number | null {
  return value && value > 0 && value <= most ? value : null;
}
