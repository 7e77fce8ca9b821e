import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { foldLetters } from "../quotes/names/prepare-text.ts";

/** One form for the letters of all keyboards and the digits of a name or a number. */
export const foldSpelling = (text: string): string =>
  foldLetters(normalizeArabic(normalizeDigits(text)))
    .replace(/ؤ/g, "و")
    .replace(/ئ/g, "ي");

/** «عبدالله» as «عبد الله», also behind a particle, and "alqahtani" as "al qahtani"; the text is folded. */
export const partNames = (text: string): string =>
  text.replace(/(?<=(?:^| )[ولبفك]?عبد)(?=ال[^ ]{2})|(?<=(?:^| )[ae]l)(?=[^ ]{2})/g, " ");

/** One form for all writings of a name or a number; only separators inside it still count. */
export const foldName = (text: string): string => partNames(foldSpelling(text));
