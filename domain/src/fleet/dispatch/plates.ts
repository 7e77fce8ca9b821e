import { normalizeNoticeText } from "./notice-text.ts";

/** The letters that a Saudi plate may carry. */
export const PLATE_LETTERS = [
  "ا",
  "ب",
  "ح",
  "د",
  "ر",
  "س",
  "ص",
  "ط",
  "ع",
  "ق",
  "ك",
  "ل",
  "م",
  "ن",
  "ه",
  "و",
  "ى",
] as const;

const LETTERS = new RegExp(`^[${PLATE_LETTERS.join("")}]{1,3}$`);
const ONE_NUMBER = /^(\D*)(\d{1,4})(\D*)$/;

/**
 * The one form in which plates are compared: Arabic letters, then the number without leading zeros. A plate in Latin
 * letters gives null.
 */
export function normalizePlate(text: string): string | null {
  const parts = ONE_NUMBER.exec(normalizeNoticeText(text).replace(/[\s\-_.|/]/g, ""));
  if (!parts) return null;
  const [, before = "", number, after = ""] = parts;
  const letters = (before + after).replace(/[أإآ]/g, "ا").replace(/ي/g, "ى").replace(/ة/g, "ه");
  return LETTERS.test(letters) ? letters + Number(number) : null;
}

/** As it stands on the vehicle: «ا ب ح 1234». */
export function formatPlate(plate: string): string {
  const number = /(?<!\d)\d*$/.exec(plate)![0];
  const letters = [...plate.slice(0, plate.length - number.length)];
  return [...letters, number].join(" ").trim();
}
