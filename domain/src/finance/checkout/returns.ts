import * as z from "zod";
import { calendarDate, codeText, trimmedText, uuid } from "../../fields.ts";
import { FISCAL_STATES } from "../tax/vocabulary.ts";
import { MoneySchema } from "./amounts.ts";
import { INVOICE_KINDS } from "./buyers.ts";
import { CrossingSchema } from "./crossings.ts";
import { lineNumber, lineQuantity, optionalText, refund } from "./field-forms.ts";
import { InvoiceViewSchema } from "./invoice-view.ts";
import { PaymentSchema } from "./payments.ts";
import { CheckoutTotalsSchema } from "./shared-records.ts";
import { DOCUMENT_SYSTEMS, RETURN_RESTOCK } from "./vocabulary.ts";

export const CheckoutInvoiceLookupQuerySchema = z.object({ number: trimmedText(1, 64) });
export type CheckoutInvoiceLookupQuery = z.infer<typeof CheckoutInvoiceLookupQuerySchema>;

export const ReturnableLineSchema = z.object({
  lineNo: lineNumber,
  itemCode: z.string().nullable(),
  name: z.string(),
  nameEn: z.string().nullish(),
  unit: z.string().nullable(),
  /** The quantity that was sold. */
  qty: z.string(),
  /**
   * How much was taken back on the platform, and how much in the ERP. A return entered in both must count in only one
   * of them.
   */
  returnedQty: z.string(),
  onyxReturnedQty: z.string(),
  unitPrice: z.string(),
  /** The line's own discount, without a share of a discount on the whole invoice. */
  discount: MoneySchema,
  net: MoneySchema,
  /** What the platform's returns have credited of the net. */
  creditedNet: MoneySchema,
});
export type ReturnableLine = z.infer<typeof ReturnableLineSchema>;

/** An invoice that goods may be returned against. */
export const ReturnableInvoiceSchema = z.object({
  system: z.enum(DOCUMENT_SYSTEMS),
  salesDocumentId: uuid.nullable(),
  number: z.string(),
  docDate: calendarDate,
  kind: z.enum(INVOICE_KINDS).nullable(),
  customerNo: z.string().nullable(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullish(),
  locationCode: z.string().nullable(),
  totals: CheckoutTotalsSchema,
  /** What the platform's returns have credited of the invoice, with VAT. */
  returnedTotal: MoneySchema,
  /** How the invoice was paid, in the words of the system that issued it; `paidByLabel` reads them. */
  paymentMethod: z.string().nullable(),
  lines: z.array(ReturnableLineSchema).max(500),
});
export type ReturnableInvoice = z.infer<typeof ReturnableInvoiceSchema>;

/** The invoices with the number asked for: the ERP and the platform may each have one. */
export const CheckoutInvoiceLookupSchema = z.object({ invoices: z.array(ReturnableInvoiceSchema).max(10) });
export type CheckoutInvoiceLookup = z.infer<typeof CheckoutInvoiceLookupSchema>;

export const ReturnLineWriteSchema = lineQuantity.extend({
  restock: z.enum(RETURN_RESTOCK).default("shelf"),
});
export type ReturnLineWrite = z.infer<typeof ReturnLineWriteSchema>;

export const ReturnWriteSchema = z.strictObject({
  clientId: uuid,
  shiftId: uuid,
  locationCode: codeText,
  system: z.enum(DOCUMENT_SYSTEMS),
  invoiceNumber: trimmedText(1, 64),
  lines: z.array(ReturnLineWriteSchema).min(1).max(100),
  reason: trimmedText(1, 300),
  /** Unlike a payment, a refund by transfer may lack its reference. */
  refunds: z
    .array(refund.extend({ reference: optionalText(64) }))
    .min(1)
    .max(3),
  approvalId: uuid.nullish(),
});
export type ReturnWrite = z.infer<typeof ReturnWriteSchema>;

export const ReturnResultSchema = z.object({
  returnId: uuid,
  system: z.enum(DOCUMENT_SYSTEMS),
  totals: CheckoutTotalsSchema,
  creditNote: InvoiceViewSchema.nullable(),
  fiscalState: z.enum(FISCAL_STATES).nullable(),
  crossing: CrossingSchema.nullable(),
  refunds: z.array(PaymentSchema).max(3),
});
export type ReturnResult = z.infer<typeof ReturnResultSchema>;
