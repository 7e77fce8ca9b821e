import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { type DriverTrips, type TripDetail } from "@tarvo/domain/delivery/trips";
import { type Statements } from "../../device/database";
import { readTrips } from "../../services/platform/trips-cache";
import { createSqliteKv } from "../../services/sql/key-value";
import { dutyTripDates } from "./cohort";
import { startsBlockedThroughKey, lastDutyTripKey } from "./keys";
import { tripsWithQueuedSteps } from "./queued-trip-steps";

export interface AutomaticStart {
  subject: string;
  trip: string;
  tripStartedAt: number;
  hasDuty: boolean;
  /** Whether the driver began the open duty while on this trip, when the phone didn't know of the trip yet. */
  isBegunOnTrip?: boolean;
  /** When this process loaded the tracking. */
  loadedAt: number;
  now: number;
}

/** Whether a trip may start a duty by itself: never a trip from before the last end, nor one that had a duty. */
export async function canAutoStart(db: Statements, start: AutomaticStart): Promise<boolean> {
  const { subject, trip, tripStartedAt, hasDuty, isBegunOnTrip, loadedAt, now } = start;
  if (isBegunOnTrip) return true;
  if ((await createSqliteKv(db).get(lastDutyTripKey(subject))) === trip) return false;
  const blockedThrough = await readStartsBlockedThrough(db, subject, now);
  return blockedThrough === null ? hasDuty || tripStartedAt >= loadedAt : tripStartedAt > blockedThrough;
}

/** Keeps trips that started up to the time `at` from starting a duty by themselves. */
export async function blockAutomaticStartsThrough(tx: Statements, subject: string, at: number, now: number) {
  const blockedThrough = Math.max(at, (await readStartsBlockedThrough(tx, subject, now)) ?? 0);
  await createSqliteKv(tx).set(startsBlockedThroughKey(subject), String(blockedThrough));
}

/**
 * Trips that started up to this time start no duty by themselves; null if no duty has ended on this phone. An end in
 * the future was stored before the clock was set back and doesn't count, since it would block all trips until then.
 */
export async function readStartsBlockedThrough(
  db: Statements,
  subject: string,
  now: number,
): Promise<number | null> {
  const stored = await createSqliteKv(db).get(startsBlockedThroughKey(subject));
  return stored && Number(stored) <= now ? Number(stored) : null;
}

export interface ActiveTrip {
  id: string;
  /** When the driver left, by the phone's clock. */
  started: number;
}

/**
 * The one trip of today or yesterday that the driver is on. Null when there is none or more than one, and when
 * the answers contradict themselves. `fresh` is an answer that has just arrived.
 */
export async function activeAssignedTrip(
  db: Statements,
  subject: string,
  { now, phoneTime }: { now: number; phoneTime: (recordTime: number) => number },
  fresh?: DriverTrips,
): Promise<ActiveTrip | null> {
  const seen = new Set<string>();
  const candidates: ActiveTrip[] = [];
  // The driver's own steps count, too, since without a network the server learns of a trip's start and end much later.
  const { starts, finishes } = await tripsWithQueuedSteps(db, subject);

  /** Null for a trip that isn't under way, NaN for one that contradicts itself. */
  function startOf({ id, status, startedAt, completedAt }: TripDetail): number | null {
    const own = status === "planned" ? starts.get(id) : undefined;
    // A departure lies in the future if the clock was set back after it.
    if (own !== undefined) return Math.min(phoneTime(own), now);
    if (status !== "in_progress") return null;
    const at = Date.parse(startedAt ?? "");
    return completedAt === null && at <= now ? Math.min(phoneTime(at), now) : NaN;
  }

  for (const date of dutyTripDates(now)) {
    const isFresh = fresh?.date === date;
    const entry = isFresh
      ? { savedAt: now, data: fresh }
      : await readTrips(createSqliteKv(db), subject, date, now);
    if (!entry) continue;
    const { savedAt, data } = entry;
    if (data.date !== date || savedAt > now || data.dispatchDutyRequired === false) return null;
    for (const trip of data.trips) {
      if (trip.date !== date || seen.has(trip.id)) return null;
      seen.add(trip.id);
      const started = trip.publishedAt === null ? null : startOf(trip);
      if (started === null) continue;
      if (Number.isNaN(started)) return null;
      if (started + DRIVER_DUTY.maxMs > now && !finishes.has(trip.id))
        candidates.push({ id: trip.id, started });
    }
  }
  return candidates.length === 1 ? candidates[0]! : null;
}
