import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { memoized } from "../../memo.ts";

/** The form in which the words of a ledger line are compared; "2024م" reads as the year that it is. */
export const foldNarrative = (text: string): string =>
  normalizeArabic(normalizeDigits(text)).replace(/(?<=\d{4})م(?= |$)/g, "");

export const foldWord = memoized(foldNarrative);

const MONTH_NAMES = [
  "يناير",
  "فبراير",
  "مارس",
  "ابريل",
  "مايو",
  "يونيو",
  "يوليو",
  "اغسطس",
  "سبتمبر",
  "اكتوبر",
  "نوفمبر",
  "ديسمبر",
];

/** 1 for January to 12; 0 for a word that names no month. */
export const monthNamed = (word: string): number => MONTH_NAMES.indexOf(word) + 1;

/**
 * Whether a word is a year that an entry may be about: at most ten years before its own, and one after. Other numbers are
 * amounts, such as «2000 ريال» in an entry of 2026.
 */
export function isYear(word: string, entryDate: string): boolean {
  const yearsAgo = Number(entryDate.slice(0, 4)) - Number(word);
  return /^\d{4}$/.test(word) && yearsAgo >= -1 && yearsAgo <= 10;
}
