import { TRIP_POSITION_BATCH_MAX, type TripPositionBatch } from "@tarvo/domain/delivery/trip-positions";
import { TRIP_POSITION_RETENTION_MS } from "@tarvo/domain/delivery/vocabulary";
import { isDue } from "../../async/backoff";
import { type Statements } from "../../device/database";
import { type TripFix } from "./fixes";
import { type TrackingGrant } from "./grant";

export const DRIVER_POSITION_QUEUE = "driver_position_queue";

/** The longest that a trip's positions ever wait for another try. */
const TRIP_RETRY_MAX_MS = 600_000;

export const tripPositionTable = `
CREATE TABLE IF NOT EXISTS ${DRIVER_POSITION_QUEUE} (
  client_id TEXT PRIMARY KEY,
  subject TEXT NOT NULL,
  trip_id TEXT NOT NULL,
  recorded_at INTEGER NOT NULL,
  lat REAL NOT NULL,
  lng REAL NOT NULL,
  accuracy REAL,
  office_wall INTEGER NOT NULL DEFAULT 0,
  attempts INTEGER NOT NULL DEFAULT 0,
  retry_at INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS ${DRIVER_POSITION_QUEUE}_subject_idx ON ${DRIVER_POSITION_QUEUE} (subject, recorded_at);
`;

export async function queueTripPosition(
  tx: Statements,
  { subject, tripId, officeWallVersion }: TrackingGrant,
  clientId: string,
  { recordedAt, lat, lng, accuracyMeters }: TripFix,
): Promise<void> {
  await tx.run(
    `INSERT INTO ${DRIVER_POSITION_QUEUE}
    (client_id, subject, trip_id, recorded_at, lat, lng, accuracy, office_wall) VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    [clientId, subject, tripId, recordedAt, lat, lng, accuracyMeters, officeWallVersion === 1 ? 1 : 0],
  );
}

/** The oldest positions of the trip that waits longest, with the failed attempts so far; null if none is due. */
export async function nextTripBatch(
  db: Statements,
  subject: string,
  now: number,
  except: readonly string[] = [],
): Promise<{ batch: TripPositionBatch; attempts: number } | null> {
  const tripId = await nextTrip(db, subject, now, except);
  if (tripId === null) return null;
  const rows = await db.all<PositionRow>(
    `SELECT * FROM ${DRIVER_POSITION_QUEUE} WHERE subject = ? AND trip_id = ?
    ORDER BY recorded_at, client_id LIMIT ${TRIP_POSITION_BATCH_MAX}`,
    [subject, tripId],
  );
  const positions = rows.map((row) => ({
    clientId: row.client_id,
    recordedAt: new Date(row.recorded_at).toISOString(),
    lat: row.lat,
    lng: row.lng,
    accuracyMeters: row.accuracy,
    officeWall: row.office_wall === 1,
  }));
  return { batch: { tripId, positions }, attempts: rows[0]?.attempts ?? 0 };
}

/** Looks at the oldest position of one trip after another, which the index gives at once. */
async function nextTrip(
  db: Statements,
  subject: string,
  now: number,
  except: readonly string[],
): Promise<string | null> {
  const waiting = [...except];
  for (;;) {
    const oldest = await db.first<Pick<PositionRow, "trip_id" | "retry_at">>(
      `SELECT trip_id, retry_at FROM ${DRIVER_POSITION_QUEUE}
      WHERE subject = ? AND trip_id NOT IN (SELECT value FROM json_each(?))
      ORDER BY recorded_at, client_id LIMIT 1`,
      [subject, JSON.stringify(waiting)],
    );
    if (!oldest) return null;
    if (isDue(oldest.retry_at, now, TRIP_RETRY_MAX_MS)) return oldest.trip_id;
    waiting.push(oldest.trip_id);
  }
}

interface PositionRow {
  trip_id: string;
  client_id: string;
  recorded_at: number;
  lat: number;
  lng: number;
  accuracy: number | null;
  office_wall: number;
  attempts: number;
  retry_at: number;
}

export async function deleteAccepted(db: Statements, subject: string, clientIds: readonly string[]) {
  await db.run(
    `DELETE FROM ${DRIVER_POSITION_QUEUE} WHERE subject = ? AND client_id IN (SELECT value FROM json_each(?))`,
    [subject, JSON.stringify(clientIds)],
  );
}

export async function dropTripPositions(db: Statements, subject: string, tripId: string): Promise<void> {
  await db.run(`DELETE FROM ${DRIVER_POSITION_QUEUE} WHERE subject = ? AND trip_id = ?`, [subject, tripId]);
}

/** Lets all of a trip's positions wait. */
export async function postponeTrip(
  db: Statements,
  subject: string,
  tripId: string,
  { attempts, retryAt }: { attempts: number; retryAt: number },
): Promise<void> {
  await db.run(
    `UPDATE ${DRIVER_POSITION_QUEUE} SET attempts = ?, retry_at = ? WHERE subject = ? AND trip_id = ?`,
    [attempts, retryAt, subject, tripId],
  );
}

export async function pruneTripPositions(db: Statements, now: number): Promise<void> {
  await db.run(`DELETE FROM ${DRIVER_POSITION_QUEUE} WHERE recorded_at <= ?`, [
    now - TRIP_POSITION_RETENTION_MS,
  ]);
}
