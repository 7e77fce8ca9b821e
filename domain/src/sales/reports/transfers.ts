/*
 * Describes suggested moves of stock between two locations, with a reason for each and a summary
 * of their value.
 */
import * as z from "zod";
import { count, itemNames } from "../../fields.ts";

/**
 * Used for both ends of a move, so the giving and the receiving location show their stock alike.
 */
const locationStock = z.object({
  locationCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  qty: z.number(),
});

/** Stock to move to a branch that has none or too little. */
export const TransferRowSchema = z.object({
  ...itemNames,
  from: locationStock,
  to: locationStock,
  suggestedQty: z.number().positive(),
  reason: z.enum(["out_at_branch", "below_branch_min"]),
  valueAtCost: z.number().nullable(),
});
export type TransferRow = z.infer<typeof TransferRowSchema>;

/**
 * The summary may count more moves than the 300 rows that fit here.
 */
export const TransfersSchema = z.object({
  items: z.array(TransferRowSchema).max(300),
  truncated: z.boolean().optional().describe("Whether the scoped transfer totals exceed the returned rows."),
  summary: z.object({ count, totalValueAtCost: z.number().nullable() }),
});
export type Transfers = z.infer<typeof TransfersSchema>;
