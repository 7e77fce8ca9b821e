import {
  type DriverDutyBatch,
  type DutyPosition,
  DutyPositionSchema,
  type DutyTransition,
  DutyTransitionSchema,
} from "@tarvo/domain/delivery/duty";
import { uuid } from "@tarvo/domain/fields";
import { isDue } from "../../async/backoff";
import { type SqlValue, type Statements } from "../../device/database";
import { readable, readRecord } from "../../services/sql/stored-record";
import { tripsWithQueuedSteps } from "./queued-trip-steps";

export const DUTY_BATCH_MAX = 100;
const HOUR = 3_600_000;
const DAY = 24 * HOUR;
export const LANE_REST_MS = 60_000;

/**
 * One of the two queues of a duty's records: "control" sends an ended duty's start and end ahead of everything else,
 * "ordinary" the rest.
 */
export interface DutyUpload {
  duty: string;
  lane: "control" | "ordinary";
  /**
   * How long the lane rests once its records were refused. For the open duty that is a minute, for ended ones as many
   * minutes as they have lanes: so about one a minute is tried, however many the server never takes. From a day after a
   * duty's start on it is an hour at least, since each try costs the driver's data; but what was refused only once still
   * leaves soon.
   */
  restMs: number;
}

const transitionKind = `CASE WHEN kind = 'transition' THEN coalesce(json_extract(${readable("payload")}, '$.kind'), '') END`;

/**
 * The lane to send from next: one of the preferred kind if there is one, else any. "current" prefers the open duty's
 * ordinary lane to those of other duties. "last end" is the end of the latest duty, even if that should rest.
 */
export async function nextDutyUpload(
  db: Statements,
  subject: string,
  now: number,
  preference: DutyUpload["lane"] | "current" | "last end",
  openDuty: string | null,
): Promise<DutyUpload | null> {
  const queued = await db.all<Omit<DutyUpload, "restMs"> & { started: number; retryAt: number }>(
    // Reads only the few transitions themselves, since thousands of positions may wait.
    `WITH queued AS (
      SELECT duty, min(seq) AS seq, NULL AS transition FROM driver_duty_queue
      WHERE subject = ?1 AND kind = 'position' GROUP BY duty
      UNION ALL
      SELECT duty, seq, ${transitionKind} FROM driver_duty_queue WHERE subject = ?1 AND kind <> 'position'
    ), duties AS (
      SELECT duty, min(seq) AS first, min(CASE WHEN transition = 'end' THEN seq END) AS ended,
        max(transition IS NULL OR transition NOT IN ('start', 'end')) AS has_more
      FROM queued GROUP BY duty
    ), lanes AS (
      SELECT duty, 'control' AS lane, ended AS seq FROM duties WHERE ended IS NOT NULL
      UNION ALL
      SELECT duty, 'ordinary', first FROM duties WHERE ended IS NULL OR has_more
    )
    SELECT lanes.duty, lanes.lane, started, coalesce(retry_at, 0) AS retryAt
    FROM lanes JOIN driver_duty_queue USING (seq) LEFT JOIN driver_duty_retry AS rest
      ON rest.subject = ?1 AND rest.duty = lanes.duty AND rest.lane = lanes.lane
    ORDER BY seq`,
    [subject],
  );
  const ended = queued.filter(({ duty }) => duty !== openDuty).length;
  const lanes = queued.map((lane) => {
    const isOpen = lane.duty === openDuty;
    const wasRefused = lane.retryAt > 0;
    const isHopeless = wasRefused && now - lane.started >= DAY;
    return {
      ...lane,
      restMs: isOpen ? LANE_REST_MS : Math.max(ended * LANE_REST_MS, isHopeless ? HOUR : 0),
      // How long the lane has been due. A time in the future dates from before the clock was set back.
      waitedMs: isOpen ? 0 : Math.abs(now - lane.retryAt),
    };
  });
  if (preference === "last end") return lanes.findLast(({ lane }) => lane === "control") ?? null;
  const due = lanes
    // A rest may be longer than a new one would be, since lanes that have left meanwhile counted, too.
    .filter(({ retryAt, restMs }) => isDue(retryAt, now, 2 * restMs))
    // The lane refused last comes last, or an app that is opened for seconds only would always try the same few.
    .sort((one, other) => other.waitedMs - one.waitedMs);
  const preferred = preference === "current" ? "ordinary" : preference;
  const current = preference === "current" ? openDuty : null;
  return (
    due.find(({ duty, lane }) => duty === current && lane === "ordinary") ??
    due.find(({ lane }) => lane === preferred) ??
    due[0] ??
    null
  );
}

/** Has nothing of this lane sent until it has rested. */
export async function deferDutyUpload(
  db: Statements,
  subject: string,
  { duty, lane, restMs }: DutyUpload,
  now: number,
): Promise<void> {
  await db.run(
    "INSERT OR REPLACE INTO driver_duty_retry (subject, duty, lane, retry_at) VALUES (?, ?, ?, ?)",
    [subject, duty, lane, now + restMs],
  );
}

/** Deletes the records that the server has taken. */
export async function deleteAcceptedRecords(
  db: Statements,
  subject: string,
  duty: string,
  clientIds: readonly string[],
): Promise<void> {
  await db.run(
    `DELETE FROM driver_duty_queue
    WHERE client IN (SELECT value FROM json_each(?)) AND subject = ? AND duty = ?`,
    [JSON.stringify(clientIds), subject, duty],
  );
}

/** Whether the server still has to hear of the end of a duty. */
export async function hasQueuedEnd(db: Statements, subject: string): Promise<boolean> {
  const end = await db.first(
    `SELECT 1 FROM driver_duty_queue WHERE subject = ? AND ${transitionKind} = 'end'`,
    [subject],
  );
  return end !== null;
}

/** The batch of a lane, with `size` records at most; null when its records still have to wait. */
export function buildDutyBatch(
  db: Statements,
  subject: string,
  { duty, lane }: DutyUpload,
  size = DUTY_BATCH_MAX,
): Promise<DriverDutyBatch | null> {
  return lane === "control" ? controlBatch(db, subject, duty) : ordinaryBatch(db, subject, duty, size);
}

async function controlBatch(db: Statements, subject: string, duty: string) {
  const records = await readQueue(
    db,
    `SELECT * FROM driver_duty_queue WHERE seq IN (
      SELECT min(seq) FROM driver_duty_queue
      WHERE subject = ?1 AND duty = ?2 AND ${transitionKind} IN ('start', 'end') GROUP BY ${transitionKind}
    ) ORDER BY seq`,
    [subject, duty],
  );
  const end = records.findIndex((record) => "kind" in record && record.kind === "end");
  return end < 0 ? null : asBatch(records.slice(0, end + 1));
}

async function ordinaryBatch(db: Statements, subject: string, duty: string, size: number) {
  const records = await readQueue(
    db,
    `SELECT * FROM driver_duty_queue WHERE subject = ? AND duty = ? AND ${transitionKind} IS NOT 'end'
    ORDER BY seq LIMIT ?`,
    [subject, duty, size],
  );
  // Records of a trip wait for the driver's own steps, since the server must first learn by those that the trip has
  // begun or ended.
  const waiting = await tripsWithQueuedSteps(db, subject);
  const mustWait = (record: QueuedRecord) => {
    if (record.tripId === null) return false;
    const isFinish = "kind" in record && record.kind === "trip_finish";
    return (
      waiting.startsWithRefused.has(record.tripId) ||
      (isFinish && waiting.finishesWithRefused.has(record.tripId))
    );
  };
  const first = records.findIndex(mustWait);
  return asBatch(first < 0 ? records : records.slice(0, first));
}

type QueuedRecord = (DutyTransition | DutyPosition) & { dutyId: string; started: number };

interface QueueRow {
  seq: number;
  duty: string;
  started: number;
  client: string;
  kind: string;
  payload: string;
}

/** Reads queued rows and deletes those that the server could never take: one would hold up all the others. */
async function readQueue(db: Statements, sql: string, parameters: SqlValue[]): Promise<QueuedRecord[]> {
  const rows = await db.all<QueueRow>(sql, parameters);
  const records = rows.map(readRow);
  const unreadable = rows.filter((_row, index) => records[index] === null);
  if (unreadable.length === 0) return records.filter((record) => record !== null);
  await db.run("DELETE FROM driver_duty_queue WHERE seq IN (SELECT value FROM json_each(?))", [
    JSON.stringify(unreadable.map(({ seq }) => seq)),
  ]);
  return readQueue(db, sql, parameters);
}

function readRow({ duty, started, client, kind, payload }: QueueRow): QueuedRecord | null {
  const record = readRecord(kind === "position" ? DutyPositionSchema : DutyTransitionSchema, payload);
  const fits = record?.clientId === client && uuid.safeParse(duty).success;
  return fits ? { ...record, dutyId: duty, started } : null;
}

function asBatch(records: readonly QueuedRecord[]): DriverDutyBatch | null {
  const [first] = records;
  if (!first) return null;
  const batch: DriverDutyBatch = {
    dutyId: first.dutyId,
    startedAt: new Date(first.started).toISOString(),
    transitions: [],
    positions: [],
  };
  for (const { dutyId: _duty, started: _started, ...record } of records) {
    if ("kind" in record) batch.transitions.push(record);
    else batch.positions.push(record as DutyPosition);
  }
  return batch;
}
