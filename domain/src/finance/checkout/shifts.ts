import * as z from "zod";
import {
  afterFields,
  codeText,
  count,
  offsetDateTime,
  type RecordRule,
  reportBroken,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { MoneySchema, PositiveMoneySchema, SignedMoneySchema } from "./amounts.ts";
import { ApprovalSchema } from "./approvals.ts";
import { CASH_MOVEMENT_KINDS, MANUAL_CASH_MOVEMENT_KINDS } from "./drawer.ts";
import { optionalText } from "./field-forms.ts";
import { CheckoutPersonSchema } from "./shared-records.ts";
import { PAYMENT_METHODS, SHIFT_STATES } from "./vocabulary.ts";

/**
 * A cashier's shift at a till. What was counted and what was expected is null until the shift is closed. The expected
 * amounts and the cards' total are below zero where more was given back than taken in.
 */
export const CashShiftSchema = z.object({
  id: uuid,
  clientId: uuid,
  locationCode: z.string(),
  till: z.string(),
  cashier: CheckoutPersonSchema,
  state: z.enum(SHIFT_STATES),
  openedAt: offsetDateTime,
  openingFloat: MoneySchema,
  closedAt: offsetDateTime.nullable(),
  countedCash: MoneySchema.nullable(),
  cardBatchTotal: SignedMoneySchema.nullable(),
  expectedCash: SignedMoneySchema.nullable(),
  expectedCard: SignedMoneySchema.nullable(),
  /** What was counted less what was expected, for cash and for cards. */
  cashDifference: SignedMoneySchema.nullable(),
  cardDifference: SignedMoneySchema.nullable(),
  approvalId: uuid.nullable(),
});
export type CashShift = z.infer<typeof CashShiftSchema>;

export const ShiftOpenSchema = z.strictObject({
  clientId: uuid,
  locationCode: codeText,
  till: trimmedText(1, 32),
  openingFloat: MoneySchema,
});
export type ShiftOpen = z.infer<typeof ShiftOpenSchema>;

export const ShiftCloseSchema = z.strictObject({
  clientId: uuid,
  countedCash: MoneySchema,
  cardBatchTotal: SignedMoneySchema,
  note: optionalText(500),
});
export type ShiftClose = z.infer<typeof ShiftCloseSchema>;

/** The takings of a shift. */
export const ShiftReportSchema = z.object({
  invoices: count,
  creditNotes: count,
  salesTotal: MoneySchema,
  returnsTotal: MoneySchema,
  byMethod: z
    .array(z.object({ method: z.enum(PAYMENT_METHODS), count, amount: SignedMoneySchema }))
    .max(PAYMENT_METHODS.length),
  heldForCompany: MoneySchema,
  payIns: MoneySchema,
  payOuts: MoneySchema,
  drops: MoneySchema,
  floatAdded: MoneySchema,
});
export type ShiftReport = z.infer<typeof ShiftReportSchema>;

export const ShiftCloseResultSchema = z.object({
  shift: CashShiftSchema,
  report: ShiftReportSchema,
  approval: ApprovalSchema.nullable(),
});
export type ShiftCloseResult = z.infer<typeof ShiftCloseResultSchema>;

export const CashMovementSchema = z.object({
  id: uuid,
  clientId: uuid,
  shiftId: uuid,
  kind: z.enum(CASH_MOVEMENT_KINDS),
  /** Always positive: the kind gives the sign. */
  amount: MoneySchema,
  reason: z.string().nullable(),
  paymentId: uuid.nullable(),
  approvalId: uuid.nullable(),
  by: CheckoutPersonSchema,
  occurredAt: offsetDateTime,
});
export type CashMovement = z.infer<typeof CashMovementSchema>;

const movementFields = z.strictObject({
  clientId: uuid,
  kind: z.enum(MANUAL_CASH_MOVEMENT_KINDS),
  amount: PositiveMoneySchema,
  reason: optionalText(300),
  approvalId: uuid.nullish(),
});
export type CashMovementWrite = z.infer<typeof movementFields>;

const payOutNeedsReason: RecordRule<CashMovementWrite> = {
  field: "reason",
  message: "A pay-out needs a reason",
  broken: ({ kind, reason }) => kind === "pay_out" && !reason,
};

/** A movement that the cashier records by hand. */
export const CashMovementWriteSchema = movementFields.superRefine(
  reportBroken([payOutNeedsReason]),
  afterFields,
);
