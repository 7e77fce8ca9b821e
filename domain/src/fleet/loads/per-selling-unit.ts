import { type SoldBy } from "./selling-unit.ts";
import { descending, type Sides, volumeM3 } from "./sides.ts";
import { type SizeFacts } from "./size-facts.ts";

/** Scales the facts, which are those of a whole pipe or a carton of tiles, to one selling unit, such as a metre. */
export function perSellingUnit(facts: SizeFacts, unit: SoldBy) {
  const { factor, resized } = scaling(facts, unit);
  return {
    weightKg: facts.weightKg * factor,
    volumeM3: volumeM3(descending(facts.dims)) * factor,
    sides: descending(resized(facts.dims, factor)),
  };
}

type Resize = (sides: Sides, factor: number) => Sides;

export const evenly: Resize = ([a, b, c], factor) => {
  const grown = Math.cbrt(factor);
  return [a * grown, b * grown, c * grown];
};
/** A metre of a pipe is as thick as the pipe. */
const inLength: Resize = (sides, factor) => {
  const [a, b, c] = descending(sides);
  return [Math.max(b, a * factor), b, c];
};
/** A ton of angles or a dozen of ladders is a bundle as long as one. */
const inThickness: Resize = (sides, factor) => {
  const [a, b, c] = descending(sides);
  const grown = Math.sqrt(factor);
  return [a, b * grown, c * grown];
};
/** A ton of sheets is a stack as long and wide as one. */
const inStack: Resize = (sides, factor) => {
  const [a, b, c] = descending(sides);
  return [a, b, c * factor];
};
/** Fewer tiles make a lower stack. */
const inHeight: Resize = ([a, b, height], factor) => [a, b, Math.max(0.5, height * factor)];

function scaling({ per, weightKg, shape }: SizeFacts, unit: SoldBy): { factor: number; resized: Resize } {
  if (per.kind === "length" && unit === "m") return { factor: 1 / per.metres, resized: inLength };
  if (per.kind === "roll" && unit === "m") return { factor: 1 / per.metres, resized: evenly };
  if (per.kind === "box") {
    // Nobody sells tiles by their length: a metre is a square one.
    const [m2, piece] = [1 / per.m2, 1 / per.pieces];
    const tiles = { m2, m: m2, piece, dozen: 12 * piece, thousand: 1000 * piece };
    if (unit in tiles) return { factor: tiles[unit as keyof typeof tiles], resized: inHeight };
  }
  if (per.kind === "piece" && per.m2 && (unit === "m2" || unit === "m")) {
    return { factor: 1 / per.m2, resized: evenly };
  }
  const amounts: Partial<Record<SoldBy, number>> = {
    kg: 1 / weightKg,
    ton: 1000 / weightKg,
    dozen: 12,
    thousand: 1000,
  };
  const factor = amounts[unit] ?? 1;
  if (shape === "flat" && factor > 1) return { factor, resized: inStack };
  return { factor, resized: shape === "long" || per.kind === "length" ? inThickness : evenly };
}
