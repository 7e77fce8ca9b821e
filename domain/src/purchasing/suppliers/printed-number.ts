import { plainDecimal } from "./plain-decimal.ts";

const PRINTED = /^([0-9]+|[0-9]{1,3}(?:,[0-9]{3})+)(?:\.([0-9]+))?$/;

/**
 * A number as papers print it: "1,234.50". Null for anything else, for more decimals than allowed, and for more
 * digits than a float keeps: no amount is read as another one.
 */
export function parsePrintedNumber(text: string, maxDecimals = Infinity): number | null {
  const parts = PRINTED.exec(text);
  if (!parts) return null;
  const whole = parts[1]!.replaceAll(",", "").replace(/^0+(?=[0-9])/, "");
  const fraction = withoutTrailingZeros(parts[2] ?? "");
  if (fraction.length > maxDecimals) return null;
  const exact = fraction ? `${whole}.${fraction}` : whole;
  const number = Number(exact);
  return plainDecimal(number) === exact ? number : null;
}

/**
 * Cuts trailing zeros in a loop, since a pattern takes minutes over the endless zeros that a model sometimes writes.
 */
function withoutTrailingZeros(digits: string): string {
  let end = digits.length;
  while (digits[end - 1] === "0") end -= 1;
  return digits.slice(0, end);
}
