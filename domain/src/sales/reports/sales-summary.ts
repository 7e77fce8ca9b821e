/*
 * Describes the sales summary: one set of totals, then the same sales by month, location, branch
 * and salesman, and the top customers. Most parts build on `splitFigures`, which joins the sales
 * figures with the split of returns; the top customers carry the sales figures alone. The coverage
 * of a month tells a reader whether its figures can be compared with those of other months.
 */
import * as z from "zod";
import { count, looseDate, looseMonth, offsetDateTime } from "../../fields.ts";
import {
  SalesFiguresSchema,
  SalesReturnAttributionSchema,
  SalesReturnsSplitSchema,
} from "./sales-figures.ts";

/** Whether the imported data covers a whole month, a part of it or none. */
export const SALES_MONTH_COVERAGE = ["full", "partial", "none"] as const;
export type SalesMonthCoverage = (typeof SALES_MONTH_COVERAGE)[number];

/**
 * Both sets of fields lie side by side in one object. `SalesMonthSchema` declares nine of them
 * again as nullable, and there the later declaration wins. A count or amount added to either set
 * must be repeated there as well, or a month without data fails to parse.
 */
const splitFigures = SalesFiguresSchema.extend(SalesReturnsSplitSchema.shape);

/** A month without data has no figures. */
export const SalesMonthSchema = splitFigures.extend({
  month: looseMonth,
  coverage: z.enum(SALES_MONTH_COVERAGE),
  coveredFrom: looseDate.nullable(),
  coveredTo: looseDate.nullable(),
  invoices: count.nullable(),
  invoicedExcl: z.number().nullable(),
  returnsExcl: z.number().nullable(),
  netExcl: z.number().nullable(),
  returnCount: count.nullable(),
  reversalCount: count.nullable(),
  reversalsExcl: z.number().nullable(),
  goodsReturnCount: count.nullable(),
  goodsReturnsExcl: z.number().nullable(),
});
export type SalesMonth = z.infer<typeof SalesMonthSchema>;

/**
 * Either end may be null without the other, and the two aren't compared here.
 */
export const SalesCoverageSchema = z.object({ from: looseDate.nullable(), to: looseDate.nullable() });
export type SalesCoverage = z.infer<typeof SalesCoverageSchema>;

/**
 * Even with `available` false, the totals and all lists must be present, though the lists may be
 * empty. `vatDerivedShare` is a fraction: 0.25 passes and 25 fails.
 */
export const SalesSummarySchema = z.object({
  available: z.boolean(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  dataAsOf: looseDate.nullable(),
  coverage: SalesCoverageSchema,
  lastImportedAt: offsetDateTime.nullable(),
  vatDerivedShare: z.number().min(0).max(1).nullable(),
  returnAttribution: SalesReturnAttributionSchema.nullish(),
  totals: splitFigures.extend({
    invoicedIncl: z.number(),
    customers: count,
    avgInvoiceExcl: z.number().nullable(),
  }),
  byMonth: z.array(SalesMonthSchema),
  byLocation: z.array(
    splitFigures.extend({
      warehouseCode: z.string().nullable(),
      warehouseName: z.string().nullable(),
      warehouseNameEn: z.string().nullish(),
      locationCode: z.string().nullable(),
    }),
  ),
  byBranch: z.array(
    splitFigures.extend({
      branchCode: z.string().nullable(),
      branchName: z.string().nullable(),
      branchNameEn: z.string().nullish(),
    }),
  ),
  bySalesman: z.array(
    splitFigures.extend({
      salesmanCode: z.string().nullable(),
      name: z.string().nullable(),
      nameEn: z.string().nullish(),
      /** Whether the code belongs to a known employee. */
      linked: z.boolean(),
      customers: count,
    }),
  ),
  topCustomers: z.array(
    SalesFiguresSchema.extend({
      customerNo: z.string().nullable(),
      name: z.string().nullable(),
      nameEn: z.string().nullish(),
      lastInvoiceDate: looseDate.nullable(),
    }),
  ),
});
export type SalesSummary = z.infer<typeof SalesSummarySchema>;
