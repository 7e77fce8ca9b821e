import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import {
  type DriverDutyAck,
  type DriverDutyBatch,
  type DutyDisposition,
  type DutyDispositionReason,
} from "@tarvo/domain/delivery/duty";
import { riyadhDateOf } from "@tarvo/domain/foundation/riyadh-time";
import { type Statements } from "../../device/database";
import { runAll } from "../../services/sql/run-all";
import { readable } from "../../services/sql/stored-record";
import { deadline, readDuty } from "./duty-record";

const RETENTION_MS = 7 * 86_400_000;
const DIAGNOSTIC_COUNT_MAX = 1_000_000;

/**
 * Whether the new row replaces the stored one. A stored row over a minute ahead dates from before the clock was set
 * back.
 */
const isNewer = "(excluded.updated >= updated OR updated > excluded.updated + 60000)";

/** Tables that keep what the platform's receipts say of a driver's positions. */
export const fleetTables = `
CREATE TABLE IF NOT EXISTS driver_fleet_day (
  subject TEXT NOT NULL,
  day TEXT NOT NULL,
  sent INTEGER NOT NULL,
  stored INTEGER NOT NULL,
  recorded INTEGER NOT NULL,
  retired INTEGER NOT NULL,
  held INTEGER NOT NULL,
  unknown INTEGER NOT NULL,
  unknown_stored INTEGER NOT NULL,
  last_sent INTEGER,
  updated INTEGER NOT NULL,
  PRIMARY KEY (subject, day)
);

CREATE TABLE IF NOT EXISTS driver_fleet_reason (
  subject TEXT NOT NULL,
  day TEXT NOT NULL,
  kind TEXT NOT NULL,
  reason TEXT NOT NULL,
  n INTEGER NOT NULL,
  PRIMARY KEY (subject, day, kind, reason)
);
CREATE TRIGGER IF NOT EXISTS driver_fleet_reason_cleanup AFTER DELETE ON driver_fleet_day
BEGIN
  DELETE FROM driver_fleet_reason WHERE subject = OLD.subject AND day = OLD.day;
END;

CREATE TABLE IF NOT EXISTS driver_fleet_claim (
  subject TEXT NOT NULL,
  duty TEXT NOT NULL,
  claim TEXT NOT NULL,
  updated INTEGER NOT NULL,
  PRIMARY KEY (subject, duty)
);

CREATE TABLE IF NOT EXISTS driver_fleet_delivery (
  subject TEXT PRIMARY KEY,
  updated INTEGER NOT NULL,
  outcome TEXT NOT NULL,
  code INTEGER,
  last_position INTEGER,
  last_end INTEGER
);
`;

/** What happened to a day's positions; `unknown` ones had a receipt that doesn't tell. */
export interface FleetDayTotals {
  sent: number;
  stored: number;
  recorded: number;
  retired: number;
  held: number;
  unknown: number;
  unknown_stored: number;
  last_sent: number | null;
}

/** Whether the server has put the duty on a trip. */
export type FleetClaim = "attached" | "none" | "unknown";

export interface FleetDay {
  totals: FleetDayTotals | null;
  reasons: { kind: "retired" | "held"; reason: DutyDispositionReason; n: number }[];
  claim: FleetClaim;
  lastSent: number | null;
}

/** What became of the latest batch, by its receipt or by what went wrong instead. */
export type FleetOutcome = "recorded" | "retired" | "held" | "legacy" | "unconfirmed" | "failed" | "offline";

export interface FleetDelivery {
  updated: number;
  outcome: FleetOutcome;
  /** The HTTP status, if one led to this outcome. */
  code: number | null;
  last_position: number | null;
  last_end: number | null;
}

/** How sending goes: today's counts, the latest outcome and what still waits. */
export interface FleetReport {
  day: FleetDay;
  row: FleetDelivery | null;
  positions: number;
  /** How many ends of duties wait to be sent. */
  ends: number;
}

const riyadhDay = (ms: number) => riyadhDateOf(new Date(ms));

/** Counts what a receipt says of a batch's positions, and returns how many of them were retired. */
export async function saveFleetDay(
  tx: Statements,
  subject: string,
  batch: DriverDutyBatch,
  receipt: DriverDutyAck,
  now: number,
  status = 200,
): Promise<number> {
  const sent = new Set(batch.positions.map(({ clientId }) => clientId));
  const countOf = (ids: readonly string[] = []) => ids.filter((id) => sent.has(id)).length;
  const retired = countOf(receipt.retired);
  if (sent.size > 0) {
    const day = riyadhDay(now);
    await tx.run(
      `INSERT INTO driver_fleet_day
      (subject, day, sent, stored, recorded, retired, held, unknown, unknown_stored, last_sent, updated)
      VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
      ON CONFLICT (subject, day) DO UPDATE SET
        sent = sent + excluded.sent,
        stored = stored + excluded.stored,
        recorded = recorded + excluded.recorded,
        retired = retired + excluded.retired,
        held = held + excluded.held,
        unknown = unknown + excluded.unknown,
        unknown_stored = unknown_stored + excluded.unknown_stored,
        last_sent = max(coalesce(last_sent, excluded.last_sent), coalesce(excluded.last_sent, last_sent)),
        updated = max(updated, excluded.updated)`,
      [
        subject,
        day,
        sent.size,
        receipt.stored?.positions ?? 0,
        countOf(receipt.recorded),
        retired,
        countOf(receipt.held),
        receipt.recorded ? 0 : sent.size,
        receipt.stored ? 0 : sent.size,
        status === 200 ? now : null,
        now,
      ],
    );
    const countReasons = async (kind: "retired" | "held", entries: readonly DutyDisposition[] = []) => {
      for (const { clientId, reason } of entries) {
        if (!sent.has(clientId)) continue;
        await tx.run(
          `INSERT INTO driver_fleet_reason (subject, day, kind, reason, n) VALUES (?, ?, ?, ?, 1)
          ON CONFLICT (subject, day, kind, reason) DO UPDATE SET n = n + 1`,
          [subject, day, kind, reason],
        );
      }
    };
    await countReasons("retired", receipt.discarded);
    await countReasons("held", receipt.deferred);
  }
  await tx.run(
    `INSERT INTO driver_fleet_claim (subject, duty, claim, updated) VALUES (?, ?, ?, ?)
    ON CONFLICT (subject, duty) DO UPDATE SET claim = excluded.claim, updated = excluded.updated
    WHERE ${isNewer}`,
    [subject, batch.dutyId, claimOf(receipt), now],
  );
  await runAll(tx, fleetDayPruning(now));
  return retired;
}

function claimOf({ serverTripId }: DriverDutyAck): FleetClaim {
  if (serverTripId === undefined) return "unknown";
  return serverTripId === null ? "none" : "attached";
}

export const fleetDayPruning = (now: number) => [
  `DELETE FROM driver_fleet_day WHERE updated < ${now - RETENTION_MS}`,
  `DELETE FROM driver_fleet_claim WHERE updated < ${now - RETENTION_MS}`,
];

/** Today's counts and where the server has put the open duty. */
export async function readFleetDay(db: Statements, subject: string, now: number): Promise<FleetDay> {
  const day = riyadhDay(now);
  const totals = await db.first<FleetDayTotals>(
    `SELECT sent, stored, recorded, retired, held, unknown, unknown_stored, last_sent
    FROM driver_fleet_day WHERE subject = ? AND day = ?`,
    [subject, day],
  );
  const reasons = await db.all<FleetDay["reasons"][number]>(
    "SELECT kind, reason, n FROM driver_fleet_reason WHERE subject = ? AND day = ? ORDER BY kind, reason",
    [subject, day],
  );
  const latest = await db.first<{ at: number | null }>(
    "SELECT max(last_sent) AS at FROM driver_fleet_day WHERE subject = ? AND last_sent BETWEEN ? AND ?",
    [subject, now - RETENTION_MS, now],
  );
  return { totals, reasons, claim: await readClaim(db, subject, now), lastSent: latest?.at ?? null };
}

async function readClaim(db: Statements, subject: string, now: number): Promise<FleetClaim> {
  const duty = await readDuty(db);
  if (duty?.subject !== subject || now >= deadline(duty)) return "unknown";
  const row = await db.first<{ claim: FleetClaim }>(
    "SELECT claim FROM driver_fleet_claim WHERE subject = ? AND duty = ? AND updated >= ?",
    [subject, duty.id, now - RETENTION_MS],
  );
  return row?.claim ?? "unknown";
}

type DiagnosticCounts = NonNullable<DriverDiagnostic["fleet"]>;

/** Today's counts for a report; null while a receipt has left some of them open. */
export async function diagnosticFleetCounts(
  db: Statements,
  subject: string,
  now: number,
): Promise<DiagnosticCounts | null> {
  const counts = await db.first<DiagnosticCounts>(
    `SELECT sent, stored, recorded, retired, held FROM driver_fleet_day
    WHERE subject = ? AND day = ? AND updated <= ? AND unknown = 0 AND unknown_stored = 0`,
    [subject, riyadhDay(now), now],
  );
  if (!counts) return null;
  const capped = (count: number) => Math.min(count, DIAGNOSTIC_COUNT_MAX);
  return {
    sent: capped(counts.sent),
    stored: capped(counts.stored),
    recorded: capped(counts.recorded),
    retired: capped(counts.retired),
    held: capped(counts.held),
  };
}

/** What a receipt means for the driver, and whether it says that a position and the duty's end were recorded. */
export function fleetAckResult(
  batch: DriverDutyBatch,
  { recorded, retired, held }: DriverDutyAck,
): { outcome: FleetOutcome; position: boolean; end: boolean } {
  const kept = new Set(recorded);
  const position = batch.positions.some(({ clientId }) => kept.has(clientId));
  const end = batch.transitions.some(({ clientId, kind }) => kind === "end" && kept.has(clientId));
  if (!recorded) return { outcome: "legacy", position, end };
  if (held?.length) return { outcome: "held", position, end };
  return { outcome: retired?.length ? "retired" : "recorded", position, end };
}

export async function saveFleetDelivery(
  db: Statements,
  subject: string,
  now: number,
  delivery: { outcome: FleetOutcome; code: number | null; position?: boolean; end?: boolean },
): Promise<void> {
  const { outcome, code, position = false, end = false } = delivery;
  await pruneDeliveries(db, now);
  const keptTime = (column: string) =>
    `${column} = coalesce(excluded.${column}, CASE WHEN ${column} BETWEEN ?7 AND ?2 THEN ${column} END)`;
  await db.run(
    `INSERT INTO driver_fleet_delivery (subject, updated, outcome, code, last_position, last_end)
    VALUES (?1, ?2, ?3, ?4, ?5, ?6)
    ON CONFLICT (subject) DO UPDATE SET
      updated = excluded.updated, outcome = excluded.outcome, code = excluded.code,
      ${keptTime("last_position")}, ${keptTime("last_end")}
    WHERE ${isNewer}`,
    [subject, now, outcome, code, position ? now : null, end ? now : null, now - RETENTION_MS],
  );
}

export async function readFleetDelivery(db: Statements, subject: string, now: number): Promise<FleetReport> {
  await pruneDeliveries(db, now);
  const row = await db.first<FleetDelivery>(
    "SELECT updated, outcome, code, last_position, last_end FROM driver_fleet_delivery WHERE subject = ?",
    [subject],
  );
  const waiting = await db.first<{ positions: number; ends: number }>(
    `SELECT count(*) FILTER (WHERE kind = 'position') AS positions,
      count(*) FILTER (WHERE kind = 'transition' AND json_extract(${readable("payload")}, '$.kind') = 'end') AS ends
    FROM driver_duty_queue WHERE subject = ?`,
    [subject],
  );
  return { day: await readFleetDay(db, subject, now), row, positions: 0, ends: 0, ...waiting };
}

async function pruneDeliveries(db: Statements, now: number): Promise<void> {
  await db.run("DELETE FROM driver_fleet_delivery WHERE updated < ?", [now - RETENTION_MS]);
}
