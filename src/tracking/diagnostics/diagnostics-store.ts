/*
 * Keeps a driver's recent errors, duty transitions and unsent reports in SQL tables, each bounded
 * by number and age. Errors and reports are written by calls, while transitions are copied by a
 * trigger whenever a matching row enters the duty queue. A queued report stays until it is posted,
 * found unreadable, refused too often, trimmed or pruned. Two triggers tie the refusal counts to
 * the queue: reaching the limit deletes the report, and deleting a report deletes its count.
 * Trimming goes by seq, the order of insertion, whereas pruning and reading go by the time of the
 * event.
 */
import {
  DIAGNOSTIC_ERRORS,
  DIAGNOSTIC_RETENTION_DAYS,
  type DiagnosticError,
  type DiagnosticTransition,
  type DriverDiagnostic,
  DriverDiagnosticSchema,
} from "@tarvo/domain/delivery/diagnostics";
import { z } from "zod";
import { backoffMs } from "../../async/backoff";
import { type Statements } from "../../device/database";
import { DriverApiError } from "../../services/platform/outcomes";
import { runAll } from "../../services/sql/run-all";
import { readRecord } from "../../services/sql/stored-record";
import { PREFIX } from "../base/keys";

export const diagnosticLifetimeMs = DIAGNOSTIC_RETENTION_DAYS * 86_400_000;

/**
 * This counts the reports of all drivers together, so one driver's new reports can push out
 * another's old ones.
 */
const QUEUE_LIMIT = 128;
/** How many of the newest errors and duty transitions are kept, of one driver and of all. */
export const ERROR_LIMITS = { subject: 50, all: 256 };
/**
 * These numbers become part of the trigger's text. A trigger that exists under the same name is
 * not created again, so a changed limit takes effect there only once the old trigger is dropped.
 */
export const TRANSITION_LIMITS = { subject: 20, all: 128 };
/**
 * Rows beyond this number wait for a later drain; unreadable rows count towards it, too.
 */
const REPORTS_PER_DRAIN = 4;
const RETRY_BASE_MS = 60_000;
/**
 * This caps the wait and also bounds the window in which a drain regards a retry time as still
 * ahead. The two must agree, or a report could be sent too early or a wait left from a wrong clock
 * be obeyed.
 */
const RETRY_MAX_MS = 3_600_000;
/**
 * The limit is written into a trigger, so an existing database keeps the number its trigger was
 * created with.
 */
const REFUSAL_LIMIT = 3;

/** A driver's duty transition, by its kind in the duty queue. */
const TRANSITION_CODES: Record<string, DiagnosticTransition> = {
  start: "duty_started",
  end: "duty_ended",
  tracking_on: "tracking_started",
  tracking_off: "tracking_stopped",
  trip_start: "trip_started",
  trip_finish: "trip_ended",
};

/**
 * SQL that tells whether a driver is in the pilot, since only such drivers send reports; `subject` is an expression.
 */
const inPilot = (subject: string) =>
  `EXISTS (SELECT 1 FROM kv WHERE key = '${PREFIX.cohortEntry}' || ${subject} AND value GLOB 'pilot:?*')`;

/**
 * Table and limit go into the SQL as text, so they must come from constants.
 */
const trimAll = (table: string, limit: number) =>
  `DELETE FROM ${table} WHERE seq NOT IN (SELECT seq FROM ${table} ORDER BY seq DESC LIMIT ${limit})`;

/**
 * The subject is an SQL expression that appears twice: "?" needs the same value bound twice, while
 * the trigger passes NEW.subject.
 */
const trimSubject = (table: string, limit: number, subject: string) =>
  `DELETE FROM ${table} WHERE subject = ${subject} AND seq NOT IN
  (SELECT seq FROM ${table} WHERE subject = ${subject} ORDER BY seq DESC LIMIT ${limit})`;

/** To be run after the duty tables: one trigger watches their queue. */
export const diagnosticTables = `
CREATE TABLE IF NOT EXISTS driver_diagnostic_queue (
  seq INTEGER PRIMARY KEY,
  subject TEXT NOT NULL,
  report_id TEXT NOT NULL,
  occurred INTEGER NOT NULL,
  payload TEXT NOT NULL,
  attempts INTEGER DEFAULT 0,
  retry_at INTEGER DEFAULT 0,
  UNIQUE (subject, report_id)
);
CREATE INDEX IF NOT EXISTS driver_diagnostic_due ON driver_diagnostic_queue (subject, retry_at, seq);

CREATE TABLE IF NOT EXISTS driver_diagnostic_refusals (
  subject TEXT NOT NULL,
  report_id TEXT NOT NULL,
  refusals INTEGER NOT NULL,
  PRIMARY KEY (subject, report_id)
);
CREATE TRIGGER IF NOT EXISTS driver_diagnostic_forget_refusals AFTER DELETE ON driver_diagnostic_queue
BEGIN
  DELETE FROM driver_diagnostic_refusals WHERE subject = OLD.subject AND report_id = OLD.report_id;
END;
CREATE TRIGGER IF NOT EXISTS driver_diagnostic_refusal_limit AFTER UPDATE ON driver_diagnostic_refusals
WHEN NEW.refusals >= ${REFUSAL_LIMIT}
BEGIN
  DELETE FROM driver_diagnostic_queue WHERE subject = NEW.subject AND report_id = NEW.report_id;
END;

CREATE TABLE IF NOT EXISTS driver_diagnostic_errors (
  seq INTEGER PRIMARY KEY,
  subject TEXT NOT NULL,
  occurred INTEGER NOT NULL,
  code TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS driver_diagnostic_error_subject ON driver_diagnostic_errors (subject, seq);

CREATE TABLE IF NOT EXISTS driver_diagnostic_transitions (
  seq INTEGER PRIMARY KEY,
  subject TEXT NOT NULL,
  occurred TEXT NOT NULL,
  code TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS driver_diagnostic_transition_subject ON driver_diagnostic_transitions (subject, seq);
DROP TRIGGER IF EXISTS driver_diagnostic_transition;
CREATE TRIGGER IF NOT EXISTS driver_diagnostic_transition_pilot AFTER INSERT ON driver_duty_queue
WHEN NEW.kind = 'transition'
  AND json_extract(NEW.payload, '$.kind') IN (${quoted(Object.keys(TRANSITION_CODES))})
  AND ${inPilot("NEW.subject")}
  AND NOT EXISTS (SELECT 1 FROM kv WHERE key = '${PREFIX.sessionEnded}' || NEW.subject AND value = '1')
BEGIN
  INSERT INTO driver_diagnostic_transitions (subject, occurred, code) VALUES (
    NEW.subject,
    json_extract(NEW.payload, '$.recordedAt'),
    CASE json_extract(NEW.payload, '$.kind')
      ${Object.entries(TRANSITION_CODES)
        .map(([kind, code]) => `WHEN '${kind}' THEN '${code}'`)
        .join("\n      ")}
    END
  );
  ${trimSubject("driver_diagnostic_transitions", TRANSITION_LIMITS.subject, "NEW.subject")};
  ${trimAll("driver_diagnostic_transitions", TRANSITION_LIMITS.all)};
END;
`;

/**
 * The pattern asks for at least one character after the colon: "pilot:1" matches, "pilot:" and
 * "legacy:1" don't. EXISTS gives 1 or 0, hence the comparison.
 */
export async function isPilotDriver(db: Statements, subject: string): Promise<boolean> {
  const row = await db.first<{ pilot: number }>(`SELECT ${inPilot("?")} AS pilot`, [subject]);
  return row?.pilot === 1;
}

/** Needs a transaction, like every operation here that both adds and trims. */
export async function storeFieldError(tx: Statements, subject: string, code: DiagnosticError, at: number) {
  // The type holds only at compile time. An unknown code throws here, before anything is written.
  const known = z.enum(DIAGNOSTIC_ERRORS).parse(code);
  const table = "driver_diagnostic_errors";
  await tx.run(`INSERT INTO ${table} (subject, occurred, code) VALUES (?, ?, ?)`, [subject, at, known]);
  await tx.run(trimSubject(table, ERROR_LIMITS.subject, "?"), [subject, subject]);
  // The driver's own surplus goes first, so that it doesn't cost other drivers their rows here.
  await tx.run(trimAll(table, ERROR_LIMITS.all));
}

/** The driver's newest error codes up to a moment, oldest first. */
export async function diagnosticErrors(db: Statements, subject: string, at: number) {
  // The start of the window is excluded and its end included, so an error stored in the same
  // millisecond as the report still belongs to it. Descending order makes the limit keep the
  // newest rows.
  const rows = await db.all<{ code: DiagnosticError }>(
    `SELECT code FROM driver_diagnostic_errors WHERE subject = ? AND occurred > ? AND occurred <= ?
    ORDER BY seq DESC LIMIT ${ERROR_LIMITS.subject}`,
    [subject, at - diagnosticLifetimeMs, at],
  );
  // Callers append to this list and cut it from the front, which keeps the newest entries only if
  // the oldest come first.
  return rows.map(({ code }) => code).reverse();
}

/** The driver's newest duty transitions up to a moment, oldest first. */
export async function diagnosticTransitions(db: Statements, subject: string, at: number) {
  // Here the time is ISO text copied from the duty payload, so the bounds are ISO text as well.
  // Such strings in UTC and of equal length sort in order of time.
  const rows = await db.all<{ code: DiagnosticTransition }>(
    `SELECT code FROM driver_diagnostic_transitions WHERE subject = ? AND occurred > ? AND occurred <= ?
    ORDER BY seq DESC LIMIT ${TRANSITION_LIMITS.subject}`,
    [subject, isoTime(at - diagnosticLifetimeMs), isoTime(at)],
  );
  return rows.map(({ code }) => code).reverse();
}

/** Queues a valid report once; an invalid one fails and leaves no trace. */
export async function enqueueDiagnostic(tx: Statements, subject: string, report: DriverDiagnostic) {
  // Parsing comes before any write, so a caller that catches the error can still queue a simpler
  // report in the same transaction.
  const valid = DriverDiagnosticSchema.parse(report);
  // A repeated id keeps the first row with its attempts and retry time. This lets an interruption
  // be queued again when its acknowledgement failed.
  await tx.run(
    `INSERT INTO driver_diagnostic_queue (subject, report_id, occurred, payload) VALUES (?, ?, ?, ?)
    ON CONFLICT (subject, report_id) DO NOTHING`,
    [subject, valid.reportId, Date.parse(valid.occurredAt), JSON.stringify(valid)],
  );
  // Rows trimmed here also fire the delete trigger, so their refusal counts go with them.
  await tx.run(trimAll("driver_diagnostic_queue", QUEUE_LIMIT));
}

interface QueuedReport {
  report_id: string;
  payload: string;
  attempts: number;
}

/** Sends the driver's due reports one after another; one that fails doesn't hold up the others. */
export async function drainDiagnosticQueue(
  db: Statements,
  subject: string,
  now: number,
  post: (report: DriverDiagnostic) => Promise<void>,
): Promise<void> {
  // New reports have a retry time of 0 and are due at once. With now at 10,000,000, retry times
  // from 10,000,001 to 13,600,000 must wait, and 13,600,001 is due again.
  const due = await db.all<QueuedReport>(
    `SELECT report_id, payload, attempts FROM driver_diagnostic_queue
    WHERE subject = ? AND retry_at NOT BETWEEN ? AND ? ORDER BY seq LIMIT ${REPORTS_PER_DRAIN}`,
    // A retry further ahead than the longest wait dates from before the clock was set back, so it is due, too.
    [subject, now + 1, now + RETRY_MAX_MS],
  );
  for (const { report_id: id, payload, attempts } of due) {
    const report = readRecord(DriverDiagnosticSchema, payload);
    // Null stands for a sent report as well as for an unreadable one; both are deleted below,
    // since trying again would gain nothing.
    const failure = report && (await failureOf(post(report)));
    if (failure) await postpone(db, { subject, id, attempts, now }, failure.error);
    else
      await db.run("DELETE FROM driver_diagnostic_queue WHERE subject = ? AND report_id = ?", [subject, id]);
  }
}

/**
 * The error is wrapped in an object so that even a rejection with an empty value counts as a
 * failure.
 */
async function failureOf(sending: Promise<void>): Promise<{ error: unknown } | null> {
  return sending.then(
    () => null,
    (error: unknown) => ({ error }),
  );
}

async function postpone(
  db: Statements,
  { subject, id, attempts, now }: { subject: string; id: string; attempts: number; now: number },
  error: unknown,
): Promise<void> {
  // No answer or another passing failure only lengthens the wait; it never brings the report
  // closer to being given up.
  if (error instanceof DriverApiError && (error.outcome.kind === "rejected" || error.forbidden)) {
    // An update, not a replacement: only an update fires the trigger that gives the report up.
    await db.run(
      `INSERT INTO driver_diagnostic_refusals (subject, report_id, refusals) VALUES (?, ?, 1)
      ON CONFLICT (subject, report_id) DO UPDATE SET refusals = refusals + 1`,
      [subject, id],
    );
  }
  // After the last permitted refusal the trigger has already deleted the row, so this update
  // matches nothing and the report stays gone. The wait follows all failures: 1 minute after the
  // first, 2 after the second, at most 60.
  await db.run(
    "UPDATE driver_diagnostic_queue SET attempts = ?, retry_at = ? WHERE subject = ? AND report_id = ?",
    [attempts + 1, now + backoffMs(attempts + 1, RETRY_BASE_MS, RETRY_MAX_MS), subject, id],
  );
}

export const pruneDiagnostics = (db: Statements, now: number) => runAll(db, diagnosticsPruning(now));

/** Forgets what is too old, and the transitions of drivers who left the pilot. */
export function diagnosticsPruning(now: number): string[] {
  // The cutoff itself is deleted, in line with the reading functions, which only take what is
  // later than it.
  const cutoff = now - diagnosticLifetimeMs;
  // Plain statements carry no bound values, so the cutoff is written into the text as a number or
  // ISO time.
  return [
    `DELETE FROM driver_diagnostic_transitions
    WHERE occurred <= '${isoTime(cutoff)}' OR NOT ${inPilot("driver_diagnostic_transitions.subject")}`,
    `DELETE FROM driver_diagnostic_errors WHERE occurred <= ${cutoff}`,
    `DELETE FROM driver_diagnostic_queue WHERE occurred <= ${cutoff}`,
  ];
}

const isoTime = (at: number) => new Date(at).toISOString();

/**
 * This must stay a function declaration: the table script above calls it while the module loads,
 * when a const down here would not be set yet. Words are not escaped, so they must not contain a
 * single quote.
 */
function quoted(words: string[]): string {
  return words.map((word) => `'${word}'`).join(", ");
}
