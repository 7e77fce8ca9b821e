import * as z from "zod";
import { PRICE_BASES, PRICE_CHECKS } from "../../catalogue/quotes/pricing/price-records.ts";
import { SalesContactFields } from "../../delivery/sites.ts";
import {
  afterFields,
  calendarDate,
  codeText,
  itemNames,
  offsetDateTime,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { QUOTATION_LINES_MAX, QUOTATION_STATUSES } from "./quotation-rules.ts";
import { named, oneLine, pageAnswer, pageQuery, personWithCode, unquotedLines } from "./record-fields.ts";
import { INVOICE_NUMBERS_MAX } from "./request-rules.ts";

const unitPrice = z.number().min(0).max(10_000_000);
const positive = z.int().min(1);

export const QuotationLineWriteSchema = z.strictObject({
  itemCode: codeText,
  qty: z.number().positive().max(1_000_000),
  /** Without VAT. */
  unitPrice,
  note: trimmedText(0, 200).nullish(),
  /** The customer's text the line came from, and what of it was matched to the item. */
  sourceText: trimmedText(1, 20_000).optional(),
  matchText: trimmedText(1, 20_000).optional(),
});
export type QuotationLineWrite = z.infer<typeof QuotationLineWriteSchema>;

/** A price entered for one item of a draft. */
export const QuotePriceEntrySchema = z.strictObject({
  draftId: uuid,
  customerNo: codeText,
  itemCode: codeText,
  price: unitPrice,
});
export type QuotePriceEntry = z.infer<typeof QuotePriceEntrySchema>;

const writtenFields = {
  customerNo: codeText,
  lines: z.array(QuotationLineWriteSchema).min(1).max(QUOTATION_LINES_MAX),
  unquotedLines: unquotedLines.optional(),
  validUntil: calendarDate.optional(),
  notes: trimmedText(0, 1000).nullish(),
};

/** A quotation as a representative writes it. */
export const QuotationWriteSchema = z
  .strictObject({
    ...writtenFields,
    /** The chat case that the quotation answers. */
    inboxCaseId: uuid.optional(),
    visitId: uuid.nullish(),
    /** The id that the phone gave the visit. */
    visitClientId: uuid.nullish(),
    clientId: uuid.optional(),
  })
  .refine(({ visitId, visitClientId }) => !visitId || !visitClientId, {
    ...afterFields,
    path: ["visitClientId"],
    message: "Give visitId or visitClientId, not both",
  });
export type QuotationWrite = z.infer<typeof QuotationWriteSchema>;

export const QUOTATION_WALK_IN_NAME_MAX = 120;

/** A quotation as the office writes it, also for a customer without an account. */
export const OfficeQuotationWriteSchema = z
  .strictObject({
    ...writtenFields,
    customerNo: codeText.nullish(),
    customerName: oneLine(0, QUOTATION_WALK_IN_NAME_MAX, "Use one line for the name").nullish(),
    clientId: uuid,
    branchCode: codeText,
    salesmanCode: codeText.nullish(),
  })
  .refine(({ customerNo, customerName }) => !customerNo || !customerName, {
    ...afterFields,
    path: ["customerName"],
    message: "Give a customer account or a name, not both",
  });
export type OfficeQuotationWrite = z.infer<typeof OfficeQuotationWriteSchema>;

/** A line as the customer sees it. */
export const PublicQuotationLineSchema = z.strictObject({
  lineNo: positive,
  ...itemNames,
  unit: z.string().nullable(),
  qty: z.number(),
  unitPrice: z.number(),
  lineExcl: z.number(),
  vatAmount: z.number(),
  lineIncl: z.number(),
  note: z.string().nullable(),
});
export type PublicQuotationLine = z.infer<typeof PublicQuotationLineSchema>;

/** Tells a representative whether a price is too low, but not the floor. */
const salesLine = PublicQuotationLineSchema.extend({ priceCheck: z.enum(PRICE_CHECKS) });

export const QuotationLineSchema = salesLine.extend({
  basis: z.enum(PRICE_BASES).nullish(),
  floor: z.number().nullish(),
});
export type QuotationLine = z.infer<typeof QuotationLineSchema>;

export const QuotationShareSchema = z.object({ url: z.string(), expiresAt: offsetDateTime });
export type QuotationShare = z.infer<typeof QuotationShareSchema>;

export const QuotationDeclineSchema = z.strictObject({
  reason: trimmedText(1, 300).nullable(),
  decidedAt: offsetDateTime.optional(),
});
export type QuotationDecline = z.infer<typeof QuotationDeclineSchema>;

/** Puts the prices of one saved revision up for approval. */
export const QuotationApprovalRequestSchema = z.strictObject({ revision: positive });
export type QuotationApprovalRequest = z.infer<typeof QuotationApprovalRequestSchema>;

export const QuotationPriceApprovalSchema = z.enum(["not_required", "needs_approval", "approved"]);
export type QuotationPriceApproval = z.infer<typeof QuotationPriceApprovalSchema>;

const quotation = z.object({
  id: uuid,
  clientId: uuid.nullish(),
  inboxCaseId: uuid.nullish(),
  number: z.string(),
  status: z.enum(QUOTATION_STATUSES),
  revision: positive.optional(),
  priceApproval: QuotationPriceApprovalSchema.optional(),
  customer: z.object({ customerNo: z.string().nullable(), ...named, ...SalesContactFields }),
  salesman: personWithCode.nullable(),
  branchCode: z.string().nullable(),
  visitId: uuid.nullable(),
  visitDate: calendarDate.nullable(),
  validUntil: calendarDate,
  vatRate: z.number(),
  subtotalExcl: z.number(),
  vatAmount: z.number(),
  totalIncl: z.number(),
  notes: z.string().nullable(),
  unquotedLines: unquotedLines.optional(),
  decline: QuotationDeclineSchema.extend({ decidedAt: offsetDateTime }).nullish(),
  share: QuotationShareSchema.nullable(),
  sentAt: offsetDateTime.nullable(),
  acceptedAt: offsetDateTime.nullable(),
  onyxInvoiceNumbers: z.array(z.string()).max(INVOICE_NUMBERS_MAX).optional(),
  expiredAt: offsetDateTime.nullable(),
  convertedAt: offsetDateTime.nullable(),
  /** The delivery request made from the quotation. */
  convertedRequestId: uuid.nullable(),
  createdAt: offsetDateTime,
  updatedAt: offsetDateTime,
});

/** A quotation for the office, with what each price rests on. */
export const QuotationSchema = quotation.extend({
  lines: z.array(QuotationLineSchema).max(QUOTATION_LINES_MAX),
});
export type Quotation = z.infer<typeof QuotationSchema>;

/**
 * A quotation for representatives, who may not see price floors: a line of the office is refused, so that no floor gets
 * through.
 */
export const SalesQuotationSchema = quotation.extend({ lines: z.array(salesLine).max(QUOTATION_LINES_MAX) });
export type SalesQuotation = z.infer<typeof SalesQuotationSchema>;

export const QuotationsQuerySchema = z.object({
  status: z.enum(QUOTATION_STATUSES).optional(),
  customerNo: codeText.optional(),
  ...pageQuery,
});
export type QuotationsQuery = z.infer<typeof QuotationsQuerySchema>;

export const QuotationsSchema = z.object({
  quotations: z.array(SalesQuotationSchema).max(100),
  ...pageAnswer,
});
export type Quotations = z.infer<typeof QuotationsSchema>;
