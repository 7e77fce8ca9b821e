import { clockTime } from "../../i18n/display";
import { type AppLocale, formatLocale } from "../../i18n/locales";
import { withCalendar } from "../../ui/format";

const GREGORIAN = "gregory";

/** A calendar day in words; what is no day comes back as it is. */
export function planDate(day: string, locale: AppLocale): string {
  const form = { weekday: "long", day: "numeric", month: "long", year: "numeric" } as const;
  return formatGregorian(new Date(`${day}T00:00:00Z`), locale, { ...form, timeZone: "UTC" }) ?? day;
}

/** When something of a task happened or is due, in Saudi time. */
export function taskTime(instant: string, locale: AppLocale): string {
  const time = new Date(instant);
  if (Number.isNaN(time.getTime())) return "—";
  const form = { dateStyle: "short", timeStyle: "short" } as const;
  const text = formatGregorian(time, locale, { ...form, timeZone: "Asia/Riyadh" }) ?? time.toISOString();
  // Arabic puts direction marks between the numbers, which would tear the date apart on screen.
  return text.replace(/[\u200e\u200f]/g, "");
}

/** Since when a visit has been going on; `now` is in epoch ms. */
export function visitTiming(startedAt: string, now: number, locale: AppLocale) {
  const minutes = Math.max(0, Math.floor((now - Date.parse(startedAt)) / 60_000));
  return { time: clockTime(startedAt, locale), minutes };
}

/** Asked for by name, since some tags bring another calendar along; some phones know it only in the tag. */
function formatGregorian(instant: Date, locale: AppLocale, form: Intl.DateTimeFormatOptions): string | null {
  const tag = formatLocale[locale];
  return (
    format(instant, tag, { ...form, calendar: GREGORIAN }) ??
    format(instant, withCalendar(tag, GREGORIAN), form)
  );
}

function format(instant: Date, tag: string, form: Intl.DateTimeFormatOptions): string | null {
  try {
    return new Intl.DateTimeFormat(tag, form).format(instant);
  } catch {
    return null;
  }
}
