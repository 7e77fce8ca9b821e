import { gregorianFormat } from "../i18n/gregorian";
import { type AppLocale, formatLocale } from "../i18n/locales";
import { translate } from "../i18n/translate";

const UMM_AL_QURA = "islamic-umalqura";
const timeZone = "Asia/Riyadh";

/** The day of an instant in Saudi Arabia, in both calendars. */
export function bothCalendars(instant: Date, locale: AppLocale): { gregorian: string; hijri: string } {
  const gregorian = gregorianFormat(locale, { dateStyle: "full", timeZone }).format(instant);
  return { gregorian, hijri: ummAlQura(instant, locale) ?? unavailable(locale) };
}

/** Adds a calendar to a language tag: "ar-SA-u-nu-latn" with "gregory" becomes "ar-SA-u-ca-gregory-nu-latn". */
export function withCalendar(tag: string, calendar: string): string {
  return tag.includes("-u-") ? tag.replace("-u-", `-u-ca-${calendar}-`) : `${tag}-u-ca-${calendar}`;
}

/** The date in the Islamic calendar; null on a phone that lacks that calendar, which may silently use another one. */
function ummAlQura(instant: Date, locale: AppLocale): string | null {
  try {
    // Asked for as a whole, since some phones put single parts together in a wrong order.
    const form = { dateStyle: "long", timeZone } as const;
    const format = new Intl.DateTimeFormat(withCalendar(formatLocale[locale], UMM_AL_QURA), form);
    if (format.resolvedOptions().calendar !== UMM_AL_QURA) return null;
    // Names the era in Bengali, since phones write just the word "era" there.
    return format.format(instant).replace("যুগ", "হিজরি");
  } catch (error) {
    if (error instanceof RangeError) return null;
    throw error;
  }
}

function unavailable(locale: AppLocale): string {
  return locale === "ar" || locale === "en" ? translate(locale, "owner.unavailable") : "";
}
