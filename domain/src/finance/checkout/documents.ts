/*
 * Describes two views of the counter: its list of invoices and credit notes, and the state it
 * opens with. The opening view is put together from the records of shifts, orders, hand-overs and
 * approvals, so a change to one of those schemas changes this answer too.
 */
import * as z from "zod";
import { calendarDate, codeText, offsetDateTime, queryNumber, uuid } from "../../fields.ts";
import { ENGINE_DATABASES, FISCAL_STATES, TAX_DOCUMENT_TYPES, TAX_ENGINE_KINDS } from "../tax/vocabulary.ts";
import { MoneySchema } from "./amounts.ts";
import { ApprovalSchema } from "./approvals.ts";
import { INVOICE_KINDS } from "./buyers.ts";
import { HandOverLineSchema } from "./handover.ts";
import { OrderSummarySchema } from "./orders.ts";
import { CheckoutLocationSchema, CheckoutPersonSchema } from "./shared-records.ts";
import { CashShiftSchema } from "./shifts.ts";

export const CHECKOUT_DOCUMENTS_MAX = 200;

/**
 * Neither a date nor a shift is required, and both may be given. The limit arrives as query text:
 * "200" passes, "201" fails.
 */
export const CheckoutDocumentsQuerySchema = z.object({
  location: codeText,
  date: calendarDate.optional(),
  shiftId: uuid.optional(),
  limit: queryNumber(z.int().min(1).max(CHECKOUT_DOCUMENTS_MAX)).default(100),
});
export type CheckoutDocumentsQuery = z.infer<typeof CheckoutDocumentsQuerySchema>;

/** An invoice or credit note in the counter's list. */
export const CheckoutDocumentSchema = z.object({
  salesDocumentId: uuid,
  docType: z.enum(TAX_DOCUMENT_TYPES),
  kind: z.enum(INVOICE_KINDS),
  state: z.enum(FISCAL_STATES),
  /** Whether the goods may leave; `hold` says why they must wait. */
  handOver: z.boolean(),
  hold: z.string().nullable(),
  legalNumber: z.string().nullable(),
  practice: z.boolean(),
  docDate: calendarDate,
  issuedAt: offsetDateTime.nullable(),
  createdAt: offsetDateTime,
  buyerName: z.string(),
  buyerNameEn: z.string().nullish(),
  customerNo: z.string().nullable(),
  total: MoneySchema,
  orderId: uuid.nullable(),
  orderNumber: z.string().nullable(),
  returnId: uuid.nullable(),
  /** The number of the invoice that a credit note corrects. */
  originalNumber: z.string().nullable(),
  shiftId: uuid.nullable(),
  cashier: CheckoutPersonSchema,
});
/**
 * A total can't be below zero, since MoneySchema takes no minus sign. Read docType with it to tell
 * an invoice from a credit note.
 */
export type CheckoutDocument = z.infer<typeof CheckoutDocumentSchema>;

/**
 * Both date and shiftId must be present, with null where there is no value. The maximum is a
 * check, not a cut: 201 documents fail the whole answer.
 */
export const CheckoutDocumentsSchema = z.object({
  date: calendarDate.nullable(),
  shiftId: uuid.nullable(),
  documents: z.array(CheckoutDocumentSchema).max(CHECKOUT_DOCUMENTS_MAX),
});
export type CheckoutDocuments = z.infer<typeof CheckoutDocumentsSchema>;

/**
 * Leaving the location out is allowed, but a blank one isn't the same: it trims to nothing and
 * fails the minimum of one character.
 */
export const CheckoutTodayQuerySchema = z.object({ location: codeText.optional() });
export type CheckoutTodayQuery = z.infer<typeof CheckoutTodayQuerySchema>;

/** What a cashier finds when the counter opens. */
export const CheckoutTodaySchema = z.object({
  date: calendarDate,
  location: CheckoutLocationSchema,
  shift: CashShiftSchema.nullable(),
  heldOrders: z.array(OrderSummarySchema).max(100),
  toHandOver: z.array(HandOverLineSchema).max(200),
  approvals: z.array(ApprovalSchema).max(100),
  engine: z.object({
    kind: z.enum(TAX_ENGINE_KINDS),
    database: z.enum(ENGINE_DATABASES),
    ready: z.boolean(),
  }),
});
/**
 * The shift may be null, but the three lists and the engine's state are required, so an empty list
 * is sent as [].
 */
export type CheckoutToday = z.infer<typeof CheckoutTodaySchema>;
