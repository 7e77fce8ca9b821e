/*
 * Checks a representative's own performance figures, cut down from the fuller schemas used for
 * staff figures. It picks the allowed fields first, then puts the reduced figures and collections
 * back in, and finally wraps them with the period and targets.
 */
import * as z from "zod";
import { looseDate } from "../../fields.ts";
import {
  KpiQuerySchema,
  KpiSalesFiguresSchema,
  KpiSalesSchema,
  KpiWindowsSchema,
  SavedQuotationActivitySchema,
} from "../../people/kpi-figures.ts";
import { SALES_PERIODS } from "../reports/sales-figures.ts";
import { SalesTargetSchema } from "./targets.ts";

export const MyKpisQuerySchema = KpiQuerySchema;

/**
 * A figure that is added to the source schema stays out until it is named here, since parsing
 * drops unlisted keys.
 */
const ownFigures = KpiSalesFiguresSchema.pick({
  invoices: true,
  invoicedExcl: true,
  returnsExcl: true,
  netExcl: true,
  returnRatePct: true,
  activeCustomers: true,
  avgInvoiceExcl: true,
  itemsSold: true,
  creditSharePct: true,
});

/**
 * `current` and `previous` are added back with the reduced figures. `collections` is wrapped in
 * the source, so `unwrap` first reaches the object that `pick` needs, and `nullable` then allows
 * null again.
 */
const ownSales = KpiSalesSchema.pick({
  growthPct: true,
  monthlyNetExcl: true,
  visits: true,
  lastInvoiceDate: true,
  trend: true,
}).extend({
  current: ownFigures,
  previous: ownFigures.nullable(),
  collections: KpiSalesSchema.shape.collections
    .unwrap()
    .pick({ asOf: true, over60SharePct: true })
    .nullable(),
});

/** A representative's own figures. Each is named here, so that no margin, cost or ranking slips in. */
export const MyKpisSchema = z.object({
  generatedAt: z.string(),
  period: z.enum(SALES_PERIODS),
  windows: KpiWindowsSchema.optional(),
  salesDataAsOf: looseDate.nullish(),
  savedQuotationActivity: SavedQuotationActivitySchema.nullish(),
  targets: SalesTargetSchema,
  person: z.object({ sales: ownSales.nullable() }),
});
export type MyKpis = z.infer<typeof MyKpisSchema>;
