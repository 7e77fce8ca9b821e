import { checkedDay } from "../date-shapes.ts";

/** Riyadh keeps UTC+03:00 all year, so no time-zone database is needed. */
export const RIYADH_OFFSET_MS = 3 * 60 * 60 * 1000;
export const RIYADH_TIME_ZONE = "Asia/Riyadh";

/** Code word for a location whose sales documents are still kept in the ERP on the day in question. */
export const LOCATION_ON_ONYX = "location_on_onyx";

/** The business day (YYYY-MM-DD) of an instant. */
export function riyadhDateOf(instant: Date): string {
  return riyadhIso(instant).slice(0, "YYYY-MM-DD".length);
}

// eslint-disable-next-line no-restricted-syntax -- the wall clock is only the default
export function riyadhToday(now: Date = new Date()): string {
  return riyadhDateOf(now);
}

/** The instant at which a business day begins. */
export function riyadhMidnight(day: string): Date {
  return new Date(`${checkedDay(day)}T00:00:00+03:00`);
}

/** Riyadh's local time as YYYY-MM-DDTHH:MM:SS+03:00. */
export function riyadhIso(instant: Date): string {
  const local = new Date(instant.getTime() + RIYADH_OFFSET_MS);
  if (Number.isNaN(local.getTime())) throw new Error("Not a valid date");
  return `${local.toISOString().slice(0, "YYYY-MM-DDTHH:MM:SS".length)}+03:00`;
}

export type LocationSwitch = {
  locationId: string;
  /** The first day on which the platform issues the location's sales documents. */
  switchedOn: string;
};

/** Whether the platform, and no longer the ERP, runs a location's sales documents on a day. */
export function isTarvoRun(
  switches: readonly LocationSwitch[],
  locationId: string,
  day: string | Date,
): boolean {
  const asked = typeof day === "string" ? checkedDay(day) : riyadhDateOf(day);
  return switches.some((change) => change.locationId === locationId && change.switchedOn <= asked);
}
