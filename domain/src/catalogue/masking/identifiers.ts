import { hostPattern, SHORT_LINK_HOSTS } from "../../foundation/settings.ts";

/** Gives the text that stands in place of an identifier. */
type Replace = (kind: IdentifierKind, found: string) => string;
type IdentifierKind = "EMAIL" | "LINK" | "MENTION" | "IBAN" | "VAT" | "PHONE" | "ID";

const DIGIT = "[0-9\u0660-\u0669\u06F0-\u06F9]";
/** A number as ASCII, Arabic and Persian or Urdu keyboards write it. */
const typed = (number: string) =>
  number.replace(/\d/g, (digit) => `[${digit}${String.fromCharCode(0x660 + +digit, 0x6f0 + +digit)}]`);
/** Chat apps write phone numbers with spaces and hyphens that no line breaks at. */
const SEPARATOR = "[ \\t\u00A0\u202F.\u2011-]?";
const digits = (count: number, separator = SEPARATOR) => `(?:${separator}${DIGIT}){${count}}`;
const alone = (number: string) => new RegExp(`(?<!${DIGIT})(?:${number})(?!${DIGIT})`, "g");

export const IBAN = new RegExp(`\\bSA${digits(22)}(?!${DIGIT})`, "gi");
export const VAT_NUMBER = alone(`${typed("3")}${DIGIT}{13}${typed("3")}`);

/** A Saudi number has a known length, so a quantity typed behind it stays; any other takes what it can. */
const SAUDI_ABROAD = `${typed("966")}${SEPARATOR}(?:${typed("0")}${SEPARATOR})?(?!${typed("0")})${DIGIT}${digits(8)}(?!${DIGIT})`;
const ANY_COUNTRY = `${DIGIT}{1,3}${SEPARATOR}(?:${DIGIT}${SEPARATOR}){6,11}${DIGIT}`;
export const INTERNATIONAL_PHONE = alone(`(?:\\+|${typed("00")})(?:${SAUDI_ABROAD}|${ANY_COUNTRY})`);

const MOBILE = `(?:${typed("966")}${SEPARATOR}${typed("0")}?|${typed("0")})${typed("5")}${DIGIT}${digits(7)}`;
/** Without anything in front, shorter groups are sizes or prices: "50 63 75 110", "500.00 75.00". */
const BARE_MOBILE = `${typed("5")}${DIGIT}${digits(7, `(?:${SEPARATOR}(?=${DIGIT}{3}))?`)}`;
const LANDLINE = `${typed("01")}${DIGIT}${digits(7)}`;
export const SAUDI_PHONE = alone(`${MOBILE}|${BARE_MOBILE}|${LANDLINE}`);

/** Short links are often sent without "https://". `run` is what counts as the rest of the link. */
export const shortLink = (run: string) => new RegExp(`\\b${hostPattern(SHORT_LINK_HOSTS)}/${run}`, "gi");

/** An e-mail address inside a link has been replaced by then: its placeholder counts as one character. */
const LINK_CHARACTER = "(?:\\[\\[[A-Z]+_\\d+\\]\\]|[^\\s\\])])";

/** Chat apps put the name of a mentioned contact, spaces included, between two direction marks. */
export const MENTIONED_CONTACT = "\u2068[^@[\\]\u2069]+\u2069";

/** Longer forms first: what one has taken is gone for the next. */
const PATTERNS: readonly [IdentifierKind, RegExp][] = [
  ["LINK", new RegExp(`(?:https?://|www\\.)${LINK_CHARACTER}+`, "gi")],
  ["LINK", shortLink(`${LINK_CHARACTER}*`)],
  ["MENTION", new RegExp(`(?<![\\p{L}\\p{N}._%+-])@(?:${MENTIONED_CONTACT}|[^\\s@[\\]]+)`, "gu")],
  ["IBAN", IBAN],
  ["VAT", VAT_NUMBER],
  ["PHONE", INTERNATIONAL_PHONE],
  ["PHONE", SAUDI_PHONE],
];

const ID_LABEL = "هوي[ةه]|[اإ]قام[ةه]|سجل(?:\\s+(?:ال)?تجاري)?|\\b(?:ID|CR|Iqama)\\b";
/** "رقم الهوية الوطنية", "سجل تجاري رقم", "ID No." */
const LABEL_END = "(?:\\s+(?:ال)?وطني[ةه])?(?:\\s+(?:رقم|no\\.?|number))?\\s*(?:[:：#-]\\s*)?";
const LABELLED_ID = new RegExp(`((?:${ID_LABEL})${LABEL_END})(${DIGIT}{10})(?!${DIGIT})`, "gi");

/** One line with every e-mail address, link, mention, account, tax, phone and labelled ID number replaced. */
export function replaceIdentifiers(line: string, replace: Replace): string {
  const withoutEmails = replaceEmails(line, (address) => replace("EMAIL", address));
  return PATTERNS.reduce(
    (text, [kind, pattern]) => text.replace(pattern, (found) => replace(kind, found)),
    withoutEmails,
  ).replace(LABELLED_ID, (_, label: string, number: string) => label + replace("ID", number));
}

/** Starts from the "@": looking for the part before it first would read a long text again from every letter. */
const EMAIL = /(?=@)(?<=([\p{L}\p{N}._%+-]+))@[\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+/gu;

export function replaceEmails(line: string, replace: (address: string) => string): string {
  let done = 0;
  let text = "";
  for (const { 0: domain, 1: name, index } of line.matchAll(EMAIL)) {
    const start = Math.max(done, index - name!.length);
    if (start === index) continue;
    const end = index + domain.length;
    text += line.slice(done, start) + replace(line.slice(start, end));
    done = end;
  }
  return text + line.slice(done);
}
