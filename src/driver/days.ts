import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { type TripEvent } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { riyadhMidnight } from "@tarvo/domain/foundation/riyadh-time";
import { shiftDate } from "../i18n/saudi-time";
import { type EventAnswer } from "../services/platform/outcomes";
import { applyPending, settleEvent } from "./overlay";
import { activeTrip } from "./trips";
import { type DriverDay, type DriverDays, type DriverOp } from "./types";

type Day = DriverDay | null | undefined;

export function pendingEvents(ops: readonly DriverOp[]): TripEvent[] {
  return ops.flatMap((op) => (op.kind === "event" ? [op.event] : []));
}

export function waiting(ops: readonly DriverOp[]): { steps: number; photos: number } {
  const steps = ops.filter((op) => op.kind === "event").length;
  return { steps, photos: ops.length - steps };
}

/** The day's trips with the driver's waiting steps laid over them; null for a day that was never loaded. */
export function viewTrips(day: Day, events: readonly TripEvent[]): TripDetail[] | null {
  return day ? day.data.trips.map((trip) => applyPending(trip, events)) : null;
}

export function findTrip(
  days: DriverDays,
  events: readonly TripEvent[],
  tripId: string,
): { trip: TripDetail; date: string } | null {
  const found = dayOfTrip(days, tripId);
  return found && { trip: applyPending(found.trip, events), date: found.date };
}

export function hasMovingTrip(day: Day, events: readonly TripEvent[]): boolean {
  return viewTrips(day, events)?.some((trip) => trip.status === "in_progress") ?? false;
}

export function hasBegunTrip(day: Day, events: readonly TripEvent[]): boolean {
  const begun = ["in_progress", "completed"];
  return viewTrips(day, events)?.some(({ status }) => begun.includes(status)) ?? false;
}

/** When the last trip of a day has begun; epoch ms, and -Infinity for none. */
export function lastStart(date: string, day: Day, events: readonly TripEvent[]): number {
  const starts = (viewTrips(day, events) ?? []).map(({ startedAt }) => Date.parse(startedAt ?? ""));
  // A start after the day's end doesn't count, since a clock that was ahead has probably dated it.
  const end = riyadhMidnight(shiftDate(date, 1)).getTime();
  return Math.max(-Infinity, ...starts.filter((start) => start < end));
}

/** The ids of the trips that are under way, usually one at most. */
export function tripsInProgress(days: DriverDays, events: readonly TripEvent[]): string[] {
  const trips = Object.values(days).flatMap((day) => viewTrips(day, events) ?? []);
  return trips.filter(({ status }) => status === "in_progress").map(({ id }) => id);
}

/** The day that changes with the server's answer to a step; null when no day has the step's trip. */
export function settleDays(
  days: DriverDays,
  event: TripEvent,
  answer: EventAnswer,
): { date: string; day: DriverDay } | null {
  const found = dayOfTrip(days, event.tripId);
  if (!found) return null;
  const { date, day } = found;
  const trips = day.data.trips.map((trip) => settleEvent(trip, event, answer));
  return { date, day: { ...day, data: { ...day.data, trips } } };
}

/** The day that the driver picked on the home screen, and which day it was then. */
export interface HomeDayChoice {
  date: string;
  on: string;
}

/**
 * What counts as chosen while the driver has picked nothing: the day of the trip on which he is, as if picked then, so
 * that he also finds one that goes on over midnight.
 */
export function firstHomeDay(today: string, days: DriverDays, events: readonly TripEvent[]): HomeDayChoice {
  const date = [today, shiftDate(today, -1)].find((one) => hasMovingTrip(days[one], events)) ?? today;
  return { date, on: date };
}

/**
 * The day that the home screen shows. A choice lasts until midnight, and beyond it only while the trip of the
 * chosen day is still under way.
 */
export function selectedHomeDay(home: {
  today: string;
  /** The days that can be chosen. */
  days: readonly string[];
  choice: HomeDayChoice;
  /** The trips of the chosen day, waiting steps included. */
  trips: readonly TripDetail[] | null;
  /** The trip that the driver opened. */
  tripId: string | null;
  now: number;
}): string {
  const { today, days, choice, trips, tripId, now } = home;
  if (!days.includes(choice.date)) return today;
  if (choice.on === today) return choice.date;
  const trip = trips?.find(({ id }) => id === tripId) ?? activeTrip(trips ?? []);
  return trip && isUnderWay(trip, now) ? choice.date : today;
}

function isUnderWay({ status, startedAt }: TripDetail, now: number): boolean {
  const age = now - Date.parse(startedAt ?? "");
  return status === "in_progress" && age >= 0 && age < DRIVER_DUTY.maxMs;
}

function dayOfTrip(days: DriverDays, tripId: string) {
  for (const [date, day] of Object.entries(days)) {
    const trip = day.data.trips.find(({ id }) => id === tripId);
    if (trip) return { date, day, trip };
  }
  return null;
}
