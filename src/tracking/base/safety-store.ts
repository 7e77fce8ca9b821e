import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import {
  DRIVING_SAFETY,
  type DrivingEvent,
  type SafetyAnswer,
  type SafetyDistance,
  type TripSafetySensors,
} from "@tarvo/domain/delivery/safety";
import { type DetectedCrash, type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { z } from "zod";
import { type Clock } from "../../async/clock";
import { ignore } from "../../async/ignore";
import { type Database, type Statements } from "../../device/database";
import { type Random } from "../../device/random";
import { readRecord } from "../../services/sql/stored-record";
import { type TrackingGrant } from "./grant";
import { RECENT_CRASH_MS } from "./safety-schema";

/** Distance is queued in slices of at least this much time. */
const SLICE_MS = 60_000;

export type CrashReport = Pick<
  DriverDiagnostic,
  "reportId" | "occurredAt" | "kind" | "reason" | "dutyId" | "tripId"
>;

export interface SafetyStoreDeps {
  clock: Clock;
  random: Pick<Random, "uuid">;
  /** Queues a report to the platform inside the same transaction. */
  persistCrashDiagnostic: (tx: Statements, subject: string, report: CrashReport) => Promise<void>;
}

export type SafetyStore = ReturnType<typeof createSafetyStore>;

/** Keeps what was found on a drive until the server has it. */
export function createSafetyStore({ clock, random, persistCrashDiagnostic }: SafetyStoreDeps) {
  const isoNow = () => new Date(clock.now()).toISOString();

  /**
   * Stores what was found on a drive up to the time `at`, and returns the ids of the new crashes, about which the
   * driver is still to be asked. `final` queues the rest of the distance as well.
   */
  async function persistOutput(
    tx: Statements,
    grant: TrackingGrant,
    { events, crashes, distanceMeters }: SafetyOutput,
    at: number,
    final = false,
  ): Promise<string[]> {
    await openSafetySegment(tx, grant, at);
    for (const event of events) {
      await queueTelemetry(tx, grant, "events", { ...event, clientId: random.uuid() });
    }
    if (events.length > 0 || distanceMeters !== 0) {
      const speeding = events.filter(({ kind }) => kind === "speeding");
      const speedingMs = speeding.reduce((total, { durationMs }) => total + durationMs, 0);
      await tx.run(
        `UPDATE driver_safety_verified_summary SET meters = meters + ?1, pending = pending + ?1,
        events = events + ?2, speeding_ms = speeding_ms + ?3 WHERE subject = ?4 AND trip = ?5`,
        [distanceMeters, events.length, speedingMs, grant.subject, grant.tripId],
      );
    }
    await queueDistance(tx, grant, at, final);

    const ids: string[] = [];
    for (const crash of crashes) ids.push(await storeCrash(tx, grant, crash));
    return ids;
  }

  async function queueDistance(tx: Statements, grant: TrackingGrant, at: number, final: boolean) {
    const slice = await tx.first<{ pending: number }>(
      `SELECT pending FROM driver_safety_verified_summary
      WHERE subject = ? AND trip = ? AND pending > 0 AND (segment_at <= ? OR ?)`,
      [grant.subject, grant.tripId, at - SLICE_MS, final ? 1 : 0],
    );
    if (!slice) return;
    await queueTelemetry(tx, grant, "distances", {
      clientId: random.uuid(),
      recordedAt: new Date(at).toISOString(),
      distanceMeters: slice.pending,
    });
    await tx.run(
      "UPDATE driver_safety_verified_summary SET pending = 0, segment_at = ? WHERE subject = ? AND trip = ?",
      [at, grant.subject, grant.tripId],
    );
  }

  async function storeCrash(tx: Statements, grant: TrackingGrant, crash: DetectedCrash): Promise<string> {
    const { subject, tripId, dutyId, consentId } = grant;
    const id = random.uuid();
    await tx.run("INSERT INTO driver_crashes (id, subject, trip, payload, deadline) VALUES (?, ?, ?, ?, ?)", [
      id,
      subject,
      tripId,
      JSON.stringify(crash),
      clock.now() + DRIVING_SAFETY.answerMs,
    ]);
    if (dutyId !== undefined && consentId !== undefined) {
      const report: CrashReport = {
        reportId: id,
        occurredAt: crash.recordedAt,
        kind: "crash",
        reason: null,
        dutyId,
        tripId: tripId === dutyId ? null : tripId,
      };
      await persistCrashDiagnostic(tx, subject, report).catch(ignore);
    }
    return id;
  }

  /** Stores nothing while another crash of the driver waits for an answer. */
  async function persistTestCrash(
    tx: Statements,
    grant: TrackingGrant,
    output: SafetyOutput,
    at: number,
  ): Promise<string[]> {
    await expireCrashes(tx, grant.subject, clock.now());
    const waiting = await tx.first("SELECT 1 FROM driver_crashes WHERE subject = ? AND answer IS NULL", [
      grant.subject,
    ]);
    return waiting ? [] : persistOutput(tx, grant, output, at);
  }

  /** Queues the trip's one report of what the sensors can do; false when the grant no longer allows it. */
  async function recordTripSensors(
    tx: Statements,
    grant: TrackingGrant,
    readSensors: () => Promise<TripSafetySensors>,
    isCurrent: () => Promise<boolean>,
  ): Promise<boolean> {
    const trip = [grant.subject, grant.tripId];
    const reported = "SELECT 1 FROM driver_safety_sensor_reports WHERE subject = ? AND trip = ?";
    if (await tx.first(reported, trip)) return true;
    if (!(await isCurrent())) return false;
    const sensors = await readSensors();
    if (!(await isCurrent())) return false;
    await tx.run("INSERT INTO driver_safety_sensor_reports (subject, trip, recorded_at) VALUES (?, ?, ?)", [
      ...trip,
      clock.now(),
    ]);
    const report = { clientId: random.uuid(), recordedAt: isoNow(), distanceMeters: 0, sensors };
    await queueTelemetry(tx, grant, "distances", report);
    return true;
  }

  /** Keeps the driver's answer; one that comes late or changes an earlier one is sent as a revision. */
  async function answerCrash(db: Database, subject: string, id: string, answer: CrashAnswer): Promise<void> {
    await db.exclusive(async (tx) => {
      const now = clock.now();
      await expireCrashes(tx, subject, now);
      const crash = await tx.first<{ answer: SafetyAnswer | null; payload: string }>(
        "SELECT answer, payload FROM driver_crashes WHERE subject = ? AND id = ? AND deadline >= ?",
        [subject, id, now - RECENT_CRASH_MS],
      );
      if (!crash) throw new Error("Safety check expired");
      const latest = await tx.first<{ revision: number; answer: CrashAnswer }>(
        "SELECT revision, answer FROM driver_safety_responses WHERE crash = ? ORDER BY revision DESC LIMIT 1",
        [id],
      );
      const addRevision = () =>
        tx.run(
          "INSERT INTO driver_safety_responses (crash, revision, answer, answered_at) VALUES (?, ?, ?, ?)",
          [id, (latest?.revision ?? 0) + 1, answer, isoNow()],
        );

      if (crash.answer === null) {
        const payload = readRecord(z.record(z.string(), z.unknown()), crash.payload);
        await tx.run("UPDATE driver_crashes SET answer = ?, payload = ? WHERE id = ?", [
          answer,
          payload ? JSON.stringify({ ...payload, answeredAt: isoNow() }) : crash.payload,
          id,
        ]);
        if (!payload) await addRevision();
      } else if ((latest?.answer ?? crash.answer) !== answer) {
        await addRevision();
        await tx.run("UPDATE driver_crashes SET retry = 0, attempts = 0, last_result = NULL WHERE id = ?", [
          id,
        ]);
      }
    });
  }

  return { persistOutput, persistTestCrash, recordTripSensors, answerCrash };
}

export function isEmptyOutput({ events, crashes, distanceMeters }: SafetyOutput): boolean {
  return events.length === 0 && crashes.length === 0 && distanceMeters === 0;
}

/** What the driver can say; "no_answer" is what remains when nothing was said in time. */
export type CrashAnswer = Exclude<SafetyAnswer, "no_answer">;

/** Begins the trip's totals, unless they have begun already. */
export async function openSafetySegment(
  tx: Statements,
  { subject, tripId }: Pick<TrackingGrant, "subject" | "tripId">,
  at: number,
): Promise<void> {
  await tx.run(
    "INSERT OR IGNORE INTO driver_safety_verified_summary (subject, trip, segment_at) VALUES (?, ?, ?)",
    [subject, tripId, at],
  );
}

/**
 * Whether a crash's time to answer has passed without an answer; ?2 is the present. A deadline further ahead than any
 * driver gets was stored before the clock was set back, so it has passed, too.
 */
export const hasExpired = `(answer IS NULL AND (deadline <= ?2 OR deadline > ?2 + ${2 * DRIVING_SAFETY.answerMs}))`;

export async function expireCrashes(db: Statements, subject: string, now: number): Promise<void> {
  await db.run(`UPDATE driver_crashes SET answer = 'no_answer' WHERE subject = ?1 AND ${hasExpired}`, [
    subject,
    now,
  ]);
}

/** When the next crash without an answer runs out; null when none waits for one. */
export async function nextCrashDeadline(db: Statements, subject: string): Promise<number | null> {
  const next = await db.first<{ deadline: number | null }>(
    "SELECT min(deadline) AS deadline FROM driver_crashes WHERE subject = ? AND answer IS NULL",
    [subject],
  );
  return next?.deadline ?? null;
}

async function queueTelemetry(
  tx: Statements,
  { subject, tripId }: TrackingGrant,
  kind: "events" | "distances",
  record: DrivingEvent | SafetyDistance,
): Promise<void> {
  await tx.run("INSERT INTO driver_safety_queue (id, subject, trip, kind, payload) VALUES (?, ?, ?, ?, ?)", [
    record.clientId,
    subject,
    tripId,
    kind,
    JSON.stringify(record),
  ]);
}
