import { riyadhDateOf, riyadhIso, RIYADH_OFFSET_MS } from "@tarvo/domain/foundation/riyadh-time";

const DAY_MS = 24 * 3_600_000;

/** The Saudi day (YYYY-MM-DD) of an instant. */
export function saudiToday(now: number): string {
  return riyadhDateOf(new Date(now));
}

export function shiftDate(day: string, days: number): string {
  return new Date(Date.parse(`${day}T00:00:00Z`) + days * DAY_MS).toISOString().slice(0, 10);
}

/** Yesterday, today and tomorrow. */
export function driverDays(now: number): [string, string, string] {
  const today = saudiToday(now);
  return [shiftDate(today, -1), today, shiftDate(today, 1)];
}

/** 12:00 Saudi time; an invalid instant for what is no day. */
export function saudiNoon(day: string): Date {
  return new Date(`${day}T09:00:00Z`);
}

/** HH:MM in Saudi time, in Latin digits for every locale; "" for what is no time. */
export function clockTime(time: number | string | Date): string {
  const instant = new Date(time);
  return Number.isNaN(instant.getTime()) ? "" : riyadhIso(instant).slice(11, 16);
}

/** Riyadh's date and time, or its time alone; a dash for what is no time. */
export function riyadhTimestamp(ms: number, mode: "dateTime" | "time" = "dateTime"): string {
  const local = new Date(ms + RIYADH_OFFSET_MS);
  if (Number.isNaN(local.getTime())) return "—";
  const [date, time = ""] = local.toISOString().split("T");
  const shortTime = time.slice(0, "HH:MM:SS".length);
  return mode === "time" ? shortTime : `${date} ${shortTime}`;
}

/** Whole seconds left, never 0 while any time is left. */
export function secondsLeft(until: number, now: number): number {
  return Math.max(0, Math.ceil((until - now) / 1000));
}
