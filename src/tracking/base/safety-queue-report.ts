import { type Statements } from "../../device/database";
import { SAFETY_TRIP_UNKNOWN_RESULT, SAFETY_WAITING_FOR_CRASH } from "./safety-queue";

/** Everything of a driver (?1) that the server lacks. A crash counts once it has an answer. */
const pending = `
SELECT CASE WHEN kind IN ('events', 'distances') THEN kind ELSE 'other' END AS kind, trip, retry, last_result AS result
FROM driver_safety_queue WHERE subject = ?1
UNION ALL
SELECT 'crashes', trip, retry, last_result FROM driver_crashes WHERE subject = ?1 AND ack = 0 AND answer IS NOT NULL
UNION ALL
SELECT 'answers', trip, retry, CASE
  WHEN ack = 1 AND revision = (SELECT min(revision) FROM driver_safety_responses WHERE crash = id AND sent = 0)
  THEN last_result ELSE ${SAFETY_WAITING_FOR_CRASH} END
FROM driver_safety_responses JOIN driver_crashes ON id = crash WHERE subject = ?1 AND sent = 0`;

export interface SafetyQueueCounts {
  waiting: number;
  /** Events and distances of trips that the server doesn't know. */
  held: number;
}

export async function safetyQueueCounts(db: Statements, subject: string): Promise<SafetyQueueCounts> {
  const isHeld = `kind NOT IN ('crashes', 'answers') AND result IS ${SAFETY_TRIP_UNKNOWN_RESULT}`;
  const counts = await db.first<SafetyQueueCounts>(
    `SELECT count(*) FILTER (WHERE NOT (${isHeld})) AS waiting, count(*) FILTER (WHERE ${isHeld}) AS held
    FROM (${pending})`,
    [subject],
  );
  if (!counts) throw new Error("Safety queue count unavailable");
  return counts;
}

export interface SafetyQueueEntry {
  kind: "events" | "distances" | "other" | "crashes" | "answers";
  /** Whether the records belong to the trip that was asked about; "all" when no trip was named. */
  scope: "current" | "other" | "all";
  /** Why the records have not arrived: an HTTP status or a code of the safety queue; null before the first try. */
  result: number | null;
  count: number;
  nextRetry: number;
}

/** What waits, grouped by the reason why. */
export function readSafetyQueueReport(
  db: Statements,
  subject: string,
  currentTrip: string | null,
): Promise<SafetyQueueEntry[]> {
  return db.all<SafetyQueueEntry>(
    `SELECT kind, CASE WHEN ?2 IS NULL THEN 'all' WHEN trip = ?2 THEN 'current' ELSE 'other' END AS scope,
      result, count(*) AS count, min(retry) AS nextRetry
    FROM (${pending}) GROUP BY 1, 2, 3 ORDER BY 2, 1, 3`,
    [subject, currentTrip],
  );
}
