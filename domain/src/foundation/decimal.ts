/** Decimal texts as integers at a fixed number of decimals: "12.5" at scale 2 is 1250n. */

const DECIMAL = /^([+-]?)([0-9]+)(?:\.([0-9]+))?$/;

export function isDecimalString(value: unknown, scale: number): boolean {
  const parts = typeof value === "string" ? DECIMAL.exec(value.trim()) : null;
  return parts !== null && (parts[3] ?? "").length <= scale;
}

/** Refuses a text with more decimals than the scale: nothing is rounded on the way in. */
export function parseDecimal(text: string, scale: number): bigint {
  const parts = typeof text === "string" ? DECIMAL.exec(text.trim()) : null;
  if (!parts) throw new Error(`Not a decimal number: ${asJson(text)}`);
  const [, sign, whole, fraction = ""] = parts;
  if (fraction.length > scale) throw new Error(`${asJson(text)} has more than ${scale} decimals`);
  const value = BigInt(whole + fraction.padEnd(scale, "0"));
  return sign === "-" ? -value : value;
}

export function formatDecimal(value: bigint, scale: number): string {
  const digits = String(value < 0n ? -value : value).padStart(scale + 1, "0");
  const point = digits.length - scale;
  const sign = value < 0n ? "-" : "";
  return sign + digits.slice(0, point) + (scale > 0 ? `.${digits.slice(point)}` : "");
}

/** The nearest integer to the quotient, halves away from zero. */
export function divRoundHalfUp(numerator: bigint, divisor: bigint): bigint {
  if (divisor <= 0n) throw new Error("divRoundHalfUp needs a positive divisor");
  const size = numerator < 0n ? -numerator : numerator;
  const quotient = (2n * size + divisor) / (2n * divisor);
  return numerator < 0n ? -quotient : quotient;
}

function asJson(value: unknown): string {
  return typeof value === "bigint" ? String(value) : (JSON.stringify(value) ?? "null");
}
