/*
 * Describes how much of a supplier's goods was sold in a year, in total and by item. Totals and
 * items share the same quantities, from opening to closing stock. The year may be left out of the
 * query, and the answer gives the year it is for, or null.
 */
import * as z from "zod";
import { count, looseDate, queryNumber } from "../../fields.ts";

/**
 * A list of 501 items is refused, not cut.
 */
export const SELL_THROUGH_ITEMS_MAX = 500;

/** Quantities of one year, from the opening to the closing stock. */
const figures = z.object({
  opening: z.number(),
  purchased: z.number(),
  purchaseReturned: z.number(),
  otherIn: z.number(),
  otherOut: z.number(),
  sold: z.number(),
  salesReturned: z.number(),
  closing: z.number(),
  sellThroughPct: z.number().nullable(),
});
export type SellThroughFigures = z.infer<typeof figures>;

export const SupplierSellThroughQuerySchema = z.object({
  year: queryNumber(z.int().min(2000).max(2100)).optional(),
});
export type SupplierSellThroughQuery = z.infer<typeof SupplierSellThroughQuerySchema>;

/**
 * `totals` may be null as a whole, but `items` must be present, if only as an empty list.
 */
export const SupplierSellThroughSchema = z.object({
  supplierCode: z.string(),
  available: z.boolean(),
  /** The years with data. */
  years: z.array(z.int()),
  year: z.int().nullable(),
  asOf: looseDate.nullable(),
  totals: figures.extend({ items: count, unsoldItems: count }).nullable(),
  items: z
    .array(
      figures.extend({
        itemCode: z.string(),
        name: z.string().nullable(),
        nameEn: z.string().nullish(),
        unit: z.string(),
        inCatalog: z.boolean(),
      }),
    )
    .max(SELL_THROUGH_ITEMS_MAX),
});
export type SupplierSellThrough = z.infer<typeof SupplierSellThroughSchema>;
