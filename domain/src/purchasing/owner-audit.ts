import * as z from "zod";
import { calendarDate } from "../fields.ts";

/** The most rows that each list of the audit carries. */
export const OWNER_AUDIT_ROWS = 10;
/** Prices that differ by less than this many riyals count as equal. */
export const OWNER_AUDIT_TOLERANCE = 0.01;
/** How many days of quotations the audit looks back on. */
export const OWNER_AUDIT_QUOTE_DAYS = 14;

export const OwnerAuditQuerySchema = z.object({ day: calendarDate.optional() });
export type OwnerAuditQuery = z.infer<typeof OwnerAuditQuerySchema>;

const lines = z.int();

const repFields = {
  rep: z.string().nullable(),
  repName: z.string().nullable(),
  repNameEn: z.string().nullish(),
};

const soldItemFields = {
  item: z.string().nullable(),
  description: z.string().nullable(),
  itemNameEn: z.string().nullish(),
};

const soldLine = z.object({
  invoice: z.string(),
  line: z.int(),
  ...soldItemFields,
  ...repFields,
  quantity: z.number(),
  unit: z.string().nullable(),
  unitPrice: z.number(),
  /** The cost or the set price. */
  against: z.number(),
  /** The difference over the whole line. */
  gapExcl: z.number(),
});

const coverage = z.object({
  latestInvoice: calendarDate.nullable(),
  latestInvoiceLines: calendarDate.nullable(),
  latestPurchaseBill: calendarDate.nullable(),
  latestQuotation: calendarDate.nullable(),
});

const sales = z.object({
  invoices: z.int(),
  netExcl: z.number(),
  invoicesWithoutLines: z.int(),
  costedLines: lines,
  uncostedLines: lines,
  belowCost: z.object({ lines, lossExcl: z.number(), rows: z.array(soldLine) }),
  atCost: lines,
  pricedLines: lines,
  belowSetPrice: z.object({ lines, discountExcl: z.number(), rows: z.array(soldLine) }),
  aboveSetPrice: lines,
});

const reps = z.object({
  /** The percentage of the sales that belongs to no representative. */
  unassignedPct: z.number().nullable(),
  rows: z.array(
    z.object({
      ...repFields,
      invoices: z.int(),
      netExcl: z.number(),
      marginPct: z.number().nullable(),
      belowCostLines: lines,
      belowSetPriceLines: lines,
    }),
  ),
});

const costRise = z.object({
  bill: z.string(),
  ...soldItemFields,
  supplierCode: z.string().nullable(),
  supplierName: z.string().nullable(),
  supplierNameEn: z.string().nullish(),
  quantity: z.number(),
  unit: z.string().nullable(),
  unitCost: z.number(),
  previousCost: z.number(),
  previousDate: calendarDate,
  previousSupplierName: z.string().nullable(),
  previousSupplierNameEn: z.string().nullish(),
  changePct: z.number(),
  extraExcl: z.number(),
});

const purchases = z.object({
  day: calendarDate.nullable(),
  bills: z.int(),
  comparedLines: lines,
  costRises: z.object({ lines, extraExcl: z.number(), rows: z.array(costRise) }),
});

const quotes = z.object({
  from: calendarDate.nullable(),
  to: calendarDate.nullable(),
  quotations: z.int(),
  notInvoiced: z.int(),
  notInvoicedAmount: z.number(),
  rows: z.array(
    z.object({
      quotation: z.string(),
      date: calendarDate,
      customerNo: z.string().nullable(),
      customerName: z.string().nullable(),
      customerNameEn: z.string().nullish(),
      amount: z.number(),
    }),
  ),
  /** How many quotations were marked as lost in the platform's own follow-up. */
  tarvoLost: z.int(),
});

const deadStock = z.object({
  items: z.int(),
  costValue: z.number(),
  /** How many of the items are of brands that the firm is agent for. */
  agencyItems: z.int(),
  agencyCostValue: z.number(),
  agencyBrands: z.array(z.string()),
  agencyBrandNames: z
    .array(z.object({ nameAr: z.string().nullable(), nameEn: z.string().nullable() }))
    .optional(),
});

/** What the owner looks at of one business day. */
export const OwnerAuditSchema = z.object({
  /** Null when there is no data. */
  day: calendarDate.nullable(),
  coverage,
  sales,
  reps,
  purchases,
  quotes,
  deadStock,
});
export type OwnerAudit = z.infer<typeof OwnerAuditSchema>;
