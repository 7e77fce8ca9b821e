import { memberOf } from "../../member-of.ts";
import { soldByOf } from "./sold-by.ts";
import { SELLING_UNITS, type SellingUnit } from "./vocabulary.ts";

const isSellingUnit = memberOf(SELLING_UNITS);

/** The unit in which an item is sold, from what its record says; a piece when that names no unit. */
export function sellingUnitOf(unit: string | null | undefined): SellingUnit {
  const soldBy = soldByOf(unit);
  return isSellingUnit(soldBy) ? soldBy : "piece";
}
