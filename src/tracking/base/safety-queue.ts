import {
  type DrivingEvent,
  DrivingEventSchema,
  type SafetyAnswer,
  type SafetyDistance,
  SafetyDistanceSchema,
  type SafetyResponse,
} from "@tarvo/domain/delivery/safety";
import { type Statements } from "../../device/database";
import { readRecord } from "../../services/sql/stored-record";
import { hasExpired } from "./safety-store";

/** Why a record has not reached the server: an HTTP status, 0 when nothing answered, or one of these. */
export const SAFETY_INVALID_ROW = -1;
export const SAFETY_UNCONFIRMED = -2;
/** An answer that waits for its crash, or for an earlier answer; only reports say so. */
export const SAFETY_WAITING_FOR_CRASH = -3;
export const SAFETY_TRIP_UNKNOWN_RESULT = -4;

/**
 * How long a crash, and everything else, waits when the server has refused it or doesn't know its trip, since asking
 * more often is no use.
 */
export const UNPLACED_CRASH_RETRY_MS = 3_600_000;
export const UNPLACED_ROUTINE_RETRY_MS = 86_400_000;
/** How long they wait at most after other failures. */
export const CRASH_RETRY_MAX_MS = 60_000;
export const ROUTINE_RETRY_MAX_MS = 300_000;

const TELEMETRY_MAX = 50;

export interface Postponement {
  retryAt: number;
  result: number;
}

export interface QueuedCrash {
  id: string;
  trip: string;
  payload: string;
  /** Null when the time to answer has run out, but nobody has noted it. */
  answer: SafetyAnswer | null;
  ack: 0 | 1;
  attempts: number;
  last_result: number | null;
  /** How often the answer was changed. */
  revision: number;
}

/**
 * Whether a record may be tried again. A time further ahead than any wait was stored before the clock was set back, so
 * it counts as past.
 */
const isDue = (longestWait: string) => `(retry <= ?2 OR retry > ?2 + ${longestWait})`;
const longestCrashWait = `CASE WHEN last_result IN (${SAFETY_TRIP_UNKNOWN_RESULT}, 400, 422)
  THEN ${UNPLACED_CRASH_RETRY_MS} ELSE ${CRASH_RETRY_MAX_MS} END`;
const longestRoutineWait = `CASE WHEN last_result IN (${SAFETY_TRIP_UNKNOWN_RESULT}, 400, 413, 422)
  THEN ${UNPLACED_ROUTINE_RETRY_MS} ELSE ${ROUTINE_RETRY_MAX_MS} END`;

const latestRevision =
  "coalesce((SELECT max(revision) FROM driver_safety_responses WHERE crash = driver_crashes.id), 0)";

/**
 * Names a crash together with the state of its answer, so that a crash that was tried is tried again once its answer
 * has changed.
 */
export const crashKey = ({ id, revision }: Pick<QueuedCrash, "id" | "revision">) => `${id}:${revision}`;

/** The most urgent crash of which the server lacks something. One whose driver needs help comes first. */
export function nextCrash(
  db: Statements,
  subject: string,
  now: number,
  triedKeys: readonly string[],
): Promise<QueuedCrash | null> {
  return db.first<QueuedCrash>(
    `WITH due AS (
      SELECT *, ${latestRevision} AS revision, last_result IS ${SAFETY_TRIP_UNKNOWN_RESULT} AS unplaced,
        (SELECT count(*) FROM driver_safety_responses WHERE crash = id AND sent = 0) AS changes,
        (SELECT count(*) FROM driver_safety_responses WHERE crash = id AND sent = 0 AND answer = 'help') AS calls
      FROM driver_crashes WHERE subject = ?1 AND ${isDue(longestCrashWait)}
        AND (answer IS NOT NULL OR ${hasExpired})
    )
    SELECT id, trip, payload, answer, ack, attempts, last_result, revision FROM due
    WHERE (ack = 0 OR changes > 0) AND id || ':' || revision NOT IN (SELECT value FROM json_each(?3))
    ORDER BY CASE
      WHEN calls > 0 OR (ack = 0 AND answer IS 'help') THEN 2 * unplaced
      WHEN ack = 0 AND coalesce(answer, 'no_answer') = 'no_answer' THEN 2 * unplaced + 1
      WHEN changes > 0 THEN 4
      ELSE 5
    END, retry, deadline, id LIMIT 1`,
    [subject, now, JSON.stringify(triedKeys)],
  );
}

export type AnswerRevision = Pick<SafetyResponse, "revision" | "answer" | "answeredAt">;

/** The earliest change of an answer that isn't sent yet, since the server takes such changes in their order. */
export function nextRevision(db: Statements, crashId: string): Promise<AnswerRevision | null> {
  return db.first<AnswerRevision>(
    `SELECT revision, answer, answered_at AS answeredAt FROM driver_safety_responses
    WHERE crash = ? AND sent = 0 ORDER BY revision LIMIT 1`,
    [crashId],
  );
}

/** Notes that the server has the crash. Only the date of its record is kept, since nothing else is needed any more. */
export async function confirmCrash(db: Statements, id: string, recordedAt: string): Promise<void> {
  await db.run(
    "UPDATE driver_crashes SET ack = 1, attempts = 0, retry = 0, last_result = NULL, payload = ? WHERE id = ?",
    [JSON.stringify({ recordedAt }), id],
  );
}

export async function confirmRevision(db: Statements, crashId: string, revision: number): Promise<void> {
  await db.run("UPDATE driver_safety_responses SET sent = 1 WHERE crash = ? AND revision = ?", [
    crashId,
    revision,
  ]);
  await db.run(
    "UPDATE driver_crashes SET attempts = 0, retry = 0, last_result = NULL WHERE id = ? AND attempts > 0",
    [crashId],
  );
}

/** Lets a crash wait, unless its answer or its state has changed since it was read. */
export async function postponeCrash(
  db: Statements,
  crash: QueuedCrash,
  { retryAt, result }: Postponement,
): Promise<void> {
  await db.run(
    `UPDATE driver_crashes SET attempts = attempts + 1, retry = ?, last_result = ?
    WHERE id = ? AND ack = ? AND attempts = ? AND ${latestRevision} = ?`,
    [retryAt, result, crash.id, crash.ack, crash.attempts, crash.revision],
  );
}

export interface TelemetryRow {
  id: string;
  trip: string;
  kind: string;
  payload: string;
  attempts: number;
}

/** Rows whose batch the server refused. They are sent one by one, since only that shows which of them was to blame. */
const wasRefused = "coalesce(last_result, 0) IN (400, 413, 422)";
const dueTelemetry = `FROM driver_safety_queue WHERE subject = ?1 AND ${isDue(longestRoutineWait)}`;
const inOrder = "ORDER BY retry, rowid";

export function nextRefusedRow(db: Statements, subject: string, now: number): Promise<TelemetryRow | null> {
  return db.first<TelemetryRow>(`SELECT * ${dueTelemetry} AND ${wasRefused} ${inOrder} LIMIT 1`, [
    subject,
    now,
  ]);
}

/** What the next trip has to send, leaving out the trips that had their turn. */
export function nextTripTelemetry(
  db: Statements,
  subject: string,
  now: number,
  doneTrips: readonly string[],
): Promise<TelemetryRow[]> {
  const due = `${dueTelemetry} AND NOT ${wasRefused}`;
  return db.all<TelemetryRow>(
    `SELECT * ${due} AND trip = (
      SELECT trip ${due} AND trip NOT IN (SELECT value FROM json_each(?3)) ${inOrder} LIMIT 1
    ) ${inOrder} LIMIT ${TELEMETRY_MAX}`,
    [subject, now, JSON.stringify(doneTrips)],
  );
}

export type Telemetry =
  { kind: "events"; record: DrivingEvent } | { kind: "distances"; record: SafetyDistance };

/** A row as the server takes it; null if the server couldn't take it. */
export function readTelemetry({ id, kind, payload }: TelemetryRow): Telemetry | null {
  if (kind === "events") {
    const record = readRecord(DrivingEventSchema, payload);
    return record?.clientId === id ? { kind, record } : null;
  }
  const record = kind === "distances" ? readRecord(SafetyDistanceSchema, payload) : null;
  return record?.clientId === id ? { kind: "distances", record } : null;
}

export async function deleteTelemetry(db: Statements, ids: readonly string[]): Promise<void> {
  await db.run("DELETE FROM driver_safety_queue WHERE id IN (SELECT value FROM json_each(?))", [
    JSON.stringify(ids),
  ]);
}

export async function postponeTelemetry(
  db: Statements,
  { id, attempts }: TelemetryRow,
  { retryAt, result }: Postponement,
): Promise<void> {
  await db.run(
    `UPDATE driver_safety_queue SET attempts = attempts + 1, retry = ?, last_result = ?
    WHERE id = ? AND attempts = ?`,
    [retryAt, result, id, attempts],
  );
}
