import { type AppLocale, formatLocale } from "../i18n/locales";
import { saudiNoon } from "../i18n/display";

/** Kept, since screens ask at every redraw and a phone takes long to make one. */
const formatters = new Map<AppLocale, Intl.DateTimeFormat>();

/** "1 March" in the words of the locale; what is no date comes back as it is. */
export function shortDate(date: string, locale: AppLocale): string {
  const noon = saudiNoon(date);
  if (Number.isNaN(noon.getTime())) return date;
  try {
    const formatter = formatters.get(locale) ?? createFormatter(locale);
    formatters.set(locale, formatter);
    return formatter.format(noon);
  } catch {
    return date;
  }
}

const createFormatter = (locale: AppLocale) =>
  new Intl.DateTimeFormat(formatLocale[locale], {
    day: "numeric",
    month: "long",
    // Older Android versions write Saudi dates in the Hijri calendar unless told otherwise.
    calendar: "gregory",
    timeZone: "Asia/Riyadh",
  });
