import { toHalalas } from "../../foundation/money.ts";

/** The shortest text that reads back as the same number, without the exponent that `String` may write. */
export function plainDecimal(value: number): string {
  const text = String(value);
  const parts = /^(-?)(\d)(?:\.(\d+))?e([+-]\d+)$/.exec(text);
  if (!parts) return text;
  const [, sign, first, rest = "", exponent] = parts;
  const digits = first + rest;
  const shift = Number(exponent);
  return sign + (shift < 0 ? `0.${"0".repeat(-shift - 1)}${digits}` : digits.padEnd(shift + 1, "0"));
}

/** An amount in halalas; throws for more than two decimals, such as floating point leaves behind sums. */
export const exactHalalas = (amount: number): bigint => toHalalas(plainDecimal(amount));
