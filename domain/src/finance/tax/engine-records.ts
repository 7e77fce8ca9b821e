/*
 * Declares the platform's records for an engine's work besides documents: payments and journal
 * entries go out; receipts, balances, day totals and health come back; and one error class carries
 * a failure with its code. A journal is checked from the inside out, first the amounts, then each
 * line's single side, then the balance of all lines. That sum is done in whole halalas as bigints,
 * so no rounding can hide or invent a difference.
 */
import * as z from "zod";
import { afterFields, calendarDate, count, offsetDateTime } from "../../fields.ts";
import { toHalalas } from "../../foundation/money.ts";
import { MoneySchema, SignedMoneySchema } from "../checkout/amounts.ts";
import { engineMessages, EngineRefSchema, JournalCodeSchema } from "./documents.ts";
import { countedTotals } from "./totals.ts";
import {
  ENGINE_DATABASES,
  ENGINE_MONEY_METHODS,
  TAX_ENGINE_KINDS,
  type TaxEngineErrorCode,
  ZATCA_MODES,
} from "./vocabulary.ts";

const text = (min: number, max: number) => z.string().min(min).max(max);
const optionalText = (max: number) => text(0, max).nullable();

/** The part of a payment that settles one document. */
export const EngineAllocationSchema = z
  .object({ documentRef: EngineRefSchema.nullable(), legalNumber: optionalText(64), amount: MoneySchema })
  .refine(({ documentRef, legalNumber }) => documentRef !== null || legalNumber !== null, {
    ...afterFields,
    message: "An allocation names the document ref or legal number",
  });
export type EngineAllocation = z.infer<typeof EngineAllocationSchema>;

/**
 * A payment may have no allocations, and their sum isn't compared with its amount.
 */
export const EnginePaymentSchema = z.object({
  ref: EngineRefSchema,
  journal: JournalCodeSchema,
  customerRef: text(1, 32),
  direction: z.enum(["inbound", "outbound"]),
  method: z.enum(ENGINE_MONEY_METHODS),
  amount: MoneySchema,
  date: calendarDate,
  reference: optionalText(64),
  allocations: z.array(EngineAllocationSchema).max(100),
  memo: optionalText(300),
});
export type EnginePayment = z.infer<typeof EnginePaymentSchema>;

/**
 * Reads the decimal text without converting it: "0" and "0.00" have no digit from 1 to 9 and count
 * as zero, while "0.05" has one. It relies on MoneySchema having refused text such as "abc", which
 * would count as zero too.
 */
const isZero = (amount: string) => !/[1-9]/.test(amount);

/**
 * Exactly one side must be other than zero. A debit of 10.50 with a credit of 0 passes; 0.00 with
 * 0, or 5 with 1, is refused because isZero then gives the same answer for both sides.
 */
export const EngineJournalLineSchema = z
  .object({
    account: text(1, 32),
    label: text(1, 200),
    debit: MoneySchema,
    credit: MoneySchema,
    partnerRef: optionalText(32),
  })
  .refine(({ debit, credit }) => isZero(debit) !== isZero(credit), {
    ...afterFields,
    message: "A journal line is either a debit or a credit",
  });
export type EngineJournalLine = z.infer<typeof EngineJournalLineSchema>;

/**
 * Adds the debits and subtracts the credits, starting from 0n because the halalas are bigints.
 * "10.5" against "10.50" gives 1050 - 1050 = 0 and passes, while "10.5" against "10.51" leaves -1
 * and fails. The order of the lines doesn't matter. If a line has already been refused, the
 * balance isn't reported as well.
 */
export const EngineJournalSchema = z
  .object({
    ref: EngineRefSchema,
    journal: JournalCodeSchema,
    date: calendarDate,
    memo: text(0, 300),
    lines: z.array(EngineJournalLineSchema).min(2).max(500),
  })
  .refine(
    ({ lines }) =>
      lines.reduce((sum, { debit, credit }) => sum + toHalalas(debit) - toHalalas(credit), 0n) === 0n,
    { ...afterFields, message: "A journal must balance: debits equal credits" },
  );
export type EngineJournal = z.infer<typeof EngineJournalSchema>;

/** What an engine says of a payment or a journal entry. */
export const EngineReceiptSchema = z.object({
  ref: EngineRefSchema,
  state: z.enum(["posted", "failed"]),
  engineId: optionalText(64),
  warnings: engineMessages,
  errors: engineMessages,
});
export type EngineReceipt = z.infer<typeof EngineReceiptSchema>;

/**
 * The residual isn't checked against the total.
 */
export const EngineOpenInvoiceSchema = z.object({
  ref: EngineRefSchema.nullable(),
  legalNumber: text(0, 64),
  issuedOn: calendarDate,
  dueOn: calendarDate.nullable(),
  total: MoneySchema,
  residual: MoneySchema,
});
export type EngineOpenInvoice = z.infer<typeof EngineOpenInvoiceSchema>;

export const EngineBalanceSchema = z.object({
  customerRef: text(1, 32),
  balance: SignedMoneySchema,
  openInvoices: z.array(EngineOpenInvoiceSchema).max(500),
  asOf: offsetDateTime,
});
export type EngineBalance = z.infer<typeof EngineBalanceSchema>;

/**
 * Null means that there is no counter; 0 is refused, because counters begin at 1.
 */
const counter = z.int().positive().nullable();

/** One journal's documents of one day. */
export const EngineDayTotalsSchema = z.object({
  journal: JournalCodeSchema,
  date: calendarDate,
  invoices: countedTotals,
  creditNotes: countedTotals,
  firstCounter: counter,
  lastCounter: counter,
  pending: count,
});
export type EngineDayTotals = z.infer<typeof EngineDayTotalsSchema>;

export const EngineJournalHealthSchema = z.object({
  code: JournalCodeSchema,
  ready: z.boolean(),
  certificateExpiresOn: calendarDate.nullable(),
  lastCounter: count.nullable(),
});
export type EngineJournalHealth = z.infer<typeof EngineJournalHealthSchema>;

export const EngineHealthSchema = z.object({
  engine: z.enum(TAX_ENGINE_KINDS),
  database: z.enum(ENGINE_DATABASES),
  zatcaMode: z.enum(ZATCA_MODES),
  version: text(0, 64),
  journals: z.array(EngineJournalHealthSchema).max(50),
  checkedAt: offsetDateTime,
});
export type EngineHealth = z.infer<typeof EngineHealthSchema>;

/** How every operation of an engine fails. */
export class TaxEngineError extends Error {
  /**
   * Replaces the inherited name "Error", so that the error is shown as a TaxEngineError when it is
   * turned into text.
   */
  override readonly name = "TaxEngineError";

  /**
   * The code is the part to branch on, since its values are a fixed set. The details are optional
   * and of unknown type, so a handler has to check their shape before reading them.
   */
  constructor(
    readonly code: TaxEngineErrorCode,
    message: string,
    readonly details?: unknown,
  ) {
    // Must come before the fields are set, because a derived class has no this until super
    // returns.
    super(message);
  }
}
