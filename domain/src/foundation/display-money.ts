import { VAT_RATE } from "./vocabularies.ts";

/** Rounds to halalas, halves away from zero, for display and analytics. Documents compute with exact decimals. */
export function round2(amount: number): number {
  if (!Number.isFinite(amount)) return amount;
  return (Math.sign(amount) * wholeHalalas(Math.abs(amount))) / 100 + 0;
}

/** 1.005 × 100 is 100.49999999999999 in floating point; fifteen digits make it the 100.5 that was meant. */
export function wholeHalalas(amount: number): number {
  return Math.round(Number((amount * 100).toPrecision(15)));
}

export function addVat(amount: number, rate: number = VAT_RATE): number {
  return round2(amount * (1 + rate));
}

export function removeVat(amount: number, rate: number = VAT_RATE): number {
  return round2(amount / (1 + rate));
}

export function vatAmount(amount: number, rate: number = VAT_RATE): number {
  return round2(amount * rate);
}

/**
 * An amount as people read it, with its currency. The locale is "ar" or "en"; callers fold the app's own locales first.
 */
export function formatSar(amount: number, locale: string = "ar"): string {
  // A tiny remainder of a sum that cancels out counts as 0, since it would show as "-0.00".
  const shown = Math.abs(amount) < 0.005 ? 0 : amount;
  return locale === "ar"
    ? `${formatterFor("ar-SA-u-nu-latn").format(shown)} ر.س`
    : `SAR ${formatterFor("en-SA").format(shown)}`;
}

const formatters = new Map<string, Intl.NumberFormat>();

/** Formatters are slow to build on a phone, so each is made once, when first needed. */
function formatterFor(tag: string): Intl.NumberFormat {
  const formatter =
    formatters.get(tag) ?? new Intl.NumberFormat(tag, { minimumFractionDigits: 2, maximumFractionDigits: 2 });
  formatters.set(tag, formatter);
  return formatter;
}
