import { type Statements } from "../../device/database";
import { readable } from "../../services/sql/stored-record";
import { type DutyRecord, parseDuty } from "./duty-record";
import { parseGrant, type TrackingGrant } from "./grant";
import { driverEntry, DUTY_KEY, GRANT_KEY, PREFIX } from "./keys";
import { noticeColumns, type NoticeState } from "./notice-state";

export interface StoredEntries {
  grant: TrackingGrant;
  duty: DutyRecord | null;
  /** This entry and the next two belong to the grant's driver. */
  sessionEnded: string | null;
  cohortEntry: string | null;
  notice: NoticeState;
}

const entries = `
SELECT stored.value AS "grant",
  (SELECT value FROM kv WHERE key = '${DUTY_KEY}') AS duty,
  ${driverEntry(PREFIX.sessionEnded, "stored.subject")} AS sessionEnded,
  ${driverEntry(PREFIX.cohortEntry, "stored.subject")} AS cohortEntry,
  ${noticeColumns("stored.subject")}
FROM (
  SELECT value, json_extract(${readable("value")}, '$.subject') AS subject FROM kv WHERE key = '${GRANT_KEY}'
) AS stored`;

type Row = Record<"grant" | "duty" | "sessionEnded" | "cohortEntry" | keyof NoticeState, string | null>;

/**
 * Reads all that decides whether a batch of positions may be kept, in one statement, since that happens every second.
 */
export async function readStoredEntries(db: Statements): Promise<StoredEntries | null> {
  const row = await db.first<Row>(entries);
  const grant = parseGrant(row?.grant ?? null);
  if (!row || !grant) return null;
  const { sessionEnded, cohortEntry, flag, superseded, choice } = row;
  return {
    grant,
    duty: parseDuty(row.duty),
    sessionEnded,
    cohortEntry,
    notice: { flag, superseded, choice },
  };
}
