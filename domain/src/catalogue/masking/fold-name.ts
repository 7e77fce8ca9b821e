import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";

/** One form for the letters of all keyboards and the digits of a name or a number. */
export const foldSpelling = (text: string): string =>
  normalizeArabic(normalizeDigits(text))
    .replace(/ؤ/g, "و")
    .replace(/[ئ\u06CC]/g, "ي")
    .replace(/\u06A9/g, "ك")
    .replace(/[\u06C1\u06C3]/g, "ه");

/** «عبدالله» as «عبد الله», also behind a particle; the text is folded. */
export const partNames = (text: string): string => text.replace(/(?<=(?:^| )[ولبفك]?عبد)(?=ال[^ ]{2})/g, " ");

/** One form for all writings of a name or a number; only separators inside it still count. */
export const foldName = (text: string): string => partNames(foldSpelling(text));
