import { withoutDirectionMarks } from "@tarvo/domain/direction-marks";
import { type AppLocale, formatLocale, isRtl } from "./locales";

/**
 * A formatter of Gregorian dates. Older Android versions write dates of the region SA in the Hijri calendar, and the
 * phone's engine ignores "gregory" both as an option and in the tag, so Arabic is asked for without its region.
 */
export function gregorianFormat(locale: AppLocale, form: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  return new Intl.DateTimeFormat(locale === "ar" ? "ar-u-nu-latn" : formatLocale[locale], form);
}

/** A time with its day, in a form that tells how to write the day; the ISO time on a phone that can't write it. */
export function dayAndHour(instant: Date, locale: AppLocale, form: Intl.DateTimeFormatOptions): string {
  try {
    const text = gregorianFormat(locale, { ...form, timeStyle: "short" }).format(instant);
    // Without the direction marks that Arabic puts between the numbers, since they would tear the date apart on screen.
    // With a comma between day and hour, since on some phones only a blank parts them: between Arabic both would be
    // written as one number, with "ص" beside the day.
    return withoutDirectionMarks(text).replace(/(?<=\d) (?=\d)/, isRtl(locale) ? "، " : ", ");
  } catch {
    return instant.toISOString();
  }
}
