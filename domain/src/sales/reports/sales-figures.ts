import * as z from "zod";
import { calendarDate, count, looseDate } from "../../fields.ts";

export const SALES_PERIODS = [
  "this_month",
  "last_month",
  "last_3_months",
  "last_6_months",
  "last_12_months",
  "year_to_date",
] as const;
export type SalesPeriod = (typeof SALES_PERIODS)[number];

export const SALES_LOCATIONS_MAX = 50;

export const SalesSummaryQuerySchema = z.object({
  from: looseDate.optional(),
  to: looseDate.optional(),
});
export type SalesSummaryQuery = z.infer<typeof SalesSummaryQuerySchema>;

export const SalesSummaryFilterSchema = SalesSummaryQuerySchema.extend({
  day: calendarDate.optional(),
  period: z.enum(SALES_PERIODS).optional(),
  /** Location codes separated by commas, without blanks. */
  location: z
    .string()
    .trim()
    .regex(/^[^,\s]{1,32}(,[^,\s]{1,32})*$/, "Expected location codes with only commas between them")
    .refine(
      (text) => text.split(",").length <= SALES_LOCATIONS_MAX,
      `At most ${SALES_LOCATIONS_MAX} locations at a time`,
    )
    .optional(),
});
export type SalesSummaryFilter = z.infer<typeof SalesSummaryFilterSchema>;

/** The codes in a checked filter's `location`, each once. */
export const salesLocationCodes = (text?: string | null): string[] =>
  text ? [...new Set(text.split(","))] : [];

/** Amounts in riyals without VAT. */
export const SalesFiguresSchema = z.object({
  invoices: count,
  invoicedExcl: z.number(),
  returnsExcl: z.number(),
  netExcl: z.number(),
  returnRatePct: z.number().nullable(),
  costExcl: z.number().nullable(),
  grossProfit: z.number().nullable(),
  marginPct: z.number().nullable(),
  /** How much of the sales has a known cost. */
  costCoverage: z.number().nullable(),
});
export type SalesFigures = z.infer<typeof SalesFiguresSchema>;

/** Returns split into reversals of invoices and returns of goods. */
export const SalesReturnsSplitSchema = z.object({
  returnCount: count,
  reversalCount: count,
  reversalsExcl: z.number(),
  goodsReturnCount: count,
  goodsReturnsExcl: z.number(),
  goodsReturnRatePct: z.number().nullable(),
});
export type SalesReturnsSplit = z.infer<typeof SalesReturnsSplitSchema>;

/** How completely returns are tied to salesmen. */
export const SalesReturnAttributionSchema = z.object({
  complete: z.boolean().nullable(),
  totalDocuments: count.nullable(),
  unassignedDocuments: count.nullable(),
  totalExcl: z.number().nullable(),
  unassignedExcl: z.number().nullable(),
  scopeUncertain: z.boolean(),
});
export type SalesReturnAttribution = z.infer<typeof SalesReturnAttributionSchema>;
