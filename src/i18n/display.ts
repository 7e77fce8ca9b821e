import {
  displayDistrict,
  displayName as recordName,
  type BilingualRecord,
} from "@tarvo/domain/foundation/names";
import { type AppLocale, sharedLocale } from "./locales";
import { ARABIC_LETTER, foldDigits, island } from "./numbers-in-order";
import { type Translate } from "./translate";

type Text = string | null | undefined;

type Stop = { customerName?: Text; customerNameEn?: Text };

type Site = {
  addressText?: Text;
  address?: { district?: Text; districtEn?: Text; street?: Text; city?: Text } | null;
};

const ONLY_DIGITS = /^\d+$/;

/**
 * Codes, plates, phone numbers, times and amounts, each as a whole; or a run that is already set apart. A word is
 * looked at from its first letter only, since a long text would take seconds if each letter were a start.
 */
const NUMERIC_RUN =
  /\u2066[^\u2066\u2069]*\u2069|(?:(?<![a-z])[a-z]+[-_]?)?[+\u2212-]?\d(?:[a-z\d]|[.,:/_%\u066a\u066b\u066c\u2013-](?=[a-z\d])|[ \u00a0](?=\d))*[%\u066a]?/gi;

/** What the driver screens draw: ASCII digits, and in right-to-left text each number as one island. */
export function driverDisplayText(text: string, isolate: boolean): string {
  const folded = foldDigits(text);
  if (!isolate || !/\d/.test(folded)) return folded;
  return folded.replace(NUMERIC_RUN, island);
}

/** A field as people should read it: trimmed, with ASCII digits, and empty if it holds only a filler zero. */
export function displayField(text: Text): string {
  const field = foldDigits((text ?? "").trim());
  return /^0+$/.test(field) ? "" : field;
}

/** A field that may hold a bare code, which `formatCode` turns into words. */
export function displayName(text: Text, formatCode: (code: string) => string): string {
  const field = displayField(text);
  return ONLY_DIGITS.test(field) ? formatCode(field) : field;
}

/** A place without the number before its name: "12 - Olaya" as "Olaya". */
export function locality(text: Text): string {
  return displayField(text).replace(/^\d+\s*[-\u2013]\s*(?=\p{L})/u, "");
}

/** An address without the filler zero and the number before it: "0, 12 - Al Yasmin, Riyadh" as "Al Yasmin, Riyadh". */
export function writtenAddress(text: Text): string {
  return displayField(text).replace(/^0+\s*[,\u060c]\s*\d+\s*[-\u2013]\s*(?=\p{L})/u, "");
}

export function driverRecordName(record: BilingualRecord, locale: AppLocale): string {
  return recordName(record, sharedLocale(locale));
}

export function customerLabel(stop: Stop | null | undefined, t: Translate, locale: AppLocale = "ar"): string {
  const name = driverRecordName({ name: stop?.customerName, nameEn: stop?.customerNameEn }, locale);
  return displayName(name, (code) => t("driver.customerCode", { code })) || t("driver.stop.noCustomer");
}

/** The address as it was written, else district, street and city. */
export function addressLine(site: Site | null | undefined, locale: AppLocale): string {
  const written = writtenAddress(site?.addressText);
  if (written) return ARABIC_LETTER.test(written) ? arabicCommas(written) : written;
  const address = site?.address ?? {};
  const parts = [
    locality(displayDistrict(address, sharedLocale(locale))),
    displayField(address.street),
    locality(address.city),
  ].filter(Boolean);
  return parts.join(locale === "ar" || parts.some((part) => ARABIC_LETTER.test(part)) ? "، " : ", ");
}

/** Makes every comma an Arabic one, except in a number such as "1,5". */
function arabicCommas(text: string): string {
  return text.replace(/(\d,(?=\d))|, */g, (_comma, inNumber?: string) => inNumber ?? "، ");
}
