import * as z from "zod";

/** Amounts travel and are kept as the text they were written in; `foundation/money.ts` computes with them. */
const decimalText = (form: RegExp, message: string) => z.string().regex(form, { message });

/** Refuses an amount of zero. Its form must be tested already, since this only looks for a digit other than 0. */
export const moreThanZero = (amount: z.ZodString, message: string) => amount.regex(/[1-9]/, { message });

const moneyMessage = "An amount is a decimal string with at most two decimals";
export const MoneySchema = decimalText(/^\d{1,12}(?:\.\d{1,2})?$/, moneyMessage);

/** An amount that may be below zero, for balances and differences. */
export const SignedMoneySchema = decimalText(/^-?\d{1,12}(?:\.\d{1,2})?$/, moneyMessage);

export const PositiveMoneySchema = moreThanZero(MoneySchema, "An amount must be more than zero");

export const QtySchema = moreThanZero(
  decimalText(/^\d{1,10}(?:\.\d{1,3})?$/, "A quantity is a decimal string with at most three decimals"),
  "A quantity must be more than zero",
);

/** How many base units one unit holds. */
export const PackSizeSchema = QtySchema;

export const UnitPriceSchema = decimalText(
  /^\d{1,10}(?:\.\d{1,4})?$/,
  "A unit price is a decimal string with at most four decimals",
);

export const TaxRateSchema = decimalText(
  /^(?:0(?:\.\d{1,4})?|1(?:\.0{1,4})?)$/,
  "A tax rate is a fraction such as 0.15",
);
