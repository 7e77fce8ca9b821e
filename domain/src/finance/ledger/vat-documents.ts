import { wholeHalalas } from "../../foundation/display-money.ts";
import { VAT_RATE } from "../../foundation/vocabularies.ts";

export const VAT_SIDES = ["output", "input", "other"] as const;
export type VatSide = (typeof VAT_SIDES)[number];
export const VAT_GROUPS = ["sales", "purchases", "expenses", "journals", "other"] as const;
export type VatGroup = (typeof VAT_GROUPS)[number];
/** Where a document's VAT comes from: the document itself, or its net amount at the rate. */
export const VAT_SOURCES = ["printed", "rate"] as const;
export type VatSource = (typeof VAT_SOURCES)[number];
export const PARTY_VAT_STATUSES = ["valid", "invalid", "none"] as const;
export type PartyVatStatus = (typeof PARTY_VAT_STATUSES)[number];

export interface VatDocType {
  side: VatSide;
  /** -1 for returns, since they count against their group. */
  sign: 1 | -1;
  group: VatGroup;
}

/** The ERP's types of documents with VAT, by number. */
export const ONYX_VAT_DOC_TYPES: Readonly<Record<number, VatDocType & { nameEn: string; nameAr: string }>> = {
  1: { side: "other", sign: 1, group: "journals", nameEn: "Journal", nameAr: "قيد يومية" },
  3: { side: "input", sign: 1, group: "expenses", nameEn: "Payment voucher", nameAr: "سند صرف" },
  4: { side: "output", sign: 1, group: "sales", nameEn: "Sales invoice", nameAr: "فاتورة مبيعات" },
  5: { side: "output", sign: -1, group: "sales", nameEn: "Sales return", nameAr: "مرتجع مبيعات" },
  6: { side: "input", sign: 1, group: "purchases", nameEn: "Purchase invoice", nameAr: "فاتورة مشتريات" },
  7: { side: "input", sign: -1, group: "purchases", nameEn: "Purchase return", nameAr: "مرتجع مشتريات" },
};

export function vatDocTypeOf(type: number | string): VatDocType {
  if (!Object.hasOwn(ONYX_VAT_DOC_TYPES, type)) return { side: "other", sign: 1, group: "other" };
  const { side, sign, group } = ONYX_VAT_DOC_TYPES[Number(type)]!;
  return { side, sign, group };
}

/** How far VAT may be from the rate, in riyals and as a share of the net amount; the larger one counts. */
export const VAT_RATE_TOLERANCE = { amount: 0.05, share: 0.001 } as const;

export function vatOffRate(net: number, vat: number, rate: number = VAT_RATE): boolean {
  const tolerance = Math.max(VAT_RATE_TOLERANCE.amount, Math.abs(net) * VAT_RATE_TOLERANCE.share);
  // Floating point may make a difference of exactly the tolerance a little larger, so a little more is allowed.
  return Math.abs(vat - net * rate) > tolerance + 1e-6;
}

/** The VAT to count for a document: the printed one, unless it can't be right. */
export function documentVat(
  net: number,
  vat: number,
  rate: number = VAT_RATE,
): { vat: number; source: VatSource } {
  return vat !== 0 && vatOffRate(net, vat, rate)
    ? { vat: wholeHalalas(net * rate) / 100, source: "rate" }
    : { vat, source: "printed" };
}

export const SAUDI_VAT_NUMBER = /^3\d{13}3$/;

/**
 * Judges a VAT number as the ERP has it: unlike at the counter, separators and digits of other scripts make it invalid.
 */
export function partyVatStatusOf(vatNumber: string | null | undefined): PartyVatStatus {
  const text = vatNumber?.trim();
  if (!text) return "none";
  return SAUDI_VAT_NUMBER.test(text) ? "valid" : "invalid";
}
