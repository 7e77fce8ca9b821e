import { type AppLocale, formatLocale } from "./locales";

/**
 * A formatter of Gregorian dates. Older Android versions write dates of the region SA in the Hijri calendar, and the
 * phone's engine ignores "gregory" both as an option and in the tag, so Arabic is asked for without its region.
 */
export function gregorianFormat(locale: AppLocale, form: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  return new Intl.DateTimeFormat(locale === "ar" ? "ar-u-nu-latn" : formatLocale[locale], form);
}
