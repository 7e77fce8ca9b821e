import { withoutDirectionMarks } from "@tarvo/domain/direction-marks";
import { gregorianFormat } from "../../i18n/gregorian";
import { type AppLocale } from "../../i18n/locales";
import { clockTime } from "../../i18n/saudi-time";

/** A calendar day in words; a text that is no day comes back as it is. */
export function planDate(day: string, locale: AppLocale): string {
  const form = { weekday: "long", day: "numeric", month: "long", year: "numeric" } as const;
  return format(new Date(`${day}T00:00:00Z`), locale, { ...form, timeZone: "UTC" }) ?? day;
}

/** When something of a task happened or is due, in Saudi time. */
export function taskTime(instant: string, locale: AppLocale): string {
  const time = new Date(instant);
  if (Number.isNaN(time.getTime())) return "—";
  const form = { dateStyle: "short", timeStyle: "short" } as const;
  const text = format(time, locale, { ...form, timeZone: "Asia/Riyadh" }) ?? time.toISOString();
  // Without the direction marks that Arabic puts between the numbers, since they would tear the date apart on screen.
  // With a comma between day and hour, since on newer phones only a blank parts them: both would be written as one
  // number, with "ص" beside the day.
  return withoutDirectionMarks(text).replace(/(?<=\d) (?=\d)/, "، ");
}

/** Since when a visit has been going on; `now` is in epoch ms. */
export function visitTiming(startedAt: string, now: number) {
  const minutes = Math.max(0, Math.floor((now - Date.parse(startedAt)) / 60_000));
  return { time: clockTime(startedAt), minutes };
}

function format(instant: Date, locale: AppLocale, form: Intl.DateTimeFormatOptions): string | null {
  try {
    return gregorianFormat(locale, form).format(instant);
  } catch {
    return null;
  }
}
