import * as z from "zod";
import { uuid } from "../../fields.ts";
import { FISCAL_STATES } from "../tax/vocabulary.ts";
import { MoneySchema } from "./amounts.ts";
import { hasItsReference, optionalText, settlingMethod, transferNeedsReference } from "./field-forms.ts";
import { InvoiceViewSchema } from "./invoice-view.ts";
import { OrderSchema } from "./orders.ts";
import { PaymentSchema } from "./payments.ts";

/** An order is paid in up to five ways. */
const PAYMENTS_MAX = 5;

export const PaymentLineWriteSchema = z
  .strictObject({
    method: settlingMethod,
    amount: MoneySchema,
    /** What the customer handed over, where change was given. */
    tendered: MoneySchema.nullish(),
    reference: optionalText(64),
  })
  .refine(({ method, reference }) => hasItsReference(method, reference), transferNeedsReference);
export type PaymentLineWrite = z.infer<typeof PaymentLineWriteSchema>;

export const CheckoutRequestSchema = z.strictObject({
  clientId: uuid,
  shiftId: uuid,
  /** The total that the customer was told; the order may have changed since. */
  expectedTotal: MoneySchema,
  payments: z.array(PaymentLineWriteSchema).min(1).max(PAYMENTS_MAX),
});
export type CheckoutRequest = z.infer<typeof CheckoutRequestSchema>;

export const CheckoutResultSchema = z.object({
  order: OrderSchema,
  invoice: InvoiceViewSchema.nullable(),
  fiscalState: z.enum(FISCAL_STATES),
  /** Whether the goods may leave. */
  handOver: z.boolean(),
  payments: z.array(PaymentSchema).max(PAYMENTS_MAX),
  change: MoneySchema,
  /** Why the goods must wait. */
  hold: z.string().nullable(),
});
export type CheckoutResult = z.infer<typeof CheckoutResultSchema>;
