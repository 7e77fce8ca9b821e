import { dayAndHour, gregorianFormat } from "../../i18n/gregorian";
import { type AppLocale } from "../../i18n/locales";
import { clockTime } from "../../i18n/saudi-time";

/** A calendar day in words; a text that is no day comes back as it is. */
export function planDate(day: string, locale: AppLocale): string {
  const form = { weekday: "long", day: "numeric", month: "long", year: "numeric" } as const;
  try {
    return gregorianFormat(locale, { ...form, timeZone: "UTC" }).format(new Date(`${day}T00:00:00Z`));
  } catch {
    return day;
  }
}

/** When something of a task happened or is due, in Saudi time. */
export function taskTime(instant: string, locale: AppLocale): string {
  const time = new Date(instant);
  if (Number.isNaN(time.getTime())) return "—";
  return dayAndHour(time, locale, { dateStyle: "short", timeZone: "Asia/Riyadh" });
}

/** Since when a visit has been going on; `now` is in epoch ms. */
export function visitTiming(startedAt: string, now: number) {
  const minutes = Math.max(0, Math.floor((now - Date.parse(startedAt)) / 60_000));
  return { time: clockTime(startedAt), minutes };
}
