import * as z from "zod";
import { calendarDate } from "../fields.ts";

/** What the age of a stock was reckoned from; "onyx" is the ERP's own ageing. */
export const StockAgeBasisSchema = z.enum(["onyx", "purchase", "receipt", "movement"]);
export type StockAgeBasis = z.infer<typeof StockAgeBasisSchema>;

/** The stock of one age band, in months. */
export const StockAgeBreakdownRowSchema = z.object({
  agency: z.boolean(),
  basis: StockAgeBasisSchema,
  oldestBasisDate: calendarDate.optional(),
  newestBasisDate: calendarDate.optional(),
  band: z.enum(["3_6", "6_12", "over_12", "unspecified"]),
  qty: z.number(),
  value: z.number().nullable(),
});
export type StockAgeBreakdownRow = z.infer<typeof StockAgeBreakdownRowSchema>;
