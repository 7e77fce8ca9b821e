import { type AppLocale, formatLocale } from "./locales";

/**
 * A formatter of Gregorian dates. The phone's engine heeds "gregory" neither as an option nor in the tag, and
 * older Android versions write dates of the region SA in the Hijri calendar: so Arabic goes without its region.
 */
export function gregorianFormat(locale: AppLocale, form: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  return new Intl.DateTimeFormat(locale === "ar" ? "ar-u-nu-latn" : formatLocale[locale], form);
}
