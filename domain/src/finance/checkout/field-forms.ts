import * as z from "zod";
import { afterFields, trimmedText } from "../../fields.ts";
import { MoneySchema, QtySchema } from "./amounts.ts";
import { PAYMENT_METHODS } from "./vocabulary.ts";

export const lineNumber = z.int().positive();
export const priceLevel = z.int().min(1).max(4);

/** A text that may be absent, null or blank. */
export const optionalText = (max: number) => trimmedText(0, max).nullish();

/** How a sale is paid and a return refunded. */
export const settlingMethod = z.enum(PAYMENT_METHODS).exclude(["held"]);

/** A line, and how much of it is handed over or taken back. */
export const lineQuantity = z.strictObject({ lineNo: lineNumber, qty: QtySchema });

export const refund = z.strictObject({ method: settlingMethod, amount: MoneySchema });

/** For `refine`: a transfer must have its reference, since the bank's statement shows the transfer by it. */
export const transferNeedsReference = {
  path: ["reference"],
  message: "A transfer needs its reference",
  ...afterFields,
};

export const hasItsReference = (way: string, reference: string | null | undefined): boolean =>
  way !== "transfer" || Boolean(reference);
