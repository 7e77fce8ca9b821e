import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";

/** One form for all writings of a name or a number; only separators inside it still count. */
export const foldName = (text: string): string =>
  normalizeArabic(normalizeDigits(text)).replace(/ؤ/g, "و").replace(/ئ/g, "ي");
