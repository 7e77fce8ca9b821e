/** Arabic-Indic digits and separators as ASCII; every other character stays. */
export function normalizeDigits(text: string): string {
  return text
    .replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) & 0xf))
    .replace(/\u066B/g, ".")
    .replace(/\u066C/g, ",");
}

const MANY_MARKS = /(\p{M}{30})\p{M}+/gu;

/**
 * Leaves each letter of a long text at most thirty marks, since putting a run of marks in order takes time by the
 * square of its length.
 */
const withFewMarks = (text: string) => (text.length > 1000 ? text.replace(MANY_MARKS, "$1") : text);

/** Writes a letter and its marks as one character where there is such a character (NFC). */
export const composedForm = (text: string): string => withFewMarks(text).normalize("NFC");

const SENTENCE_SIGNS = /[\uFDFA\uFDFB]/g;

/** Keeps only the first thirty of these signs in a long text, since each unfolds into as many as 18 letters. */
function withFewSentenceSigns(text: string): string {
  if (text.length <= 1000) return text;
  let left = 30;
  return text.replace(SENTENCE_SIGNS, (sign) => (left-- > 0 ? sign : " "));
}

/** Like `composedForm`, but also replaces characters that only look different, such as full-width digits (NFKC). */
export const compatibleForm = (text: string): string =>
  withFewSentenceSigns(withFewMarks(text)).normalize("NFKC");

const MARKS_AND_TATWEEL = /[\u064B-\u065F\u0670\u0640\u200E\u200F\uFEFF]/g;
const ALEF_FORMS = /[\u0622\u0623\u0625\u0671]/g;
const NEITHER_LETTER_NOR_NUMBER = /[^\p{L}\p{N}]+/gu;

/**
 * One form for what people write in many: for comparing and searching, not for showing.
 * Digits stay as typed; fold them first where that matters.
 */
export function normalizeArabic(text: string): string {
  return compatibleForm(text)
    .replace(MARKS_AND_TATWEEL, "")
    .replace(ALEF_FORMS, "\u0627")
    .replace(/\u0649/g, "\u064A")
    .replace(/\u0629/g, "\u0647")
    .replace(NEITHER_LETTER_NOR_NUMBER, " ")
    .trim()
    .toLowerCase();
}

/** Without line breaks, and with one space where there were several. */
export const singleSpaced = (text: string): string => text.replace(/\s+/g, " ").trim();

/** The key under which a district is found, with or without the word "district" around its name. */
export function districtKey(text: string | null | undefined): string | null {
  if (!text) return null;
  const key = normalizeArabic(normalizeDigits(text));
  return key.replace(/^حي /, "").replace(/ district$/, "") || null;
}

function digitsOf(text: string): string {
  return normalizeDigits(text).replace(/[^0-9]+/g, "");
}

export function maskMobile(text: string | null | undefined): string {
  if (!text) return "";
  const digits = digitsOf(text);
  return digits.length < 4 ? "***" : "*".repeat(digits.length - 3) + digits.slice(-3);
}

/**
 * "+9665" and eight digits for a Saudi mobile. Anything else, such as two numbers at once, comes back as its digits
 * without the country prefix, so a caller that needs a mobile must test the form. To dial or compare mobiles, pass the
 * result on to `dialableSaudiMobile`: of "+966 050…" it is "050…", which only that reads.
 */
export function normalizeSaudiMobile(text: string | null | undefined): string | null {
  const digits = digitsOf(text ?? "");
  if (!digits) return null;
  const local = digits.replace(/^(?:00966|966|0(?=5))/, "");
  return /^5\d{8}$/.test(local) ? `+966${local}` : local;
}

export function maskEmail(text: string | null | undefined): string {
  if (!text) return "";
  const at = text.lastIndexOf("@");
  return at < 1 ? "***" : `${text.slice(0, Math.min(2, at - 1))}***${text.slice(at)}`;
}
