/*
 * Declares the snake_case records that cross the bridge to the tax engine, and infers their types.
 * Requests for documents, payments and journals go one way; results, receipts, balances, day
 * totals, health and errors come back. Groups of shared fields are spread into several records to
 * keep them alike. Refs, journal codes and amounts follow the same schemas as the platform's own
 * records, but names and memos have no length limit here, and rules that span several fields, such
 * as a journal's balance, are left to the platform's schemas.
 */
import * as z from "zod";
import { calendarDate, count, offsetDateTime } from "../../fields.ts";
import {
  MoneySchema,
  QtySchema,
  SignedMoneySchema,
  TaxRateSchema,
  UnitPriceSchema,
} from "../checkout/amounts.ts";
import { INVOICE_KINDS } from "../checkout/buyers.ts";
import { EngineRefSchema, JournalCodeSchema } from "./documents.ts";
import { countedTotals, totals } from "./totals.ts";
import {
  ENGINE_DATABASES,
  ENGINE_MONEY_METHODS,
  NUMBERED_FISCAL_STATES,
  TAX_DOCUMENT_TYPES,
  ZATCA_MODES,
} from "./vocabulary.ts";

const text = z.string();
/**
 * The key has to be there, with null for no value; an empty string passes as well.
 */
const optionalText = text.nullable();

export const BRIDGE_ERROR_CODES = [
  "invalid",
  "unauthorized",
  "not_found",
  "ref_conflict",
  "journal_not_ready",
  "busy",
  "engine_error",
] as const;

/**
 * The details must be sent, if only as null. Their values have an unknown type, so a reader has to
 * check them before use.
 */
export const BridgeErrorSchema = z.object({
  error: z.object({
    code: z.enum(BRIDGE_ERROR_CODES),
    message: text,
    details: z.record(z.string(), z.unknown()).nullable(),
  }),
});
export type BridgeError = z.infer<typeof BridgeErrorSchema>;

/**
 * Only the country has a fixed length, two characters. The other parts may be null or of any
 * length.
 */
export const BridgeAddressSchema = z.object({
  building_number: optionalText,
  street: optionalText,
  district: optionalText,
  city: optionalText,
  postal_code: optionalText,
  country: text.length(2),
  additional_number: optionalText,
});
export type BridgeAddress = z.infer<typeof BridgeAddressSchema>;

export const BridgeCustomerSchema = z.object({
  ref: text,
  name: text,
  vat_number: optionalText,
  address: BridgeAddressSchema.nullable(),
  is_walk_in: z.boolean(),
});
export type BridgeCustomer = z.infer<typeof BridgeCustomerSchema>;

export const BridgeLineSchema = z.object({
  item_code: text,
  name: text,
  unit: text,
  qty: QtySchema,
  unit_price: UnitPriceSchema,
  discount: MoneySchema,
  tax_rate: TaxRateSchema,
});
export type BridgeLine = z.infer<typeof BridgeLineSchema>;

export const BridgePaymentLineSchema = z.object({
  method: z.enum(ENGINE_MONEY_METHODS),
  amount: MoneySchema,
  reference: optionalText,
});
export type BridgePaymentLine = z.infer<typeof BridgePaymentLineSchema>;

/**
 * The same schema object as the platform's EngineTotalsSchema, so a change to totals reaches both
 * sides together.
 */
export const BridgeTotalsSchema = totals;
export type BridgeTotals = z.infer<typeof BridgeTotalsSchema>;

/**
 * Spread into both the request and the result, so that an answer carries the ref by which it can
 * be matched to what was sent.
 */
const documentNames = {
  ref: EngineRefSchema,
  type: z.enum(TAX_DOCUMENT_TYPES),
  kind: z.enum(INVOICE_KINDS),
};

/**
 * At least one line is needed, while the payments may be empty. The platform's rules for credit
 * notes and standard invoices aren't repeated: a credit note with a null original passes here and
 * is refused by TaxDocumentRequestSchema.
 */
export const BridgeDocumentRequestSchema = z.object({
  ...documentNames,
  journal: JournalCodeSchema,
  issued_at: offsetDateTime,
  customer: BridgeCustomerSchema,
  lines: z.array(BridgeLineSchema).min(1),
  payments: z.array(BridgePaymentLineSchema),
  totals: BridgeTotalsSchema,
  original: z.object({ ref: EngineRefSchema.nullable(), legal_number: optionalText }).nullable(),
  reason: optionalText,
});
export type BridgeDocumentRequest = z.infer<typeof BridgeDocumentRequestSchema>;

export const BridgeMessageSchema = z.object({ code: text, message: text });
export type BridgeMessage = z.infer<typeof BridgeMessageSchema>;

/**
 * Spread into document results and receipts. Both lists are required, so an answer without
 * warnings sends an empty list and doesn't leave the key out.
 */
const messages = { warnings: z.array(BridgeMessageSchema), errors: z.array(BridgeMessageSchema) };

/** The bridge's answer for a document that has its number; no other document is answered with a result. */
export const BridgeDocumentResultSchema = z.object({
  ...documentNames,
  state: z.enum(NUMBERED_FISCAL_STATES),
  legal_number: text,
  uuid: text,
  counter: z.int().positive(),
  qr: text,
  totals: BridgeTotalsSchema,
  ...messages,
  xml_ref: optionalText,
  issued_at: offsetDateTime,
});
export type BridgeDocumentResult = z.infer<typeof BridgeDocumentResultSchema>;

/**
 * An allocation with neither a ref nor a legal number passes this schema; EngineAllocationSchema
 * is the one that refuses it.
 */
export const BridgePaymentRequestSchema = z.object({
  ref: EngineRefSchema,
  journal: JournalCodeSchema,
  customer_ref: text,
  direction: z.enum(["inbound", "outbound"]),
  method: z.enum(ENGINE_MONEY_METHODS),
  amount: MoneySchema,
  date: calendarDate,
  reference: optionalText,
  allocations: z.array(
    z.object({ document_ref: EngineRefSchema.nullable(), legal_number: optionalText, amount: MoneySchema }),
  ),
  memo: optionalText,
});
export type BridgePaymentRequest = z.infer<typeof BridgePaymentRequestSchema>;

/**
 * Fewer than two lines can't form a balanced entry, so the least number is set here. That the
 * debits equal the credits, and that each line has one side, is checked by EngineJournalSchema.
 */
export const BridgeJournalRequestSchema = z.object({
  ref: EngineRefSchema,
  journal: JournalCodeSchema,
  date: calendarDate,
  memo: text,
  lines: z
    .array(
      z.object({
        account: text,
        label: text,
        debit: MoneySchema,
        credit: MoneySchema,
        partner_ref: optionalText,
      }),
    )
    .min(2),
});
export type BridgeJournalRequest = z.infer<typeof BridgeJournalRequestSchema>;

/**
 * The state and the engine_id aren't tied together, so a posted receipt may still have a null
 * engine_id.
 */
export const BridgeReceiptSchema = z.object({
  ref: EngineRefSchema,
  state: z.enum(["posted", "failed"]),
  engine_id: optionalText,
  ...messages,
});
export type BridgeReceipt = z.infer<typeof BridgeReceiptSchema>;

/**
 * An open invoice must have its legal number but may lack a ref, so code that looks an invoice up
 * by ref has to allow for null.
 */
export const BridgeBalanceSchema = z.object({
  customer_ref: text,
  balance: SignedMoneySchema,
  open_invoices: z.array(
    z.object({
      ref: EngineRefSchema.nullable(),
      legal_number: text,
      issued_on: calendarDate,
      due_on: calendarDate.nullable(),
      total: MoneySchema,
      residual: MoneySchema,
    }),
  ),
  as_of: offsetDateTime,
});
export type BridgeBalance = z.infer<typeof BridgeBalanceSchema>;

/**
 * Counters begin at 1, so 0 is refused, and null says that there is none.
 */
const counter = z.int().positive().nullable();

export const BridgeDayTotalsSchema = z.object({
  journal: JournalCodeSchema,
  date: calendarDate,
  invoices: countedTotals,
  credit_notes: countedTotals,
  first_counter: counter,
  last_counter: counter,
  pending: count,
});
export type BridgeDayTotals = z.infer<typeof BridgeDayTotalsSchema>;

/**
 * No field names the engine, because fromBridgeHealth fills that in itself.
 */
export const BridgeHealthSchema = z.object({
  database: z.enum(ENGINE_DATABASES),
  zatca_mode: z.enum(ZATCA_MODES),
  version: text,
  journals: z.array(
    z.object({
      code: JournalCodeSchema,
      ready: z.boolean(),
      certificate_expires_on: calendarDate.nullable(),
      last_counter: count.nullable(),
    }),
  ),
  checked_at: offsetDateTime,
});
export type BridgeHealth = z.infer<typeof BridgeHealthSchema>;
