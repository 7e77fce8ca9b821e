import { gregorianFormat } from "./gregorian";
import { type AppLocale } from "./locales";
import { saudiNoon } from "./saudi-time";

/** The formatters made so far, since a phone takes long to make one and screens need them at every redraw. */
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
  gregorianFormat(locale, { day: "numeric", month: "long", timeZone: "Asia/Riyadh" });
