import { round2 } from "../../foundation/display-money.ts";
import { VAT_RATE } from "../../foundation/vocabularies.ts";
import { canMoveBy, type Transitions } from "../../transitions.ts";

export const QUOTATION_STATUSES = ["draft", "sent", "accepted", "declined", "expired", "converted"] as const;
export type QuotationStatus = (typeof QUOTATION_STATUSES)[number];

export const QUOTATION_EDITABLE_STATUSES: readonly QuotationStatus[] = ["draft"];
/** The statuses in which a customer can be given a link to the quotation. */
export const QUOTATION_SHAREABLE_STATUSES: readonly QuotationStatus[] = ["sent", "accepted", "declined"];

/**
 * The formats in which a quotation can be exported. "onyx" has the columns that the ERP imports, "text" is a chat
 * message.
 */
export const QUOTATION_EXPORT_FORMATS = [
  "pdf",
  "xlsx",
  "docx",
  "csv",
  "png",
  "onyx",
  "json",
  "text",
] as const;
export const QUOTATION_EXPORT_LANGUAGES = ["ar", "en", "both"] as const;

export const QUOTATION_VALID_DAYS = 7;
export const SHARE_LINK_DAYS = 30;
export const QUOTATION_LINES_MAX = 100;
/** A share token begins with the mark of the environment that made it. */
export const SHARE_TOKEN_PREFIXES = { sandbox: "t.", main: "r." } as const;
export const QUOTATION_NUMBER_PATTERN = /^Q-\d{4}-\d{5}$/;

/** The note that every quotation carries. */
export const QUOTATION_TERMS = {
  ar: "عرض سعر وليس فاتورة ضريبية",
  en: "A quotation, not a tax invoice",
} as const;

export const QUOTATION_TRANSITIONS: Transitions<QuotationStatus> = {
  draft: ["sent", "expired"],
  sent: ["accepted", "declined", "expired"],
  declined: [],
  accepted: ["converted"],
  expired: [],
  converted: [],
};
export const quotationCanMove = canMoveBy(QUOTATION_TRANSITIONS);

export function quotationNumber(year: number, sequence: number): string {
  return `Q-${year}-${String(sequence).padStart(5, "0")}`;
}

/**
 * The sums of a quotation in riyals. VAT is taken once on the subtotal, so the VAT of the lines may add up to something
 * else.
 */
export function quotationAmounts(
  lines: readonly { qty: number; unitPrice: number }[],
  vatRate: number = VAT_RATE,
) {
  const withVat = (excl: number) => {
    const vatAmount = round2(excl * vatRate);
    return { vatAmount, incl: round2(excl + vatAmount) };
  };
  const amounts = lines.map(({ qty, unitPrice }) => {
    const lineExcl = round2(qty * unitPrice);
    const { vatAmount, incl } = withVat(lineExcl);
    return { lineExcl, vatAmount, lineIncl: incl };
  });
  const subtotalExcl = round2(amounts.reduce((total, { lineExcl }) => total + lineExcl, 0));
  const { vatAmount, incl } = withVat(subtotalExcl);
  return { lines: amounts, subtotalExcl, vatAmount, totalIncl: incl };
}
