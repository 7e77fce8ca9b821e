import { type NotePart, notePartsOf } from "./note-parts";

const NATIVE_DIGITS = "٠١٢٣٤٥٦٧٨٩۰۱۲۳۴۵۶۷۸۹০১২৩৪৫৬৭৮৯";

export const ARABIC_LETTER = /[\u0620-\u063f\u0641-\u064a\u066e\u066f\u0671-\u06d3]/;

/** Arabic-Indic, Urdu and Bengali digits as ASCII digits. */
export function foldDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9\u09e6-\u09ef]/g, (digit) =>
    String(NATIVE_DIGITS.indexOf(digit) % 10),
  );
}

/** Sets a text apart so that it reads from left to right between Arabic, unless that is done already. */
export function island(run: string): string {
  return run.startsWith("\u2066") ? run : `\u2066${run}\u2069`;
}

/**
 * What somebody wrote, with ASCII digits and each number set apart, since Arabic letters would otherwise reverse the
 * order of a number's groups.
 */
export function numbersInOrder(text: string): string {
  const folded = foldDigits(text);
  if (!ARABIC_LETTER.test(folded)) return folded;
  const { parts, rest } = notePartsOf(folded);
  return parts.map((part, i) => part.gap + withMarks(part, parts[i - 1], parts[i + 1])).join("") + rest;
}

const LEFT_TO_RIGHT = "\u200e";

/** Arabic, a comma or a bar: a number behind one of them doesn't belong to the Latin word before. */
const PARTING = /[,;|~\u0600-\u06ff]/;

function withMarks({ kind, gap, text }: NotePart, before?: NotePart, behind?: NotePart): string {
  if (kind !== "number") return /^\d/.test(text) ? LEFT_TO_RIGHT + text : text;
  // A Latin word keeps the number behind it in order, as in "Gate 3".
  const isNamed = before?.kind === "word" && !PARTING.test(gap);
  // Between Arabic, a code that begins with a letter stays in order without marks, which would be copied with it.
  const isLoneCode =
    /^[a-z]/i.test(text) &&
    ARABIC_LETTER.test(gap) &&
    (behind?.kind !== "number" || ARABIC_LETTER.test(behind.gap));
  if (!isNamed && !isLoneCode) return island(text);
  return /[a-z\d]$/i.test(text) ? text : text + LEFT_TO_RIGHT;
}
