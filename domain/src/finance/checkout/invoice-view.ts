import * as z from "zod";
import { offsetDateTime, uuid } from "../../fields.ts";
import { ENGINE_DATABASES, FISCAL_STATES, TAX_DOCUMENT_TYPES, TAX_ENGINE_KINDS } from "../tax/vocabulary.ts";
import { MoneySchema } from "./amounts.ts";
import { INVOICE_KINDS } from "./buyers.ts";
import { lineNumber } from "./field-forms.ts";
import { BuyerSnapshotSchema, CheckoutAddressSchema, CheckoutTotalsSchema } from "./shared-records.ts";
import { PAYMENT_METHODS } from "./vocabulary.ts";

export const InvoiceSellerSchema = z.object({
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  phone: z.string().nullable(),
  address: CheckoutAddressSchema.nullable(),
  locationNameAr: z.string(),
  locationNameEn: z.string(),
});
export type InvoiceSeller = z.infer<typeof InvoiceSellerSchema>;

export const InvoiceBuyerSchema = BuyerSnapshotSchema;
export type InvoiceBuyer = z.infer<typeof InvoiceBuyerSchema>;

export const InvoiceLineViewSchema = z.object({
  lineNo: lineNumber,
  itemCode: z.string(),
  name: z.string(),
  unit: z.string(),
  qty: z.string(),
  unitPrice: z.string(),
  discount: MoneySchema,
  net: MoneySchema,
  vatRate: z.string(),
  vat: MoneySchema,
  total: MoneySchema,
});
export type InvoiceLineView = z.infer<typeof InvoiceLineViewSchema>;

/** An invoice or credit note as the counter shows and prints it. */
export const InvoiceViewSchema = z.object({
  id: uuid,
  docType: z.enum(TAX_DOCUMENT_TYPES),
  kind: z.enum(INVOICE_KINDS),
  state: z.enum(FISCAL_STATES),
  /** Whether the goods may leave. */
  handOver: z.boolean(),
  /** Whether the document is only for practice, and so no tax invoice. */
  practice: z.boolean(),
  engine: z.enum(TAX_ENGINE_KINDS),
  engineDatabase: z.enum(ENGINE_DATABASES),
  legalNumber: z.string(),
  uuid: z.string().nullable(),
  counter: z.int().positive().nullable(),
  qr: z.string().nullable(),
  issuedAt: offsetDateTime,
  seller: InvoiceSellerSchema,
  buyer: InvoiceBuyerSchema,
  lines: z.array(InvoiceLineViewSchema).max(500),
  totals: CheckoutTotalsSchema,
  payments: z.array(z.object({ method: z.enum(PAYMENT_METHODS), amount: MoneySchema })).max(10),
  change: MoneySchema.nullable(),
  /** The invoice that a credit note corrects, and why. */
  original: z.object({ legalNumber: z.string(), issuedAt: offsetDateTime.nullable() }).nullable(),
  reason: z.string().nullable(),
  orderNumber: z.string().nullable(),
  receiptNumber: z.string().nullable(),
  cashierName: z.string().nullable(),
  warnings: z.array(z.object({ code: z.string(), message: z.string() })).max(100),
});
export type InvoiceView = z.infer<typeof InvoiceViewSchema>;
