import { type Statements } from "../../device/database-lock";
import { type DutyRecord, parseDuty } from "./duty-record";
import { parseGrant, type TrackingGrant } from "./grant";
import { DUTY_KEY, GRANT_KEY, PREFIX } from "./keys";
import { type NoticeState } from "./notice-state";
import { readable } from "./stored-record";

export interface StoredEntries {
  grant: TrackingGrant;
  duty: DutyRecord | null;
  /** These belong to the grant's driver. */
  sessionEnded: string | null;
  cohortReceipt: string | null;
  notice: NoticeState;
}

const ofDriver = (prefix: string) => `(SELECT value FROM kv WHERE key = '${prefix}' || stored.subject)`;

const entries = `
SELECT stored.value AS "grant",
  (SELECT value FROM kv WHERE key = '${DUTY_KEY}') AS duty,
  ${ofDriver(PREFIX.sessionEnded)} AS sessionEnded,
  ${ofDriver(PREFIX.cohortReceipt)} AS cohortReceipt,
  ${ofDriver(PREFIX.dutyNotice)} AS flag,
  coalesce(
    ${ofDriver(PREFIX.pilotNotice)}, ${ofDriver(PREFIX.previousNotice)}, ${ofDriver(PREFIX.earlierNotice)}
  ) AS superseded,
  ${ofDriver(PREFIX.noticeChoice)} AS choice
FROM (
  SELECT value, json_extract(${readable("value")}, '$.subject') AS subject FROM kv WHERE key = '${GRANT_KEY}'
) AS stored`;

type Row = Record<"grant" | "duty" | "sessionEnded" | "cohortReceipt" | keyof NoticeState, string | null>;

/** All that decides whether a batch of positions may be kept, in one statement: it runs every second. */
export async function readStoredEntries(db: Statements): Promise<StoredEntries | null> {
  const row = await db.first<Row>(entries);
  const grant = parseGrant(row?.grant ?? null);
  if (!row || !grant) return null;
  const { sessionEnded, cohortReceipt, flag, superseded, choice } = row;
  return {
    grant,
    duty: parseDuty(row.duty),
    sessionEnded,
    cohortReceipt,
    notice: { flag, superseded, choice },
  };
}
