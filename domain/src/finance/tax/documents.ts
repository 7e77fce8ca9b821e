/*
 * Declares what the platform sends to a tax engine for one invoice or credit note, and what it
 * gets back. A request is checked in two steps: a plain object looks at each field alone, then the
 * record rules compare fields with each other and report under the field they name. The schemas
 * for refs, journal codes and messages are shared with the payment, journal and bridge records, so
 * a tighter pattern here narrows those as well.
 */
import * as z from "zod";
import { afterFields, offsetDateTime, type RecordRule, reportBroken } from "../../fields.ts";
import { MoneySchema, QtySchema, TaxRateSchema, UnitPriceSchema } from "../checkout/amounts.ts";
import { INVOICE_KINDS } from "../checkout/buyers.ts";
import { totals } from "./totals.ts";
import { ENGINE_MONEY_METHODS, FISCAL_STATES, TAX_DOCUMENT_TYPES } from "./vocabulary.ts";

/** The reference by which the platform and an engine both know a document, payment or journal entry. */
export const EngineRefSchema = z
  .string()
  .regex(/^[\w.:-]{1,64}$/, "A reference is 1 to 64 letters, digits, . _ : or -");

/**
 * Two to sixteen capitals, digits or hyphens, such as "INV-1". Lower case is refused.
 */
export const JournalCodeSchema = z.string().regex(/^[A-Z0-9-]{2,16}$/);

const text = (min: number, max: number) => z.string().min(min).max(max);
/**
 * The minimum is 0, so both null and an empty string pass. Code that asks whether a value was
 * given has to test for both.
 */
const optionalText = (max: number) => text(0, max).nullable();

export const EngineAddressSchema = z.object({
  buildingNumber: optionalText(10),
  street: optionalText(200),
  district: optionalText(200),
  city: optionalText(100),
  postalCode: optionalText(10),
  country: z.string().length(2),
  additionalNumber: optionalText(10),
});
export type EngineAddress = z.infer<typeof EngineAddressSchema>;

/**
 * The VAT number may be any text at this point; toBridgeDocumentRequest cleans it when the request
 * goes out.
 */
export const EngineCustomerSchema = z.object({
  ref: text(1, 32),
  name: text(1, 200),
  vatNumber: z.string().nullable(),
  address: EngineAddressSchema.nullable(),
  isWalkIn: z.boolean(),
});
export type EngineCustomer = z.infer<typeof EngineCustomerSchema>;

export const EngineLineSchema = z.object({
  itemCode: text(1, 32),
  name: text(1, 300),
  unit: text(1, 32),
  qty: QtySchema,
  unitPrice: UnitPriceSchema,
  discount: MoneySchema,
  taxRate: TaxRateSchema,
});
export type EngineLine = z.infer<typeof EngineLineSchema>;

export const EnginePaymentLineSchema = z.object({
  method: z.enum(ENGINE_MONEY_METHODS),
  amount: MoneySchema,
  reference: optionalText(64),
});
export type EnginePaymentLine = z.infer<typeof EnginePaymentLineSchema>;

export const EngineTotalsSchema = totals;
export type EngineTotals = z.infer<typeof EngineTotalsSchema>;

/** The invoice that a credit note corrects. */
export const EngineOriginalSchema = z
  .object({ ref: EngineRefSchema.nullable(), legalNumber: optionalText(64) })
  .refine(({ ref, legalNumber }) => ref !== null || legalNumber !== null, {
    ...afterFields,
    message: "A credit note names the ref or the legal number of its invoice",
  });
export type EngineOriginal = z.infer<typeof EngineOriginalSchema>;

/**
 * Kept apart from the exported schema, so that the rules can be typed by its inferred type before
 * they are attached to it.
 */
const request = z.object({
  ref: EngineRefSchema,
  journal: JournalCodeSchema,
  type: z.enum(TAX_DOCUMENT_TYPES),
  kind: z.enum(INVOICE_KINDS),
  issuedAt: offsetDateTime,
  customer: EngineCustomerSchema,
  lines: z.array(EngineLineSchema).min(1).max(500),
  payments: z.array(EnginePaymentLineSchema).max(10),
  totals: EngineTotalsSchema,
  original: EngineOriginalSchema.nullable(),
  reason: optionalText(300),
});
export type TaxDocumentRequest = z.infer<typeof request>;

/**
 * Each broken function returns true when its rule is violated, not when it is met.
 */
const requestRules: RecordRule<TaxDocumentRequest>[] = [
  {
    field: "original",
    message: "A credit note needs the original invoice and a reason",
    // An empty reason counts as none, because !reason holds for "" as well as for null. An invoice
    // that has an original isn't refused by this rule.
    broken: ({ type, original, reason }) => type === "credit_note" && (original === null || !reason),
  },
  {
    field: "customer",
    message: "A standard invoice needs the buyer VAT number and address",
    // Looks at the kind alone, so a standard credit note needs the buyer's details too. A walk-in
    // with neither a VAT number nor an address gets one complaint and not two.
    broken: ({ kind, customer }) => kind === "standard" && (!customer.vatNumber || customer.address === null),
  },
];

/** One invoice or credit note to issue. */
export const TaxDocumentRequestSchema = request.superRefine(reportBroken(requestRules), afterFields);

export const EngineMessageSchema = z.object({ code: text(0, 64), message: text(0, 2000) });
export type EngineMessage = z.infer<typeof EngineMessageSchema>;

export const engineMessages = z.array(EngineMessageSchema).max(100);

/** What an engine says of one document; the platform keeps its own in the same form while it waits. */
export const TaxDocumentResultSchema = z.object({
  ref: EngineRefSchema,
  type: z.enum(TAX_DOCUMENT_TYPES),
  kind: z.enum(INVOICE_KINDS),
  state: z.enum(FISCAL_STATES),
  legalNumber: optionalText(64),
  uuid: optionalText(64),
  counter: z.int().positive().nullable(),
  qr: z.string().nullable(),
  totals: EngineTotalsSchema.nullable(),
  warnings: engineMessages,
  errors: engineMessages,
  xmlRef: optionalText(200),
  issuedAt: offsetDateTime.nullable(),
});
/**
 * The type doesn't link null fields to the state, so code that needs the legal number has to test
 * it for null whatever the state is.
 */
export type TaxDocumentResult = z.infer<typeof TaxDocumentResultSchema>;
