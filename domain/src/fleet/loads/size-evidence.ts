import { median } from "../../foundation/statistics.ts";
import { type RecordedItemSize } from "./records.ts";
import { fullSides, positive } from "./sides.ts";

export type Figures = Pick<RecordedItemSize, "weightKg" | "lengthCm" | "widthCm" | "heightCm">;

/** The median sizes of similar items. `count` includes items without figures. */
export interface SimilarSize extends Figures {
  count: number;
}

export interface KeyedSize {
  key: string | null;
  size: Partial<Figures>;
}

/**
 * For each key the medians of the sizes recorded under it. Take the key from `itemSimilarityKey`, since an `ItemSize`'s
 * own `similarityKey` leaves out the unit: a ton of cement would weigh 50 kg.
 */
export function similarSizes(rows: readonly KeyedSize[]): Map<string, SimilarSize> {
  const groups = new Map<string, Partial<Figures>[]>();
  for (const { key, size } of rows) {
    if (!key) continue;
    const group = groups.get(key);
    if (group) group.push(size);
    else groups.set(key, [size]);
  }
  return new Map([...groups].map(([key, sizes]) => [key, medians(sizes)]));
}

function medians(sizes: readonly Partial<Figures>[]): SimilarSize {
  const full = sizes.map(fullSides).filter((sides) => sides !== null);
  const medianOf = (values: (number | null)[]) => {
    const known = values.filter((value) => value !== null);
    return known.length > 0 ? median(known) : null;
  };
  return {
    weightKg: medianOf(sizes.map(({ weightKg }) => positive(weightKg))),
    lengthCm: medianOf(full.map(([length]) => length)),
    widthCm: medianOf(full.map(([, width]) => width)),
    heightCm: medianOf(full.map(([, , height]) => height)),
    count: sizes.length,
  };
}

const DEFAULT_WEIGHT_MIN_COUNT = 5;
const DEFAULT_WEIGHT_MIN_SHARE = 0.25;

/** Weights that the online store gives so many items that nobody can have weighed them. */
export function sallaDefaultWeights(weights: readonly number[]): Set<number> {
  const counts = new Map<number, number>();
  const known = weights.filter((weight) => positive(weight) !== null);
  for (const weight of known) counts.set(weight, (counts.get(weight) ?? 0) + 1);
  const isDefault = (count: number) =>
    count >= DEFAULT_WEIGHT_MIN_COUNT && count / known.length >= DEFAULT_WEIGHT_MIN_SHARE;
  return new Set([...counts].filter(([, count]) => isDefault(count)).map(([weight]) => weight));
}
