import { type Clock } from "../async/clock";
import { type Database, type Statements } from "../device/database";
import { pruneDutyQueue } from "../tracking/base/duty-store";
import { dutyTables } from "../tracking/base/duty-tables";
import { pruneFleetDays } from "../tracking/base/fleet-store";
import { pruneNoticeStaging } from "../tracking/base/notice-store";
import { pruneSafety, safetyTables, upgradeSafetyTables } from "../tracking/base/safety-schema";
import { DRIVER_POSITION_QUEUE, tripPositionTable } from "../tracking/base/trip-position-queue";
import { diagnosticTables, pruneDiagnostics } from "./diagnostics/diagnostics-store";
import { KV_TABLE_SQL } from "./sql/key-value";
import { DRIVER_OUTBOX_TABLE, outboxTableSql } from "./sql/outbox";
import { removeCustomerInsightsCache } from "./visits/cache";

export const DB_NAME = "kelto.db";

const outboxWithIndex = (table: string) => `${outboxTableSql(table)}
CREATE INDEX IF NOT EXISTS ${table}_pending_idx ON ${table} (status, created_at);`;

/**
 * The diagnostics come after the duty queue, on which they declare a trigger. One transaction for all: a new
 * phone would otherwise wait for its storage after each table.
 */
const schema = `
PRAGMA journal_mode = WAL;
PRAGMA synchronous = FULL;
PRAGMA secure_delete = ON;
BEGIN IMMEDIATE;
${outboxWithIndex("outbox")}
${outboxWithIndex(DRIVER_OUTBOX_TABLE)}
${tripPositionTable}
${dutyTables}
${diagnosticTables}
${safetyTables}
${KV_TABLE_SQL}
COMMIT;
`;

export interface DatabaseOptions {
  openDatabase: (name: string) => Promise<Database>;
  clock: Clock;
}

/** Gives the app's one database, up to date and pruned. A failed opening is tried anew at the next call. */
export function createGetDb({ openDatabase, clock }: DatabaseOptions): () => Promise<Database> {
  let shared: Promise<Database> | null = null;

  async function open(): Promise<Database> {
    const db = await openDatabase(DB_NAME);
    try {
      await db.script(schema);
      await db.exclusive((tx) => startUp(tx, clock));
      return db;
    } catch (error) {
      // Left open, the file would be locked for the next try.
      await db.close().catch(() => undefined);
      throw error;
    }
  }

  return () => {
    shared ??= open().catch((error: unknown) => {
      shared = null;
      throw error;
    });
    return shared;
  };
}

async function startUp(tx: Statements, { now }: Clock): Promise<void> {
  await addOfficeWall(tx);
  await upgradeSafetyTables(tx, now());
  await removeCustomerInsightsCache(tx);
  await pruneNoticeStaging(tx, now());
  await pruneDutyQueue(tx, now());
  await pruneFleetDays(tx, now());
  await pruneSafety(tx, now());
  await pruneDiagnostics(tx, now());
}

/** Tables of earlier releases lack this column. */
async function addOfficeWall(tx: Statements): Promise<void> {
  const columns = await tx.all<{ name: string }>(`PRAGMA table_info(${DRIVER_POSITION_QUEUE})`);
  if (columns.some(({ name }) => name === "office_wall")) return;
  await tx.run(`ALTER TABLE ${DRIVER_POSITION_QUEUE} ADD COLUMN office_wall INTEGER NOT NULL DEFAULT 0`);
}
