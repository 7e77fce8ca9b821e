import { maskIdentifiers } from "../catalogue/masking/vault.ts";
import { foldLetters } from "../catalogue/quotes/names/prepare-text.ts";
import { afterFields, trimmedText } from "../fields.ts";
import { normalizeArabic } from "../foundation/text.ts";

const PRIVATE = new RegExp(
  [
    "@",
    // A long number, however it is broken up.
    String.raw`(?:\p{Nd}[ \t().-]*){7}`,
    "password|passcode",
    "(?:api|secret)[_ -]?key|recovery[_ -]?code",
    // Not inside a name such as Al-Shaibani.
    "(?<![a-z])iban(?![a-z])",
    // Keys of AI and cloud services; not inside a word such as "Helpdesk-…".
    String.raw`(?<![a-z0-9])sk-(?:(?:proj|ant)-)?[a-z0-9_-]{12}`,
    "AKIA[a-z0-9]{16}",
  ].join("|"),
  "iu",
);

/** The words for identity number, password and recovery code, spelt as in folded texts. */
const PRIVATE_PHRASES = /رقم الهويه|كلمه المرور|رمز الاسترداد/;

/** Whether a text about somebody's work holds contact numbers, identifiers or credentials. */
export function hasPrivateWorkDetails(text: string): boolean {
  return (
    PRIVATE.test(text) ||
    PRIVATE_PHRASES.test(normalizeArabic(foldLetters(text))) ||
    Object.keys(maskIdentifiers(text).vault.stats()).length > 0
  );
}

/** A text that is refused with `message` when it holds private details. */
export const workText = (min: number, max: number, message: string) =>
  trimmedText(min, max).refine((text) => !hasPrivateWorkDetails(text), { ...afterFields, message });
