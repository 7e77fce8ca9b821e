import { dialableSaudiMobile } from "@tarvo/domain/delivery/links";

/** The link that dials a number as people write it; null when it is none. */
export function telUrl(phone: string | null | undefined): string | null {
  // People write a number from abroad with 00, or keep the zero that counts only inside the country.
  const digits = dialableSaudiMobile(phone)?.replace(/^00/, "").replace(/^9660/, "966");
  if (!digits) return null;
  // With nothing but a plus in front, landlines and service numbers would ring in other countries.
  if (/^01\d{8}$/.test(digits)) return `tel:+966${digits.slice(1)}`;
  if (/^(9200\d{5}|800\d{7})$/.test(digits)) return `tel:${digits}`;
  return `tel:+${digits}`;
}
