import * as z from "zod";
import { queryNumber } from "../forms.ts";

export const ItemHealthSchema = z.enum([
  "out_of_stock",
  "low_stock",
  "overstock",
  "stagnant",
  "new_item",
  "fast_mover",
]);
export type ItemHealth = z.infer<typeof ItemHealthSchema>;

/** The spans by which a list can be narrowed to items that did not sell. */
export const UNSOLD_MONTHS: readonly number[] = [3, 6, 12];

export const UnsoldMonthsSchema = queryNumber(
  z.number().refine((months) => UNSOLD_MONTHS.includes(months), "unsold must be 3, 6 or 12"),
);
