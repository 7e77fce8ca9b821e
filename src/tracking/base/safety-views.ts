import {
  DrivingKindSchema,
  type SafetyAnswer,
  SafetyDistanceSchema,
  SafetySourceSchema,
  type TripSafetySensors,
} from "@tarvo/domain/delivery/safety";
import { z } from "zod";
import { type Statements } from "../../device/database";
import { type TranslationKey } from "../../i18n/en";
import { readable, readRecord } from "../../services/sql/stored-record";
import { RECENT_CRASH_MS } from "./safety-schema";

const CRASHES_SHOWN = 50;

/** A row of `driver_crashes` with what became of it. */
export interface CrashRow {
  id: string;
  subject: string;
  trip: string;
  payload: string;
  deadline: number;
  answer: SafetyAnswer | null;
  ack: number;
  late: number;
  dismissed: number;
  attempts: number;
  retry: number;
  last_result: number | null;
  unreadable_since: number | null;
  /** What the driver said last. */
  latest: SafetyAnswer | null;
  /** 1 while the server does not know all of it. */
  pending: 0 | 1;
}

/** The crashes that the driver can still see and answer, those without an answer first. */
export async function recentCrashes(
  db: Statements,
  subject: string,
  now: number,
  focused: string | null = null,
): Promise<CrashRow[]> {
  return db.all<CrashRow>(
    `SELECT * FROM (
      SELECT *,
        coalesce((SELECT answer FROM driver_safety_responses WHERE crash = id ORDER BY revision DESC LIMIT 1),
          answer) AS latest,
        ack = 0 OR EXISTS (SELECT 1 FROM driver_safety_responses WHERE crash = id AND sent = 0) AS pending
      FROM driver_crashes WHERE subject = ? AND deadline >= ?
      ORDER BY id IS ? DESC, answer IS NOT NULL, pending DESC, deadline DESC LIMIT ${CRASHES_SHOWN}
    ) ORDER BY answer IS NOT NULL, deadline DESC`,
    [subject, now - RECENT_CRASH_MS, focused],
  );
}

/** The crash that a tapped notification asks about. */
export function crashFromNotice<Row extends Pick<CrashRow, "id" | "dismissed">>(
  rows: readonly Row[],
  data: { kind?: unknown; crashId?: unknown } | null | undefined,
): Row | null {
  if (data?.kind !== "tripSafety" || typeof data.crashId !== "string") return null;
  return rows.find(({ id, dismissed }) => id === data.crashId && !dismissed) ?? null;
}

export function crashStatusMessage({
  latest,
  pending,
}: Pick<CrashRow, "latest" | "pending">): TranslationKey {
  if (latest === "no_answer") return pending ? "driver.safety.alertQueued" : "driver.safety.alertSent";
  return pending ? "driver.safety.queued" : "driver.safety.sent";
}

export type TripSensorReport =
  { status: "absent" | "sent" | "error" } | { status: "queued"; sensors: TripSafetySensors };

export async function readTripSensorReport(
  db: Statements,
  subject: string,
  trip: string,
): Promise<TripSensorReport> {
  const reported = await db.first(
    "SELECT 1 FROM driver_safety_sensor_reports WHERE subject = ? AND trip = ?",
    [subject, trip],
  );
  if (!reported) return { status: "absent" };
  const queued = await db.first<{ payload: string }>(
    `SELECT payload FROM driver_safety_queue WHERE subject = ? AND trip = ? AND kind = 'distances'
    AND (NOT json_valid(payload) OR json_type(${readable("payload")}, '$.sensors') IS NOT NULL)
    ORDER BY json_valid(payload) DESC, rowid LIMIT 1`,
    [subject, trip],
  );
  if (!queued) return { status: "sent" };
  const sensors = readRecord(SafetyDistanceSchema, queued.payload)?.sensors;
  return sensors ? { status: "queued", sensors } : { status: "error" };
}

const QueuedEventSchema = z.object({
  kind: DrivingKindSchema,
  source: SafetySourceSchema,
  recordedAt: z.string().refine((time) => !Number.isNaN(Date.parse(time))),
  peak: z.number(),
  speedKmh: z.number().nullable(),
});
export type QueuedTripEvent = z.infer<typeof QueuedEventSchema>;

/** The trip's events that the server doesn't have yet, newest first. */
export async function queuedTripEvents(
  db: Statements,
  subject: string,
  trip: string,
  limit: number,
): Promise<QueuedTripEvent[]> {
  const rows = await db.all<{ payload: string }>(
    `SELECT payload FROM driver_safety_queue
    WHERE subject = ? AND trip = ? AND kind = 'events' AND json_valid(payload)
    ORDER BY json_extract(${readable("payload")}, '$.recordedAt') DESC, rowid DESC LIMIT ?`,
    [subject, trip, limit],
  );
  return rows.map(({ payload }) => readRecord(QueuedEventSchema, payload)).filter((event) => event !== null);
}

export interface TripSafetyFacts {
  meters: number;
  events: number;
  speeding_ms: number;
}

/** A trip's totals. `older`: an earlier release has watched the trip, too, but its totals don't count. */
export async function tripSafetySummary(
  db: Statements,
  subject: string,
  trip: string,
): Promise<{ older: boolean; facts: TripSafetyFacts | null } | null> {
  const of = "WHERE subject = ? AND trip = ?";
  const older = (await db.first(`SELECT 1 FROM driver_safety_summary ${of}`, [subject, trip])) !== null;
  const facts = await db.first<TripSafetyFacts>(
    `SELECT meters, events, speeding_ms FROM driver_safety_verified_summary ${of}`,
    [subject, trip],
  );
  if (!older && !facts) return null;
  const hasFacts = facts !== null && (!older || Object.values(facts).some((value) => value > 0));
  return { older, facts: hasFacts ? facts : null };
}
