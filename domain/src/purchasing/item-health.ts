import * as z from "zod";
import { queryNumber, yearMonth } from "../fields.ts";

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

/** How much stock has not sold for how long. */
export const UnsoldSummarySchema = z.object({
  /** The last month counted. */
  throughMonth: yearMonth,
  buckets: z.array(
    z.object({
      months: z.number(),
      items: z.number(),
      value: z.number(),
      costValue: z.number().nullable(),
    }),
  ),
});
export type UnsoldSummary = z.infer<typeof UnsoldSummarySchema>;
