import { LABELLED_NAME } from "./form-labels.ts";

const LETTER = "[\u0621-\u064A\u0671-\u06D3]\\p{M}*";
const WORD = `(?:${LETTER}){2,}`;
/** A first name, and a family name where it has its article. */
const NAME = `${WORD}(?:\\s+ال(?:${LETTER}){2,})?`;
const ABU = "[اأ]بو\\s+";

/**
 * "أخ" is also the beginning of "أخضر" (green), so it stands alone; other titles may touch the name. "سيدات" (ladies)
 * is a kind of bathroom, and "م/" is also a metre.
 */
const TITLE =
  "(?:ال)?(?:[اأ]خت?(?=[\\s/])|(?:[اأ]ستاذ|مهندس|ش[يی]خ|س[يی]د(?!ات)|د[كک]تور)(?:[ةهہۃ](?=[\\s/]))?)(?:\\s*/)?" +
  "|(?:د|(?<!\\p{L}\\.)م)[/.](?<!\\p{Nd}\\s*..)(?!\\s*(?:طولي|مربع|مكعب|ساع[ةه]|ثاني[ةه]|دقيق[ةه]))";
/** "And", "for", "with" and "so" are written on the title: "للمهندس" is for the engineer. */
const TITLED = new RegExp(`(?<=(?<![\\p{L}\\p{N}])(?:و?لل|[ولبف])?)(?:${TITLE})\\s*(?:${ABU})?${NAME}`, "gu");
const ENGLISH_TITLED = /\b(?:Mrs?|Ms|Eng|Dr)\.?\s+[A-Z][a-z]+(?:\s+[A-Z][a-z]+)?/g;

const GREETED = new RegExp(
  `((?:^|\\s)(?:يا|معك|معاك|[اأ]خوك|السلام عليكم|هلا|مرحبا|[اأ]هلا)\\s+)(${ABU}${WORD})`,
  "gu",
);
const ONLY_ABU = new RegExp(`^(\\s*)(${ABU}${WORD})(?=\\s*$)`, "u");
const INTRODUCED = new RegExp(`((?:^|\\s)(?:معك|معاك|[اأ]خوك|[اأإ]سم[يی])\\s+)(${NAME})`, "gu");

const PLACEHOLDERS = /\[\[\s*[A-Z]+_\d+\s*\]\]/g;
const hasDigits = (text: string) => /\p{Nd}/u.test(text.replace(PLACEHOLDERS, ""));
/** Finds placeholders, and what is between two of them from its first to its last letter. */
const WORDS = new RegExp(`${PLACEHOLDERS.source}|\\p{L}(?:(?:(?!\\[\\[).)*[\\p{L}\\p{M}])?`, "gu");

/**
 * One line with the people replaced whom a form's label, their title, a greeting or they themselves name. In a line with
 * a quantity "الاسم:" (name) and "معاك" (with you) are followed by goods, not by a person.
 */
export function replaceSpokenNames(line: string, replace: (name: string) => string): string {
  const behind = (_: string, before: string, name: string) => before + replace(name);
  const named = line
    .replace(LABELLED_NAME, (found, label: string, value: string) =>
      hasDigits(value)
        ? found
        : label + value.replace(WORDS, (words) => (words.startsWith("[[") ? words : replace(words))),
    )
    .replace(TITLED, (found) => replace(found.replace(/\s+/g, " ")))
    .replace(ENGLISH_TITLED, replace)
    .replace(GREETED, behind)
    .replace(ONLY_ABU, behind);
  return hasDigits(named) ? named : named.replace(INTRODUCED, behind);
}
