import { DIRECTION_MARK } from "../../direction-marks.ts";

const DIGIT = "[0-9\u0660-\u0669\u06F0-\u06F9]";
/** A number as ASCII, Arabic and Persian or Urdu keyboards write it. */
const typed = (number: string) =>
  number.replace(/\d/g, (digit) => `[${digit}${String.fromCharCode(0x660 + +digit, 0x6f0 + +digit)}]`);
const alone = (number: string) => `(?<!${DIGIT})(?:${number})(?!${DIGIT})`;
/** An invisible mark that copied numbers carry: of their direction, of line breaks or of joined letters. */
const MARK = `(?:${DIRECTION_MARK}|[\u00AD\u200B-\u200D\u2060\uFEFF])`;
/** A digit of a number that is written without gaps; such a mark may stand before it. */
const NEXT_DIGIT = `(?:${MARK}?${DIGIT})`;
/** Spaces of all widths, and the sign for minus that web pages put in place of a hyphen. */
const SPACE_OR_MINUS = " \u00A0\u2000-\u200A\u202F\u2212";
/** What may be between two digits of a phone number; chat apps put hyphens there at which no line breaks. */
const SEPARATOR = `(?:[${SPACE_OR_MINUS}.\u2011-]|${MARK})?`;

export const IBAN = new RegExp(`\\bSA(?:(?:\\t|${SEPARATOR})${DIGIT}){22}(?!${DIGIT})`, "gi");
export const VAT_NUMBER = new RegExp(alone(`${typed("3")}${NEXT_DIGIT}{13}${MARK}?${typed("3")}`), "g");

/**
 * Up to three signs between groups of a phone number, as in "(050) 123 - 4567". They count only before a group of three
 * digits or more, since "0.055 / 0.075 / 0.10" are sizes.
 */
const GAP = `(?:${MARK}*[${SPACE_OR_MINUS}./()_\u2010-\u2014-]){0,3}${MARK}*`;
const digits = (count: number) => `(?:(?:${SEPARATOR}|${GAP}(?=${DIGIT}{3}))${DIGIT}){${count}}`;

const PREFIX = `(?:\\+|${typed("00")})`;
const SAUDI_CODE = `${typed("966")}${GAP}(?:${typed("0")}${GAP})?`;
/**
 * A Saudi number with its country code. Its length is known, so a quantity typed behind it stays; a number of another
 * country takes every digit that may belong to it.
 */
const SAUDI_ABROAD = `${SAUDI_CODE}(?!${typed("0")})${DIGIT}${digits(8)}(?!${DIGIT})`;
const ANY_COUNTRY = `${DIGIT}{1,3}${SEPARATOR}(?:${DIGIT}${SEPARATOR}){6,11}${DIGIT}`;

/**
 * The 5 of a mobile number. A separator may follow it in "05-1234-5678", but not in a price and sizes such as "12.05
 * 1200 2400".
 */
const FIVE = `${typed("5")}(?:(?<!${DIGIT}[.\u066B]${DIGIT}{2})${SEPARATOR}(?=${DIGIT}{4}${SEPARATOR}${DIGIT}{4}))?`;
/** A Saudi phone number. Behind the country code or the 0, mobiles begin with 5 and landlines with 1. */
const PHONE = `(?:${PREFIX}?${SAUDI_CODE}|${typed("0")})(?:${FIVE}|${typed("1")})${DIGIT}${digits(7)}`;
/** "500 055 123 4567" begins with a quantity, "512345 055 123 4567" with the number of an order. */
const NUMBER_AND_PHONE = `(?:${DIGIT}{3}){1,2}${SEPARATOR}${alone(PHONE)}`;
/** Without anything in front, shorter groups are sizes or prices: "50 63 75 110", "500.00 75.00". */
const BARE_START = `(?!${NUMBER_AND_PHONE})${typed("5")}${DIGIT}`;
const BARE_MOBILE = `${BARE_START}(?:(?:${SEPARATOR}(?=${DIGIT}{3}))?${DIGIT}){7}`;

const BLANK = `(?:\\s|${DIRECTION_MARK})`;
/**
 * The start of a phone number such as "055-123-4567" or "055 1234567". Three groups with spaces don't count, since
 * "1,050 120 6000" may be an amount and sizes.
 */
const JOINED_START = `(?!${DIGIT}{3}${BLANK}+${DIGIT}{3,4}${BLANK}+${DIGIT})${typed("0(?:1|5)")}${DIGIT}`;
const JOINED_PHONE = `${JOINED_START}(?:(?:${GAP}(?=${DIGIT}{3}))?${DIGIT}){7}(?!${DIGIT})`;
const THOUSANDS = `[,\u066C](?!${JOINED_PHONE})${DIGIT}{3}`;
/**
 * An amount such as "1,000" or "0.055" is read whole, so that no phone begins within "1,000 12.00 12000.00" or "0.055
 * 2000 110". In "12.50,055" the comma ends the price.
 */
const AMOUNT = alone(
  `(?<!${DIGIT}[.\u066B])${DIGIT}{1,3}(?:${THOUSANDS})+|${typed("0")}[.\u066B]${DIGIT}{1,4}`,
);

function phoneReplacer(written: string) {
  const pattern = new RegExp(`(${alone(written)})|${AMOUNT}`, "g");
  return (text: string, replace: (phone: string) => string): string =>
    text.replace(pattern, (found, phone?: string) => (phone ? replace(phone) : found));
}
const replacePhonesAbroad = phoneReplacer(`${PREFIX}(?:${SAUDI_ABROAD}|${ANY_COUNTRY})`);
export const replaceSaudiPhones = phoneReplacer(`${PHONE}|${BARE_MOBILE}`);

/** Phone numbers of other countries have many forms, so they are found by the label in front of them. */
const LABELLED_PHONE = new RegExp(
  `(?=${DIGIT})(?<=(?<!\\p{L})(?:ال)?(?:جوال|هاتف|تل[يی]?فون|واتس(?:[اآ]ب)?|phone|mobile|tel|whatsapp)[يىی]?[^\\p{L}\\p{N}]{0,5})${NEXT_DIGIT}{8,15}(?!${DIGIT})`,
  "giu",
);

export const replacePhones = (text: string, replace: (phone: string) => string): string =>
  replaceSaudiPhones(replacePhonesAbroad(text, replace), replace).replace(LABELLED_PHONE, replace);

/** The rest of a label, as in «هويتي» for «هوية», up to three words, and signs: "C.R. No:", «هويتي الوطنية رقم (». */
const BEHIND_LABEL = "\\p{L}*\\.?(?:\\s+\\p{L}+){0,3}[^\\p{L}\\p{N}]*";
const labelled = (label: string, number: string) =>
  new RegExp(`(?=(${alone(number)}))(?<=(?:${label})${BEHIND_LABEL})\\1`, "giu");

/** Accounts, and cards, whose digits are often written in groups of four. */
export const ACCOUNT_NUMBER = labelled(
  "حساب|بطاق|[اآإ][يی]بان|account|a/c|iban|\\bcard\\b",
  `${NEXT_DIGIT}{10,22}|${DIGIT}{4}(?:${SEPARATOR}${DIGIT}{4}){3}`,
);
/** Identity cards, residence permits and commercial registers. «تهوية» is no «هوية», but ventilation. */
export const LABELLED_ID = labelled(
  "(?<!ت)[هہ]و[يی][ةهہۃت]|[اإ]قام[ةهہۃت]|سجل|موحد|(?<!\\p{L})و?س[.\\s]{1,2}[تج]|\\b(?:ID|C\\.?R|Iqama)\\b",
  `${NEXT_DIGIT}{10}`,
);
