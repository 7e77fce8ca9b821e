import { normalizeDigits } from "../../foundation/text.ts";
import { daysBetween } from "./days.ts";
import { type ReceiptReading } from "./receipt-reading.ts";
import { DELIVERY_RECEIPT_RULES } from "./receipt-rules.ts";

export const digitsOnly = (text: string | null | undefined) =>
  normalizeDigits(text ?? "").replace(/[^0-9]+/g, "");

/** The digits by which two writings of a document's number are compared; null without any. */
export const documentNumber = (text: string | null | undefined) =>
  digitsOnly(text).replace(/^0+/, "") || null;

const LETTER_FORMS: Readonly<Record<string, string>> = {
  أ: "ا",
  إ: "ا",
  آ: "ا",
  ٱ: "ا",
  ة: "ه",
  ى: "ي",
  ؤ: "و",
  ئ: "ي",
};

const foldLetters = (text: string) =>
  text
    .toLowerCase()
    .replace(/[\u064B-\u065F\u0670\u0640]/g, "")
    .replace(/[أإآٱةىؤئ]/g, (letter) => LETTER_FORMS[letter]!);

/** Words that say what kind of firm it is, not which. */
const STOP_WORDS = new Set(
  ["شركه", "مؤسسه", "مصنع", "co", "company", "est", "llc", "ltd", "ال"].map(foldLetters),
);

/**
 * The words by which a customer's name is recognised, however it was spelled: «عبد الله» and «ابو بكر» are one word
 * each.
 */
export function foldName(text: string | null | undefined): string[] {
  return foldLetters(text ?? "")
    .replace(/(?<!\p{L})(عبد|ابو)\s+/gu, "$1")
    .split(/[^\p{L}\p{N}]+/u)
    .filter((word) => word.length >= 2 && !STOP_WORDS.has(word));
}

/**
 * Whether two names can mean the same customer: most words of the shorter name must be in the other one, too. It only
 * confirms a number that agrees, since many firms are named after people with the same names.
 */
export function sameCustomer(a: string | null | undefined, b: string | null | undefined): boolean {
  const [first, second] = [foldName(a), foldName(b)];
  const [shorter, longer] = second.length < first.length ? [second, first] : [first, second];
  const others = new Set(longer);
  const shared = shorter.filter((word) => others.has(word)).length;
  return shared >= Math.max(1, Math.ceil(0.6 * shorter.length)) && shorter.some((word) => word.length >= 3);
}

/** A delivery note as the ERP exports it. */
export type ErpDeliveryNote = {
  outNo: string | null;
  /** The number of the invoice. */
  billNo: string | null;
  outDate: string | null;
  customerName: string | null;
};

export type ReceiptFacts = Pick<ReceiptReading, "deliveryNoteNo" | "invoiceNo" | "date" | "customerName">;

/**
 * The one delivery note that a signed paper belongs to, else null. Each number on the paper must agree; a single
 * number needs the customer's name beside it.
 */
export function pickNote<Note extends ErpDeliveryNote>(
  reading: ReceiptFacts,
  notes: readonly Note[],
  days: number = DELIVERY_RECEIPT_RULES.matchDays,
): Note | null {
  const noteNo = documentNumber(reading.deliveryNoteNo);
  const invoiceNo = documentNumber(reading.invoiceNo);
  if (noteNo === null && invoiceNo === null) return null;

  const candidates = notes.filter((note) => {
    // A note without a readable date stays a candidate, since its distance is NaN and never above the limit.
    if (reading.date && Math.abs(daysBetween(reading.date, note.outDate ?? "")) > days) return false;
    if (noteNo !== null && documentNumber(note.outNo) !== noteNo) return false;
    if (invoiceNo !== null && !sameBill(documentNumber(note.billNo), invoiceNo)) return false;
    return (noteNo !== null && invoiceNo !== null) || sameCustomer(reading.customerName, note.customerName);
  });
  return candidates.length === 1 ? candidates[0]! : null;
}

/**
 * Whether a paper's invoice number is the ERP's. Papers often print only its end, but fewer than four digits say too
 * little.
 */
const sameBill = (billNo: string | null, invoiceNo: string) =>
  billNo === invoiceNo || (invoiceNo.length >= 4 && billNo !== null && billNo.endsWith(invoiceNo));
