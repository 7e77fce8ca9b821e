/*
 * Describes stock by the supplier it came from: a paged ranking, the stock left without a
 * supplier, and the detail of one supplier. The detail extends a ranking row, so a field added to
 * the row also appears there. Both paged lists share `nextOffset`, which a caller hands back as
 * `offset` until it is null.
 */
import * as z from "zod";
import { StockAgeBasisSchema, StockAgeBreakdownRowSchema } from "../catalogue/stock-age.ts";
import { calendarDate, count, itemNames, queryNumber } from "../fields.ts";

/** The stock that came from one supplier. */
export const SupplierStockRankSchema = z.object({
  supplierCode: z.string().nullable(),
  name: z.string().nullable(),
  nameEn: z.string().nullable(),
  qty: z.number(),
  stockValue: z.number(),
  bought12m: z.number().nullable(),
  /** What the firm owes the supplier. */
  owed: z.number().nullish(),
  ledgerAsOf: calendarDate.nullish(),
});
export type SupplierStockRank = z.infer<typeof SupplierStockRankSchema>;

/**
 * Without parameters this asks for the first 50 rows. A limit of 0 or 101 is refused, not cut to
 * the nearest allowed value.
 */
export const SupplierStockRankingQuerySchema = z.object({
  limit: queryNumber(z.int().min(1).max(100)).default(50),
  offset: queryNumber(count).default(0),
});
export type SupplierStockRankingQuery = z.infer<typeof SupplierStockRankingQuerySchema>;

/** Where the next page begins; null on the last page. */
const nextOffset = z.number().nullable();

export const SupplierStockRankingSchema = z.object({ rows: z.array(SupplierStockRankSchema), nextOffset });
export type SupplierStockRanking = z.infer<typeof SupplierStockRankingSchema>;

/** Stock that can't be traced to a supplier. */
export const UnattributedStockSchema = z.object({
  rows: z.array(
    z.object({
      ...itemNames,
      qty: z.number(),
      stockValue: z.number(),
    }),
  ),
  nextOffset,
});
export type UnattributedStock = z.infer<typeof UnattributedStockSchema>;

/**
 * Adds three breakdowns to the supplier's totals: by location, by age band and by the basis of the
 * age. Bands and bases come from the stock age schemas, so they follow changes there; "unknown" is
 * added here for stock whose age has no basis, and the basis dates may be left out.
 */
export const SupplierStockSchema = SupplierStockRankSchema.extend({
  locations: z.array(
    z.object({
      locationCode: z.string().nullable(),
      nameAr: z.string().nullable(),
      nameEn: z.string().nullable(),
      qty: z.number(),
      stockValue: z.number(),
    }),
  ),
  aged: z.array(
    z.object({
      agency: z.boolean(),
      band: StockAgeBreakdownRowSchema.shape.band,
      qty: z.number(),
      value: z.number(),
    }),
  ),
  ageBases: z.array(
    z.object({
      basis: z.enum([...StockAgeBasisSchema.options, "unknown"]),
      oldestBasisDate: calendarDate.optional(),
      newestBasisDate: calendarDate.optional(),
      qty: z.number(),
      value: z.number(),
    }),
  ),
});
export type SupplierStock = z.infer<typeof SupplierStockSchema>;
