/*
 * Describes the answers of two purchase reports, one over the whole firm and one for a single
 * supplier, and the date window to ask with. Both build on the same totals and item shape, which
 * each report extends with its own fields, so a change to a shared shape reaches both. They differ
 * when there is no data: the summary keeps its full shape and sets `available` to false, while the
 * supplier report shrinks to that flag alone.
 */
import * as z from "zod";
import { count, looseDate, looseMonth } from "../fields.ts";

export const DocumentWindowQuerySchema = z.object({ from: looseDate.optional(), to: looseDate.optional() });
export type DocumentWindowQuery = z.infer<typeof DocumentWindowQuerySchema>;

/**
 * Bills and returns are counted and summed apart, beside a net figure. The schema doesn't check
 * that the three amounts agree.
 */
const purchaseTotals = z.object({
  bills: count,
  purchasedExcl: z.number(),
  returns: count,
  returnsExcl: z.number(),
  netExcl: z.number(),
});

/**
 * A fraction, not a percentage: a quarter is 0.25, and 25 is refused.
 */
const share = z.number().min(0).max(1);

/**
 * The code is required but the name may be null, so a reader needs the code to fall back on.
 * `nameEn` may also be missing altogether.
 */
const boughtItem = z.object({
  itemCode: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  inCatalog: z.boolean(),
  bills: count,
  purchasedExcl: z.number(),
  lastUnitCost: z.number().nullable(),
  lastUnit: z.string().nullable(),
  lastBillDate: looseDate.nullable(),
});

/** What the firm bought, by month, supplier, item and way of payment. */
export const PurchasesSummarySchema = z.object({
  available: z.boolean(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  dataAsOf: looseDate.nullable(),
  years: z.array(z.int()),
  totals: purchaseTotals.extend({
    purchasedIncl: z.number(),
    vatAmount: z.number(),
    suppliers: count,
    avgBillExcl: z.number().nullable(),
    /** The share of the purchases that came from suppliers whom the platform knows. */
    linkedShare: share.nullable(),
  }),
  byMonth: z.array(purchaseTotals.extend({ month: looseMonth })),
  topSuppliers: z.array(
    purchaseTotals.extend({
      supplierCode: z.string().nullable(),
      name: z.string().nullable(),
      nameEn: z.string().nullish(),
      linked: z.boolean(),
      share,
      lastBillDate: looseDate.nullable(),
    }),
  ),
  topItems: z.array(
    boughtItem.extend({ suppliers: count, qty: z.number().nullable(), unit: z.string().nullable() }),
  ),
  byPaymentMethod: z.array(
    z.object({ method: z.string().nullable(), bills: count, purchasedExcl: z.number() }),
  ),
});
export type PurchasesSummary = z.infer<typeof PurchasesSummarySchema>;

/** What the firm bought from one supplier. */
export const SupplierPurchasesSchema = z.discriminatedUnion("available", [
  z.object({ available: z.literal(false) }),
  z.object({
    available: z.literal(true),
    from: looseDate,
    to: looseDate,
    totals: purchaseTotals.extend({
      avgBillExcl: z.number().nullable(),
      lastBillDate: looseDate.nullable(),
    }),
    byMonth: z.array(z.object({ month: looseMonth, netExcl: z.number() })),
    byYear: z.array(purchaseTotals.extend({ year: z.int() })),
    recent: z
      .array(
        z.object({
          docType: z.enum(["purchase_invoice", "return"]),
          docNumber: z.string(),
          /** The number that the supplier gave the bill. */
          billNo: z.string().nullable(),
          docDate: looseDate,
          dueDate: looseDate.nullable(),
          paymentMethod: z.string().nullable(),
          lines: count,
          subtotalExcl: z.number(),
          totalIncl: z.number(),
        }),
      )
      .max(10),
    topItems: z.array(boughtItem).max(10),
  }),
]);
/**
 * Check `available` first: TypeScript gives access to the totals and lists only once it is known
 * to be true.
 */
export type SupplierPurchases = z.infer<typeof SupplierPurchasesSchema>;
