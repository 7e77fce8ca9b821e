/*
 * Counts calendar days on YYYY-MM-DD text in UTC, and reads instants as Riyadh days.
 */
import { checkedDay } from "../../date-shapes.ts";
import { riyadhDateOf } from "../../foundation/riyadh-time.ts";

const DAY_MS = 86_400_000;

export function addCalendarDays(day: string, days: number): string {
  const shifted = new Date(Date.parse(checkedDay(day)) + days * DAY_MS);
  // Month 13 gets past checkedDay but parses to NaN, and toISOString would throw its own, vaguer
  // error.
  if (Number.isNaN(shifted.getTime())) throw new Error(`Cannot count ${days} days from ${day}`);
  return shifted.toISOString().slice(0, "YYYY-MM-DD".length);
}

/** The Riyadh day of an instant, which may still be text. */
export function riyadhCalendarDay(instant: string | Date): string {
  return riyadhDateOf(new Date(instant));
}
