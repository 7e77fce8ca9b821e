import { type TripSummary } from "@tarvo/domain/delivery/trips";
import { TRIP_TRACKING_MAX_MS } from "@tarvo/domain/delivery/vocabulary";
import { z } from "zod";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { readRecord } from "../../services/sql/stored-record";
import { GRANT_KEY } from "./keys";

/**
 * What allows this phone to record positions; there is at most one. With a `dutyId` it serves a duty shift,
 * else one trip.
 */
const TrackingGrantSchema = z.object({
  subject: z.string(),
  /** The trip's id, or the duty's own while the duty has no trip. */
  tripId: z.string(),
  tripDate: z.string(),
  optedInAt: z.number(),
  expiresAt: z.number(),
  /** The trip position that was kept last. */
  last: z
    .object({
      recordedAt: z.number(),
      lat: z.number(),
      lng: z.number(),
      accuracyMeters: z.number().nullable(),
    })
    .nullable(),
  /** New with every grant, which records only while the secure store holds the same id. */
  consentId: z.string().optional(),
  /** The texts of the notification that shows while the phone records. */
  serviceNotice: z.object({ notificationTitle: z.string(), notificationBody: z.string() }).optional(),
  /** Whether the driver is known to share trip by trip. */
  legacyLocationOnly: z.boolean().optional(),
  /** Whether the positions may show on the office's screen as well. */
  officeWallVersion: z.literal(1).optional(),
  dutyId: z.string().optional(),
  /** Whether the drive is watched for harsh moments and crashes. */
  safetyVersion: z.literal(1).optional(),
});
export type TrackingGrant = z.infer<typeof TrackingGrantSchema>;
export type ServiceNotice = NonNullable<TrackingGrant["serviceNotice"]>;

/** Names grants by driver, by trip or by both; an empty one names every grant. */
export interface GrantFilter {
  subject?: string | undefined;
  tripId?: string | undefined;
}

export function matches(filter: GrantFilter, grant: GrantFilter): boolean {
  return (
    (filter.subject === undefined || filter.subject === grant.subject) &&
    (filter.tripId === undefined || filter.tripId === grant.tripId)
  );
}

export type TrackedTrip = Pick<TripSummary, "id" | "date" | "status" | "publishedAt" | "startedAt">;

/** A grant for a trip that is under way and not older than sharing may last; null for any other. */
export function newTrackingGrant(
  subject: string,
  trip: TrackedTrip,
  optedInAt: number,
): TrackingGrant | null {
  const started = Date.parse(trip.startedAt ?? "");
  const expiresAt = started + TRIP_TRACKING_MAX_MS;
  const isUnderWay = trip.status === "in_progress" && trip.publishedAt !== null;
  if (!subject || !isUnderWay || !(started <= optedInAt && optedInAt < expiresAt)) return null;
  return { subject, tripId: trip.id, tripDate: trip.date, optedInAt, expiresAt, last: null };
}

export function parseGrant(text: string | null): TrackingGrant | null {
  return readRecord(TrackingGrantSchema, text);
}

export async function readGrant(db: Statements): Promise<TrackingGrant | null> {
  return parseGrant(await createSqliteKv(db).get(GRANT_KEY));
}

export async function saveGrant(db: Statements, grant: TrackingGrant): Promise<void> {
  await createSqliteKv(db).set(GRANT_KEY, JSON.stringify(grant));
}

export async function deleteGrant(db: Statements): Promise<void> {
  await db.run("DELETE FROM kv WHERE key = ?", [GRANT_KEY]);
}
