import * as z from "zod";
import { uuid } from "../../fields.ts";
import { PaymentSchema } from "./payments.ts";
import { CashMovementSchema, CashShiftSchema, ShiftReportSchema } from "./shifts.ts";

/** The most movements, and the most payments, that a shift's list holds. */
export const SHIFT_MOVEMENTS_MAX = 1000;

/** A payment with the documents that it belongs to. */
export const ShiftPaymentSchema = PaymentSchema.extend({
  orderNumber: z.string().nullable(),
  returnId: uuid.nullable(),
  documentNumber: z.string().nullable(),
  originalNumber: z.string().nullable(),
});
export type ShiftPayment = z.infer<typeof ShiftPaymentSchema>;

export const CheckoutShiftMovementsSchema = z.object({
  shift: CashShiftSchema,
  movements: z.array(CashMovementSchema).max(SHIFT_MOVEMENTS_MAX),
  payments: z.array(ShiftPaymentSchema).max(SHIFT_MOVEMENTS_MAX),
  report: ShiftReportSchema.nullable(),
});
export type CheckoutShiftMovements = z.infer<typeof CheckoutShiftMovementsSchema>;
