/*
 * Shapes the sales history of one customer, with totals, months and up to ten recent documents.
 * The months number 12 or 13, because a year that starts mid-month touches 13 calendar months: 15
 * March to 14 March counts March twice.
 */
import * as z from "zod";
import { count, looseDate, looseMonth } from "../../fields.ts";

/** What one customer bought. */
export const CustomerSalesSchema = z.object({
  available: z.literal(true),
  from: looseDate,
  to: looseDate,
  invoices: count,
  invoicedExcl: z.number(),
  returnsExcl: z.number(),
  netExcl: z.number(),
  returnRatePct: z.number().nullable(),
  avgInvoiceExcl: z.number().nullable(),
  lastInvoiceDate: looseDate.nullable(),
  daysSinceLastInvoice: count.nullable(),
  byMonth: z
    .array(z.object({ month: looseMonth, netExcl: z.number() }))
    .min(12)
    .max(13),
  recent: z
    .array(
      z.object({
        docType: z.enum(["invoice", "credit_note"]),
        docNumber: z.string(),
        docDate: looseDate,
        totalIncl: z.number(),
        salesmanCode: z.string().nullable(),
      }),
    )
    .max(10),
});
export type CustomerSales = z.infer<typeof CustomerSalesSchema>;
