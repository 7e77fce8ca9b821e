import { DRIVER_DUTY, type DutyPosition, type DutyTransition } from "@tarvo/domain/delivery/duty";
import { type Statements } from "../../device/database";
import { type Random } from "../../device/random";
import { createSqliteKv } from "../../services/sql/key-value";
import { deadline, type DutyRecord, readDuty, saveDuty } from "./duty-record";
import { type CloseCause, recordDutyTransition, type StartCause } from "./duty-trace";
import { DUTY_KEY, lastDutyTripKey } from "./keys";

/**
 * How many positions a driver can have queued, over all duties. Beyond that, the oldest one and the newest others stay.
 */
export const dutyPositionCapacity = 8192;

export interface DutyStart {
  subject: string;
  trip: string | null;
  at: number;
  /** Whether the duty itself starts on the trip, as when the driver starts it by hand during a trip. */
  attachTrip?: boolean;
  cause?: StartCause;
}

export type DutyStore = ReturnType<typeof createDutyStore>;

/**
 * Changes the open duty and queues what happened for the server. Each operation needs a transaction, and
 * changes the record that it is given.
 */
export function createDutyStore({ uuid }: Pick<Random, "uuid">, recordTime: (phoneTime: number) => number) {
  /** Opens a duty or moves the driver's open one to the trip. */
  async function beginDuty(tx: Statements, start: DutyStart): Promise<DutyRecord> {
    const duty = (await continuedDuty(tx, start)) ?? (await openDuty(tx, start));
    const { trip, at } = start;
    if (trip !== null && trip !== duty.trip) {
      if (duty.trip !== null) await queueTransition(tx, duty, "trip_finish", at);
      Object.assign(duty, { trip, finished: null, since: at });
      await queueTransition(tx, duty, "trip_start", at);
      await createSqliteKv(tx).set(lastDutyTripKey(duty.subject), trip);
    }
    await saveDuty(tx, duty);
    return duty;
  }

  /** The open duty, if the start belongs to it; if not, that duty ends here. */
  async function continuedDuty(tx: Statements, { subject, at }: DutyStart): Promise<DutyRecord | null> {
    const duty = await readDuty(tx);
    const isOver = duty !== null && at >= deadline(duty);
    if (!duty || (duty.subject === subject && !isOver)) return duty;
    await endDuty(tx, duty, at, isOver ? "cutoff" : "signout");
    return null;
  }

  async function openDuty(tx: Statements, start: DutyStart): Promise<DutyRecord> {
    const { subject, at, attachTrip = false, cause = "manual_start" } = start;
    const trip = attachTrip ? start.trip : null;
    const duty: DutyRecord = {
      id: uuid(),
      subject,
      started: at,
      trip,
      finished: null,
      since: at,
      tracking: false,
      lastFix: null,
      stationarySince: null,
    };
    await queueTransition(tx, duty, "start", at);
    await recordDutyTransition(tx, subject, { atMs: at, from: "off", to: "on", cause });
    if (trip !== null) await createSqliteKv(tx).set(lastDutyTripKey(subject), trip);
    await queueTransition(tx, duty, "tracking_off", at);
    return duty;
  }

  /** Takes the duty off this trip; its time after the last trip begins to run. */
  async function finishDutyTrip(tx: Statements, duty: DutyRecord, trip: string, at: number): Promise<void> {
    if (duty.trip !== trip) return;
    // A duty that was started from an old list of trips may begin after its trip had ended.
    const finished = Math.max(at, duty.started);
    await queueTransition(tx, duty, "trip_finish", finished);
    Object.assign(duty, { trip: null, finished, since: finished });
    await saveDuty(tx, duty);
  }

  async function markTracking(tx: Statements, duty: DutyRecord, on: boolean, at: number): Promise<void> {
    if (duty.tracking === on) return;
    // The server sorts changes by time, so tracking begins a moment after the change that led to it.
    duty.since = on ? Math.max(at, duty.since + 1) : at;
    duty.tracking = on;
    await queueTransition(tx, duty, on ? "tracking_on" : "tracking_off", duty.since);
    await saveDuty(tx, duty);
  }

  /** Ends the duty, at its deadline if that came first. What it has queued stays until it is sent. */
  async function endDuty(
    tx: Statements,
    duty: DutyRecord,
    at: number,
    cause: CloseCause = "end",
  ): Promise<void> {
    // The end is never before the start, as it could be after the clock was set back, since the duty would then stay
    // open on the server.
    const end = Math.max(duty.started, Math.min(at, deadline(duty)));
    await queueTransition(tx, duty, "end", end);
    await recordDutyTransition(tx, duty.subject, { atMs: end, from: "on", to: "off", cause });
    await tx.run("DELETE FROM kv WHERE key = ?", [DUTY_KEY]);
  }

  async function queueTransition(tx: Statements, duty: DutyRecord, kind: DutyTransition["kind"], at: number) {
    const hasTrip = kind !== "tracking_off" && kind !== "end";
    const transition: DutyTransition = {
      clientId: uuid(),
      recordedAt: new Date(at).toISOString(),
      kind,
      tripId: hasTrip ? duty.trip : null,
    };
    await queue(tx, duty, "transition", transition);
  }

  async function queuePosition(tx: Statements, duty: DutyRecord, position: DutyPosition): Promise<void> {
    await queue(tx, duty, "position", position);
    const positions = "FROM driver_duty_queue WHERE subject = ? AND kind = 'position'";
    await tx.run(
      `DELETE ${positions} AND seq > (SELECT min(seq) ${positions})
      AND seq < (SELECT seq ${positions} ORDER BY seq DESC LIMIT 1 OFFSET ${dutyPositionCapacity - 2})`,
      [duty.subject, duty.subject, duty.subject],
    );
  }

  async function queue(
    tx: Statements,
    { subject, id, started }: DutyRecord,
    kind: "transition" | "position",
    record: DutyTransition | DutyPosition,
  ): Promise<void> {
    const recordedAt = new Date(recordTime(Date.parse(record.recordedAt))).toISOString();
    await tx.run(
      `INSERT INTO driver_duty_queue (subject, duty, started, client, kind, payload)
      VALUES (?, ?, ?, ?, ?, ?)`,
      [subject, id, recordTime(started), record.clientId, kind, JSON.stringify({ ...record, recordedAt })],
    );
  }

  return { beginDuty, finishDutyTrip, markTracking, endDuty, queuePosition };
}

/**
 * Deletes the scopes of GPS traces that have run out, records so old that the server would no longer take them, and the
 * rests of duties that have left.
 */
export const dutyQueuePruning = (now: number) => [
  `DELETE FROM driver_gps_scope WHERE expires <= ${now}`,
  `DELETE FROM driver_duty_queue WHERE started <= ${now - DRIVER_DUTY.retentionDays * 86_400_000}`,
  "DELETE FROM driver_duty_retry WHERE duty NOT IN (SELECT duty FROM driver_duty_queue)",
];

/** How many of the driver's duty positions wait to be sent. */
export async function queuedPositions(db: Statements, subject: string): Promise<number> {
  const row = await db.first<{ count: number }>(
    "SELECT count(*) AS count FROM driver_duty_queue WHERE subject = ? AND kind = 'position'",
    [subject],
  );
  return row?.count ?? 0;
}
