/*
 * Shapes the report that sorts items into classes by twelve months of sales, with totals for each
 * class and optionally the items themselves.
 */
import * as z from "zod";
import { count, itemNames } from "../../fields.ts";

/** The classes by sales value: A sells most, D nothing. */
export const AbcClassSchema = z.enum(["A", "B", "C", "D"]);

/**
 * The choice stays text after parsing, so compare it with "false"; as a condition, both strings
 * are truthy.
 */
export const AbcQuerySchema = z.object({
  items: z
    .enum(["true", "false"])
    .default("true")
    .describe("Set false to return class totals with an empty items array and skip the item query."),
});
export type AbcQuery = z.infer<typeof AbcQuerySchema>;

const values = { class: AbcClassSchema, salesValue12m: z.number(), stockValueAtCost: z.number() };

export const AbcSchema = z.object({
  classes: z.array(z.object({ ...values, itemCount: count, sharePct: z.number() })).length(4),
  items: z.array(z.object({ ...itemNames, ...values })).max(1000),
});
export type Abc = z.infer<typeof AbcSchema>;
