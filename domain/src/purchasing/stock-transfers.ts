import * as z from "zod";
import { count, looseDate, looseMonth } from "../fields.ts";

const location = z.object({ code: z.string(), nameAr: z.string(), nameEn: z.string() }).nullable();

/** Codes of the ERP's warehouses, and the platform's locations behind them. */
const route = {
  fromWarehouse: z.string().nullable(),
  toWarehouse: z.string().nullable(),
  fromLocation: location,
  toLocation: location,
};

/** What moved between the firm's warehouses. */
export const StockTransfersSchema = z.object({
  available: z.boolean(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  dataAsOf: looseDate.nullable(),
  years: z.array(z.int()),
  /** Whether only the viewer's own locations are counted. */
  scoped: z.boolean(),
  totals: z.object({
    transfers: count,
    lines: count,
    items: count,
    /** Lines of warehouses that are no location of the platform. */
    unmappedLines: count,
  }),
  flows: z.array(z.object({ ...route, transfers: count, lines: count })),
  byMonth: z.array(z.object({ month: looseMonth, transfers: count, lines: count })),
  byWarehouse: z.array(
    z.object({
      warehouse: z.string(),
      location,
      outTransfers: count,
      outLines: count,
      inTransfers: count,
      inLines: count,
    }),
  ),
  topItems: z.array(
    z.object({
      itemCode: z.string(),
      nameAr: z.string().nullable(),
      nameEn: z.string().nullable(),
      inCatalog: z.boolean(),
      transfers: count,
      lines: count,
      /** The quantity in the item's base unit. */
      baseQty: z.number(),
      unit: z.string().nullable(),
    }),
  ),
  recent: z
    .array(
      z.object({
        transferNo: z.string(),
        printedNo: z.string().nullable(),
        date: looseDate,
        ...route,
        lines: count,
      }),
    )
    .max(25),
});
export type StockTransfers = z.infer<typeof StockTransfersSchema>;
