/*
 * Describes a payment taken at the counter outside a sale, and the answer to it. The request is
 * strict, so an unknown key fails it. Once parsed, tender and reference are judged together,
 * because whether a reference is needed depends on the tender.
 */
import * as z from "zod";
import { codeText, trimmedText, uuid } from "../../fields.ts";
import { MoneySchema, moreThanZero, PositiveMoneySchema } from "./amounts.ts";
import { CrossingSchema } from "./crossings.ts";
import { hasItsReference, optionalText, transferNeedsReference } from "./field-forms.ts";
import { PaymentSchema } from "./payments.ts";
import { TENDER_METHODS } from "./vocabulary.ts";

/**
 * Each allocation is judged alone: "0.00" has the form of money but no digit from 1 to 9, so it
 * fails.
 */
const allocation = z.strictObject({
  documentNumber: trimmedText(1, 64),
  amount: moreThanZero(MoneySchema, "An allocation is more than zero"),
});

/** Money that a customer brings to the counter outside a sale. */
export const CounterPaymentWriteSchema = z
  .strictObject({
    clientId: uuid,
    shiftId: uuid,
    locationCode: codeText,
    kind: z.enum(["on_account", "held"]),
    customerNo: codeText,
    tender: z.enum(TENDER_METHODS),
    amount: PositiveMoneySchema,
    tendered: MoneySchema.nullish(),
    reference: optionalText(64),
    /** The documents that the money is for. */
    allocations: z.array(allocation).max(50).default([]),
    note: optionalText(300),
  })
  .refine(({ tender, reference }) => hasItsReference(tender, reference), transferNeedsReference);
/**
 * This is the type after parsing, so allocations is an array even when the request left it out.
 */
export type CounterPaymentWrite = z.infer<typeof CounterPaymentWriteSchema>;

export const CounterPaymentResultSchema = z.object({
  payment: PaymentSchema,
  crossing: CrossingSchema.nullable(),
});
export type CounterPaymentResult = z.infer<typeof CounterPaymentResultSchema>;
