import { compatibleForm, normalizeDigits } from "../../foundation/text.ts";

const CODE_LIKE = /[A-Za-z0-9]+(?:[-./][A-Za-z0-9]+)*/g;
const FRACTION_OR_DECIMAL = /^\d+(?:[./]\d+)+$/;

/** «220-240» volts, and the "450/750" of a cable. */
const RANGE = /^\d{2,3}0[-/]\d{2,3}0$/;

/** Sizes, ratings and standards that look like a code once their separators are gone. */
const MEASURES = [
  /^(?:\d+(?:MM2$|MM|CM|M|W|WATT|KW|HP|KVA|V|VOLT|A|AH|MAH|L|LTR|ML|KG|G|GM|IN|INCH|K|HZ|BAR|PSI|LM|CC|AWG|BTU|PCS?|FT|MTR|AMP))+$/,
  /^(?:MM|CM|M|W|KW|V|A|AWG|GU|E|MR|PN|SDR|DN|IP|R|RG|G|SS|SUS|AISI|RAL|ISO|EN|BS|DIN|IEC|SASO)\d+$/,
  /^\d+(?:MM2?|CM|M)?X\d+/,
];

/** The makers' model codes in a text, without their separators. */
export function modelCodes(text: string | null | undefined): string[] {
  const words = compatibleForm(normalizeDigits(text ?? "")).match(CODE_LIKE);
  const codes = (words ?? [])
    .filter((word) => (word.length > 6 || !FRACTION_OR_DECIMAL.test(word)) && !RANGE.test(word))
    .map(withoutSeparators)
    .filter(isModelCode);
  return [...new Set(codes)];
}

/** A text without its model codes, since their digits are no sizes. */
export const withoutModelCodes = (text: string): string =>
  text.replace(CODE_LIKE, (word) => (modelCodes(word).length > 0 ? " " : word));

export const withoutSeparators = (code: string): string => code.replace(/[-./]/g, "").toUpperCase();

function isModelCode(code: string): boolean {
  const digits = code.replace(/\D/g, "").length;
  return (
    code.length >= 5 &&
    digits >= 3 &&
    !(digits === code.length && digits < 6) &&
    !MEASURES.some((measure) => measure.test(code))
  );
}
