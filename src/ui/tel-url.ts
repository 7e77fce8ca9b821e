import { dialableSaudiMobile } from "@tarvo/domain/delivery/links";
import { withoutDirectionMarks } from "@tarvo/domain/direction-marks";
import { foldDigits } from "../i18n/numbers-in-order";

/** The most digits that a phone number can have, anywhere. */
const DIGITS_MAX = 15;
const SAUDI_NUMBER = /^(?:0*9660?|0)[15]\d{8}/;
const SAUDI_LANDLINE = /^(?:0*9660?|0)1\d{8}$/;
const EXTENSION_MAX = 5;

/** The link that dials a number as people write it; of several numbers the first, null if there is none. */
export const telUrl = (phone: string | null | undefined): string | null => telUrls(phone)[0] ?? null;

export function telUrls(phone: string | null | undefined): string[] {
  const text = plainNumber(phone);
  const found = urlsOf(numbersIn(text));
  // A slash may also stand within a number, after the area code.
  const urls = found.length > 0 ? found : urlsOf([text]);
  // No country's code begins with 0.
  return urls.filter((url) => !url.startsWith("tel:+0"));
}

const urlsOf = (parts: string[]) =>
  parts
    .map(firstNumber)
    .filter((digits) => digits !== null)
    .map(urlOf);

function urlOf(dialable: string): string {
  // People write zeros before the country's code, or keep the one that counts only inside the country.
  const digits = dialable.replace(/^0+(?=9660?[15]\d{8}$)|^00/, "").replace(/^9660/, "966");
  // With nothing but a plus in front, landlines and service numbers would ring in other countries.
  if (/^0?1\d{8}$/.test(digits)) return `tel:+966${digits.replace(/^0/, "")}`;
  if (/^(9200\d{5}|800\d{7})$/.test(digits)) return `tel:${digits}`;
  return `tel:+${digits}`;
}

/** A number in the digits that phones dial, without the invisible marks that come along when it is copied. */
export function plainNumber(phone: string | null | undefined): string {
  return withoutDirectionMarks(foldDigits(phone ?? "")).trim();
}

/** Splits at signs that no number holds; a part with too many digits for one number is split at its gaps, too. */
function numbersIn(text: string): string[] {
  return text
    .split(/[^\d\s().-]+/)
    .flatMap((part) => (part.replace(/\D/g, "").length > DIGITS_MAX ? part.split(/[\s-]+/) : part));
}

/**
 * The first number to dial in a part. If the part still holds too many digits, the form of Saudi numbers tells its end.
 */
function firstNumber(text: string): string | null {
  const digits = withoutExtension(text.match(/\d+/g) ?? []);
  return dialableSaudiMobile(digits.length > DIGITS_MAX ? SAUDI_NUMBER.exec(digits)?.[0] : digits);
}

/** The digits of a number that is written in groups. A short group behind a whole landline is its extension. */
function withoutExtension(groups: string[]): string {
  const landline = groups.slice(0, -1).join("");
  const isExtended = SAUDI_LANDLINE.test(landline) && groups.at(-1)!.length <= EXTENSION_MAX;
  return isExtended ? landline : groups.join("");
}
