import * as z from "zod";
import { afterFields, trimmedText } from "../../fields.ts";
import { MoneySchema, QtySchema } from "./amounts.ts";
import { PAYMENT_METHODS } from "./vocabulary.ts";

export const lineNumber = z.int().positive();
export const priceLevel = z.int().min(1).max(4);

/** May be absent, null or blank. */
export const optionalText = (max: number) => trimmedText(0, max).nullish();

/** How a sale is paid and a return refunded. */
export const settlingMethod = z.enum(PAYMENT_METHODS).exclude(["held"]);

/** So much of a line, to hand over or to take back. */
export const lineQuantity = z.strictObject({ lineNo: lineNumber, qty: QtySchema });

export const refund = z.strictObject({ method: settlingMethod, amount: MoneySchema });

/** For `refine`: the bank's statement shows a transfer by its reference. */
export const transferNeedsReference = {
  path: ["reference"],
  message: "A transfer needs its reference",
  ...afterFields,
};

export const hasItsReference = (way: string, reference: string | null | undefined): boolean =>
  way !== "transfer" || Boolean(reference);
