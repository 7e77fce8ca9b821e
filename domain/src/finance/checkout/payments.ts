import * as z from "zod";
import { offsetDateTime, uuid } from "../../fields.ts";
import { MoneySchema } from "./amounts.ts";
import { CheckoutPersonSchema } from "./shared-records.ts";
import { DOCUMENT_SYSTEMS, PAYMENT_KINDS, PAYMENT_METHODS, TENDER_METHODS } from "./vocabulary.ts";

/** The part of a payment that is put against one document. */
export const PaymentAllocationSchema = z.object({
  system: z.enum(DOCUMENT_SYSTEMS),
  salesDocumentId: uuid.nullable(),
  documentNumber: z.string(),
  amount: MoneySchema,
});
export type PaymentAllocation = z.infer<typeof PaymentAllocationSchema>;

export const PaymentSchema = z.object({
  id: uuid,
  clientId: uuid,
  receiptNumber: z.string(),
  kind: z.enum(PAYMENT_KINDS),
  method: z.enum(PAYMENT_METHODS),
  tender: z.enum(TENDER_METHODS).nullable(),
  amount: MoneySchema,
  tendered: MoneySchema.nullable(),
  change: MoneySchema.nullable(),
  reference: z.string().nullable(),
  locationCode: z.string(),
  shiftId: uuid.nullable(),
  orderId: uuid.nullable(),
  customerNo: z.string().nullable(),
  allocations: z.array(PaymentAllocationSchema).max(100),
  /** Whether the tax engine has the payment in its books. */
  engineState: z.enum(["pending", "posted", "failed", "not_needed"]),
  receivedBy: CheckoutPersonSchema,
  receivedAt: offsetDateTime,
});
export type Payment = z.infer<typeof PaymentSchema>;
