import { type AppLocale, formatLocale } from "../i18n/locales";
import { saudiNoon } from "../i18n/display";

/** "1 March" in the words of the locale; what is no date comes back as it is. */
export function shortDate(date: string, locale: AppLocale): string {
  const noon = saudiNoon(date);
  if (Number.isNaN(noon.getTime())) return date;
  try {
    return new Intl.DateTimeFormat(formatLocale[locale], {
      day: "numeric",
      month: "long",
      // Older Android versions write Saudi dates in the Hijri calendar unless told otherwise.
      calendar: "gregory",
      timeZone: "Asia/Riyadh",
    }).format(noon);
  } catch {
    return date;
  }
}
