/*
 * Checks the item search and the stock answers for salesmen. A search gives items with their
 * available quantity, the detail adds the stock at each location, and a stock query asks for
 * several items at once. One maximum bounds both the search and the answers.
 */
import * as z from "zod";
import { itemNames, queryNumber, trimmedText } from "../../fields.ts";
import { ITEM_STATUSES, LOCATION_KINDS } from "../../foundation/vocabularies.ts";

/**
 * Bounds the query's limit as well as the lists in the answers. Keep it shared: a query that
 * allowed more than the answer would ask for lists that then fail.
 */
export const SALES_ITEMS_MAX = 50;

export const SalesItemsQuerySchema = z.object({
  sort: z.enum(["code", "priority"]).optional(),
  q: trimmedText(0, 200).optional(),
  category: trimmedText(0, 100).optional(),
  limit: queryNumber(z.int().min(1).max(SALES_ITEMS_MAX)).default(20),
});
/**
 * Inferred after parsing, so `limit` is always a number here, 20 if the caller gave none.
 */
export type SalesItemsQuery = z.infer<typeof SalesItemsQuerySchema>;

export const SalesItemSchema = z.object({
  ...itemNames,
  unit: z.string().nullable(),
  category: z.string().nullable(),
  barcode: z.string().nullable(),
  price: z.number().nullable(),
  status: z.enum(ITEM_STATUSES),
  available: z.number(),
});
export type SalesItem = z.infer<typeof SalesItemSchema>;

export const SalesItemsSchema = z.object({ items: z.array(SalesItemSchema).max(SALES_ITEMS_MAX) });
export type SalesItems = z.infer<typeof SalesItemsSchema>;

/** An item's stock at one location. */
export const SalesStockRowSchema = z.object({
  locationCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  kind: z.enum(LOCATION_KINDS),
  qty: z.number(),
});
export type SalesStockRow = z.infer<typeof SalesStockRowSchema>;

/**
 * At most 100 locations for one item, in the detail and in the stock answer alike.
 */
const stock = z.array(SalesStockRowSchema).max(100);

export const SalesItemDetailSchema = SalesItemSchema.extend({ stock, soldQty3m: z.number() });
export type SalesItemDetail = z.infer<typeof SalesItemDetailSchema>;

/**
 * The items arrive as one text, which this schema doesn't split. The number of items is thus not
 * checked here, only the text's length.
 */
export const SalesStockQuerySchema = z.object({ items: trimmedText(1, 2000) });
export type SalesStockQuery = z.infer<typeof SalesStockQuerySchema>;

export const SalesStockSchema = z.object({
  items: z.array(z.object({ itemCode: z.string(), available: z.number(), stock })).max(SALES_ITEMS_MAX),
});
export type SalesStock = z.infer<typeof SalesStockSchema>;
