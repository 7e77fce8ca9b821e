import {
  displayDistrict,
  displayName as recordName,
  type BilingualRecord,
} from "@tarvo/domain/foundation/names";
import { type AppLocale, sharedLocale } from "./locales";
import { type Translate } from "./translate";

type Text = string | null | undefined;

type Stop = { customerName?: Text; customerNameEn?: Text };

type Site = {
  addressText?: Text;
  address?: { district?: Text; districtEn?: Text; street?: Text; city?: Text } | null;
};

const NATIVE_DIGITS = "٠١٢٣٤٥٦٧٨٩۰۱۲۳۴۵۶۷۸۹০১২৩৪৫৬৭৮৯";
const ARABIC_LETTER = /[\u0620-\u063f\u0641-\u064a\u066e\u066f\u0671-\u06d3]/;
const ONLY_DIGITS = /^\d+$/;

/**
 * Codes, plates, phone numbers, times and amounts, each as a whole; or a run that is already set apart. A word is
 * looked at from its first letter only: from each of them, a long text would take seconds.
 */
const NUMERIC_RUN =
  /\u2066[^\u2066\u2069]*\u2069|(?:(?<![a-z])[a-z]+[-_]?)?[+\u2212-]?\d(?:[a-z\d]|[.,:/_%\u066a\u066b\u066c\u2013-](?=[a-z\d])|[ \u00a0](?=\d))*[%\u066a]?/gi;

/** People group a phone number as they like. */
const GAP = String.raw`[ \u00a0/\u2013-]{0,3}`;

/** How a phone number begins and how many digits follow, which alone tells where it ends: "050 123 4567 25 bags". */
const PHONES = [
  // "(011) 443 2194" and "+966 (11) 443 2194".
  [String.raw`(?:(?:\+|00)\d+ ?\(|\(0)\d+\)`, "{7,9}?"],
  [String.raw`(?:(?:\+|00) ?)?966(?:${GAP}0)?`, "{9}"],
  // No date with a number after it: "05-12-2026 50".
  [String.raw`(?!\d\d ?[/-] ?\d\d? ?[/-])0(?=5|1[1-7])`, "{9}"],
  ["92 ?0 ?0", "{5}"],
  ["800", "{7}"],
  // Of other countries.
  [String.raw`(?:\+|00)`, "{11,13}?"],
];
const PHONE = `(?:${PHONES.map(([start, more]) => `${start}(?:${GAP}\\d)${more}`).join("|")})(?!\\d)`;

/** As in «1 1/2 بوصة». */
const WHOLE_BEFORE_FRACTION = String.raw`[1-9][ \u00a0](?=[1357]/[248](?![\d/]))`;

/** A phone number or one without blanks, with what is joined to it; or a run that is already set apart. */
const NUMBER = String.raw`\u2066[^\u2066\u2069]*\u2069|(?:[\u2212-]?${PHONE}|${WHOLE_BEFORE_FRACTION}|[+\u2212-]?\d)(?:[a-z\d]|[.,:/_%\u066a\u066b\u066c\u2013-](?:${PHONE}|(?=[a-z\d])))*[%\u066a]?`;

/**
 * Latin words and signs such as ø, with all that follows them, which keep its order by themselves; a plus between
 * numbers; or a number.
 */
const LATIN_OR_NUMBER = new RegExp(
  String.raw`(\d*[a-zø\u0370-\u03ff][ -~]*|(?<=[\d%\u066a])\+(?=\d))|${NUMBER}`,
  "gi",
);

/** Arabic-Indic, Urdu and Bengali digits as ASCII digits. */
export function foldDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9\u09e6-\u09ef]/g, (digit) =>
    String(NATIVE_DIGITS.indexOf(digit) % 10),
  );
}

/** What the driver screens draw: ASCII digits, and in right-to-left text each number as one island. */
export function driverDisplayText(text: string, isolate: boolean): string {
  const folded = foldDigits(text);
  if (!isolate || !/\d/.test(folded)) return folded;
  return folded.replace(NUMERIC_RUN, island);
}

/** What somebody wrote, with ASCII digits: Arabic in it doesn't turn the groups of a number around. */
export function numbersInOrder(text: string): string {
  const folded = foldDigits(text);
  if (!ARABIC_LETTER.test(folded)) return folded;
  return folded.replace(LATIN_OR_NUMBER, (run, kept?: string) => kept ?? island(run));
}

function island(run: string): string {
  return run.startsWith("\u2066") ? run : `\u2066${run}\u2069`;
}

/** A field as people should read it: trimmed, ASCII digits, and nothing where only a filler zero stands. */
export function displayField(text: Text): string {
  const field = foldDigits((text ?? "").trim());
  return /^0+$/.test(field) ? "" : field;
}

/** A field that may hold a bare code, which `formatCode` turns into words. */
export function displayName(text: Text, formatCode: (code: string) => string): string {
  const field = displayField(text);
  return ONLY_DIGITS.test(field) ? formatCode(field) : field;
}

/** "12 - Olaya" as "Olaya". */
export function locality(text: Text): string {
  return displayField(text).replace(/^\d+\s*[-\u2013]\s*(?=\p{L})/u, "");
}

/** "0, 12 - Al Yasmin, Riyadh" as "Al Yasmin, Riyadh". */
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

/** Every comma but that of a number, as in "1,5". */
function arabicCommas(text: string): string {
  return text.replace(/(\d,(?=\d))|, */g, (_comma, inNumber?: string) => inNumber ?? "، ");
}
