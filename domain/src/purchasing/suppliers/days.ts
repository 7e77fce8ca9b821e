import * as z from "zod";
import { riyadhDateOf } from "../../foundation/riyadh-time.ts";

/** A date that was read from a paper or a chat. A year such as 0224 or 2924 was misread, so it is refused. */
export const documentDate = z.iso.date().regex(/^(?:19|20)/);

export const HOUR_MS = 3_600_000;
export const DAY_MS = 24 * HOUR_MS;

export const addDays = (instant: Date, days: number) => new Date(instant.getTime() + days * DAY_MS);

/** How many days it is from one YYYY-MM-DD to another; negative when `to` is earlier, NaN when one is no day. */
export const daysBetween = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / DAY_MS;

export type DayWindow = { from: string; to: string };

/** The Riyadh days around an instant, both ends included. */
export const daysAround = (instant: Date, before: number, after: number): DayWindow => ({
  from: riyadhDateOf(addDays(instant, -before)),
  to: riyadhDateOf(addDays(instant, after)),
});
