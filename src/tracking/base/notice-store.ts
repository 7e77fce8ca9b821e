import {
  DRIVER_NOTICE_VERSION,
  type DriverNoticeChoice,
  DriverNoticeChoiceSchema,
} from "@tarvo/domain/delivery/driver-notice";
import { z } from "zod";
import { type Database, type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { runAll } from "../../services/sql/run-all";
import { readable, readRecord } from "../../services/sql/stored-record";
import { choiceKey, dutyNoticeKey, earlierNoticeKey, pilotNoticeKey, previousNoticeKey } from "./keys";

/** How many answers of one driver may wait for the server, and how long. */
export const noticeStagingLimit = 256;
export const noticeStagingMs = 90 * 86_400_000;

const REFUSAL_LIMIT = 3;
const CHOICES_PER_SEND = 16;
const RETRY_MS = 3_600_000;

export class NoticeStagingFull extends Error {
  override readonly name = "NoticeStagingFull";

  constructor() {
    super("Driver notice staging is full");
  }
}

export const noticeTables = `
CREATE TABLE IF NOT EXISTS driver_notice_choices (
  subject TEXT NOT NULL,
  client TEXT PRIMARY KEY,
  payload TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS driver_notice_subject ON driver_notice_choices (subject);

CREATE TABLE IF NOT EXISTS driver_notice_retry (client TEXT PRIMARY KEY, retry_at INTEGER NOT NULL);
CREATE TRIGGER IF NOT EXISTS driver_notice_retry_cleanup AFTER DELETE ON driver_notice_choices
BEGIN
  DELETE FROM driver_notice_retry WHERE client = OLD.client;
END;

CREATE TABLE IF NOT EXISTS driver_notice_staging (
  client TEXT PRIMARY KEY,
  staged_at INTEGER NOT NULL,
  refusals INTEGER NOT NULL DEFAULT 0
);
CREATE TRIGGER IF NOT EXISTS driver_notice_stage AFTER INSERT ON driver_notice_choices
BEGIN
  INSERT INTO driver_notice_staging (client, staged_at)
  VALUES (NEW.client, CAST(strftime('%s', 'now') AS INTEGER) * 1000);
END;
CREATE TRIGGER IF NOT EXISTS driver_notice_stage_cleanup AFTER DELETE ON driver_notice_choices
BEGIN
  DELETE FROM driver_notice_staging WHERE client = OLD.client;
END;
`;

/** Whether the driver has read the current notice, asked before a duty is opened. */
export async function prepareDutyNotice(tx: Statements, subject: string): Promise<boolean> {
  const choice = await createSqliteKv(tx).get(choiceKey(subject));
  if (choice === null) await tx.run("DELETE FROM kv WHERE key = ?", [dutyNoticeKey(subject)]);
  return choice === "read";
}

/** Keeps an answer, which counts at once, and queues it for the server. */
export async function saveNoticeChoice(
  tx: Statements,
  subject: string,
  choice: DriverNoticeChoice,
): Promise<void> {
  const queued = await tx.first<{ count: number }>(
    "SELECT count(*) AS count FROM driver_notice_choices WHERE subject = ?",
    [subject],
  );
  if (queued && queued.count >= noticeStagingLimit) throw new NoticeStagingFull();
  await tx.run("INSERT INTO driver_notice_choices (subject, client, payload) VALUES (?, ?, ?)", [
    subject,
    choice.clientId,
    JSON.stringify(choice),
  ]);

  const kv = createSqliteKv(tx);
  await kv.set(choiceKey(subject, choice.noticeVersion), choice.choice);
  if (choice.noticeVersion !== DRIVER_NOTICE_VERSION) return;
  await kv.set(dutyNoticeKey(subject), choice.choice === "read" ? "1" : "0");
  await tx.run("DELETE FROM kv WHERE key IN (?, ?, ?)", [
    pilotNoticeKey(subject),
    previousNoticeKey(subject),
    earlierNoticeKey(subject),
  ]);
}

/**
 * What the server made of an answer. "refused": the answer is dropped after the third time; "turned_away": it is sent
 * again later, however often.
 */
export type NoticeVerdict = "accepted" | "refused" | "turned_away";

/** Sends the driver's due answers. A failure of `post` ends the sending and leaves the others as they are. */
export async function sendNoticeChoices(
  db: Database,
  subject: string,
  post: (choice: DriverNoticeChoice) => Promise<NoticeVerdict>,
  now: number,
): Promise<void> {
  const due = await db.all<{ client: string; payload: string }>(
    // A time further ahead than any wait was stored before the clock was set back, so it counts as past.
    `SELECT client, payload FROM driver_notice_choices LEFT JOIN driver_notice_retry USING (client)
    WHERE subject = ? AND (retry_at IS NULL OR retry_at <= ? OR retry_at > ?)
    ORDER BY retry_at IS NOT NULL, retry_at, driver_notice_choices.rowid LIMIT ${CHOICES_PER_SEND}`,
    [subject, now, now + RETRY_MS],
  );
  for (const { client, payload } of due) {
    const choice = readRecord(StagedChoiceSchema, payload);
    const verdict = choice?.clientId === client ? await post(choice) : "turned_away";
    if (verdict === "accepted") {
      await db.run("DELETE FROM driver_notice_choices WHERE client = ?", [client]);
      continue;
    }
    if (verdict === "refused") {
      await db.run("UPDATE driver_notice_staging SET refusals = refusals + 1 WHERE client = ?", [client]);
      await db.run(
        `DELETE FROM driver_notice_choices WHERE client IN
        (SELECT client FROM driver_notice_staging WHERE refusals >= ${REFUSAL_LIMIT})`,
      );
    }
    await db.run(
      `INSERT INTO driver_notice_retry (client, retry_at)
      SELECT client, ? FROM driver_notice_choices WHERE client = ?
      ON CONFLICT (client) DO UPDATE SET retry_at = excluded.retry_at`,
      [now + RETRY_MS, client],
    );
  }
}

/**
 * Takes an answer to any version of the notice, since one to a version that this build no longer knows still counts.
 */
const StagedChoiceSchema = DriverNoticeChoiceSchema.extend({
  clientId: z.string(),
  noticeVersion: z.custom<DriverNoticeChoice["noticeVersion"]>(
    (version) => typeof version === "string" && version !== "",
  ),
  occurredAt: z.string().refine((time) => !Number.isNaN(Date.parse(time))),
}).strip();

export const pruneNoticeStaging = (db: Statements, now: number) => runAll(db, noticeStagingPruning(now));

const occurredAt = `json_extract(${readable("payload")}, '$.occurredAt')`;

/** Drops answers that waited too long. */
export const noticeStagingPruning = (now: number) => [
  `INSERT INTO driver_notice_staging (client, staged_at)
  SELECT client, min(${now}, coalesce(
    CASE WHEN ${occurredAt} GLOB '????-??-??T*' THEN CAST(strftime('%s', ${occurredAt}) AS INTEGER) * 1000 END,
    ${now}
  ))
  FROM driver_notice_choices WHERE client NOT IN (SELECT client FROM driver_notice_staging)`,
  `DELETE FROM driver_notice_choices
  WHERE client IN (SELECT client FROM driver_notice_staging WHERE staged_at <= ${now - noticeStagingMs})`,
];
