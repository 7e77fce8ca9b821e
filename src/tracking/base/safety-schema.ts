import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type Statements } from "../../device/database";
import { runAll } from "../../services/sql/run-all";
import { readable } from "../../services/sql/stored-record";

/**
 * How long after its deadline a crash can still be answered. Then it is deleted, unless something of it must still be
 * sent.
 */
export const RECENT_CRASH_MS = 86_400_000;

const DAY_MS = 86_400_000;

const summaryTable = (name: string) => `
CREATE TABLE IF NOT EXISTS ${name} (
  subject TEXT NOT NULL,
  trip TEXT NOT NULL,
  meters REAL DEFAULT 0,
  pending REAL DEFAULT 0,
  segment_at INTEGER NOT NULL,
  events INTEGER DEFAULT 0,
  speeding_ms INTEGER DEFAULT 0,
  PRIMARY KEY (subject, trip)
);`;

export const safetyTables = `
CREATE TABLE IF NOT EXISTS driver_crashes (
  id TEXT PRIMARY KEY,
  subject TEXT NOT NULL,
  trip TEXT NOT NULL,
  payload TEXT NOT NULL,
  deadline INTEGER NOT NULL,
  answer TEXT,
  ack INTEGER DEFAULT 0,
  late INTEGER DEFAULT 0,
  dismissed INTEGER DEFAULT 0,
  attempts INTEGER DEFAULT 0,
  retry INTEGER DEFAULT 0,
  last_result INTEGER,
  unreadable_since INTEGER
);
CREATE TABLE IF NOT EXISTS driver_safety_responses (
  crash TEXT NOT NULL,
  revision INTEGER NOT NULL,
  answer TEXT NOT NULL,
  answered_at TEXT NOT NULL,
  sent INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (crash, revision)
);
CREATE INDEX IF NOT EXISTS driver_crashes_pending ON driver_crashes (subject, retry);

CREATE TABLE IF NOT EXISTS driver_safety_queue (
  id TEXT PRIMARY KEY,
  subject TEXT NOT NULL,
  trip TEXT NOT NULL,
  kind TEXT NOT NULL,
  payload TEXT NOT NULL,
  attempts INTEGER DEFAULT 0,
  retry INTEGER DEFAULT 0,
  last_result INTEGER,
  unreadable_since INTEGER
);
CREATE INDEX IF NOT EXISTS driver_safety_pending ON driver_safety_queue (subject, retry);

CREATE TABLE IF NOT EXISTS driver_safety_sensor_reports (
  subject TEXT NOT NULL,
  trip TEXT NOT NULL,
  recorded_at INTEGER NOT NULL,
  PRIMARY KEY (subject, trip)
);
${summaryTable("driver_safety_summary")}
${summaryTable("driver_safety_verified_summary")}
`;

/** Takes over what earlier releases have stored; to be run before anything is pruned. */
export const safetyUpgrade = (now: number) => [
  `INSERT OR IGNORE INTO driver_safety_responses (crash, revision, answer, answered_at)
  SELECT id, 1, 'ok', '${new Date(now).toISOString()}' FROM driver_crashes WHERE late = 1`,
  "UPDATE driver_crashes SET late = 0 WHERE late = 1",
];

const recordedAt = `json_extract(${readable("payload")}, '$.recordedAt')`;
const recordedDay = `CASE WHEN ${recordedAt} GLOB '????-??-??T*' THEN julianday(${recordedAt}) END`;
const dayOf = (ms: string) => `julianday(${ms} / 1000.0, 'unixepoch')`;
const hasDeadline = "(typeof(deadline) = 'integer' AND deadline > 0)";
const crashDay = `coalesce(${recordedDay}, CASE WHEN ${hasDeadline} THEN ${dayOf("deadline")} END)`;

export const pruneSafety = (tx: Statements, now: number) => runAll(tx, safetyPruning(now));

/** Forgets what is settled or too old. A row without a readable date ages from the day on which that was noticed. */
export function safetyPruning(now: number): string[] {
  const eventsUntil = now - DRIVING_SAFETY.eventRetentionDays * DAY_MS;
  const alertsUntil = now - DRIVING_SAFETY.alertRetentionDays * DAY_MS;
  const forgetByAge = (table: string, day: string, until: number) => [
    `UPDATE ${table} SET unreadable_since = ${now} WHERE unreadable_since IS NULL AND ${day} IS NULL`,
    `DELETE FROM ${table} WHERE coalesce(${day}, ${dayOf("unreadable_since")}) <= ${dayOf(String(until))}`,
  ];
  return [
    ...forgetByAge("driver_crashes", crashDay, alertsUntil),
    `DELETE FROM driver_crashes
    WHERE ${hasDeadline} AND deadline <= ${now - RECENT_CRASH_MS} AND ack = 1 AND late = 0
    AND NOT EXISTS (SELECT 1 FROM driver_safety_responses WHERE crash = driver_crashes.id AND sent = 0)`,
    "DELETE FROM driver_safety_responses WHERE crash NOT IN (SELECT id FROM driver_crashes)",
    ...forgetByAge("driver_safety_queue", recordedDay, eventsUntil),
    `DELETE FROM driver_safety_sensor_reports WHERE recorded_at <= ${eventsUntil}`,
    `DELETE FROM driver_safety_summary WHERE segment_at <= ${eventsUntil}`,
    `DELETE FROM driver_safety_verified_summary WHERE segment_at <= ${eventsUntil}`,
  ];
}
