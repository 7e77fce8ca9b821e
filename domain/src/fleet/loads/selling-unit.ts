import { soldByOf } from "./sold-by.ts";
import { type SellingUnit } from "./vocabulary.ts";

/** The unit in which an item is sold, from what its record says; a piece when that names no unit. */
export function sellingUnitOf(unit: string | null | undefined): SellingUnit {
  const soldBy = soldByOf(unit);
  return soldBy === "m3" ? "piece" : soldBy;
}
