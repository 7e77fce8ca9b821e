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

/** Whether a word is a year from 1900 to 2099. */
export const isYear = (word: string): boolean => /^(?:19|20)\d{2}$/.test(word);
