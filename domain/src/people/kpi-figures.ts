import * as z from "zod";
import { looseDate, looseMonth } from "../fields.ts";
import { SALES_PERIODS } from "../sales/reports/sales-figures.ts";

export const KpiQuerySchema = z.object({ period: z.enum(SALES_PERIODS).default("last_3_months") });
export type KpiQuery = z.infer<typeof KpiQuerySchema>;

/** A window and the one it is compared with. */
export const KpiWindowSchema = z.object({
  from: looseDate,
  to: looseDate,
  previousFrom: looseDate,
  previousTo: looseDate,
});
export type KpiWindow = z.infer<typeof KpiWindowSchema>;

/** The windows of the figures. Sales and activity have one each, since they are known up to different days. */
export const KpiWindowsSchema = z.object({ sales: KpiWindowSchema.nullable(), activity: KpiWindowSchema });

/** Amounts are in riyals without VAT. */
export const KpiSalesFiguresSchema = z.object({
  invoices: z.int(),
  invoicedExcl: z.number(),
  returnsExcl: z.number(),
  netExcl: z.number(),
  returnRatePct: z.number().nullable(),
  discountExcl: z.number(),
  discountRatePct: z.number().nullable(),
  activeCustomers: z.int(),
  avgInvoiceExcl: z.number().nullable(),
  itemsSold: z.int(),
  marginPct: z.number().nullable(),
  costCoverage: z.number().nullable(),
  creditSharePct: z.number().nullable(),
});
export type KpiSalesFigures = z.infer<typeof KpiSalesFiguresSchema>;

export const KpiTrendPointSchema = z.object({ month: looseMonth, netExcl: z.number() });
export type KpiTrendPoint = z.infer<typeof KpiTrendPointSchema>;

export const KpiVisitsSchema = z.object({
  visits: z.int(),
  activeDays: z.int(),
  uniqueCustomers: z.int(),
  visitsPerActiveDay: z.number().nullable(),
  deals: z.int(),
  dealResponses: z.int(),
  quotations: z.int(),
});
export type KpiVisits = z.infer<typeof KpiVisitsSchema>;

export const KpiSalesSchema = z.object({
  current: KpiSalesFiguresSchema,
  previous: KpiSalesFiguresSchema.nullable(),
  growthPct: z.number().nullable(),
  monthlyNetExcl: z.number(),
  /** How much of the window the person has been here. */
  tenureShare: z.number(),
  customers: z.object({
    won: z.int(),
    lost: z.int(),
    retained: z.int(),
    retentionPct: z.number().nullable(),
    topCustomerSharePct: z.number().nullable(),
  }),
  collections: z
    .object({
      asOf: looseDate,
      customers: z.int(),
      balance: z.number(),
      over60: z.number(),
      over60SharePct: z.number().nullable(),
    })
    .nullable(),
  visits: KpiVisitsSchema.nullable(),
  lastInvoiceDate: looseDate.nullable(),
  trend: z.array(KpiTrendPointSchema),
});
export type KpiSales = z.infer<typeof KpiSalesSchema>;

/** What became of the quotations that somebody saved in the platform. */
export const SavedQuotationActivitySchema = z.object({
  created: z.int().min(0),
  linkedCustomers: z.int().min(0),
  linksPublished: z.int().min(0),
  accepted: z.int().min(0),
  converted: z.int().min(0),
});
