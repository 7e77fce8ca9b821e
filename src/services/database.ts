import { type Clock } from "../async/clock";
import { type Database } from "../device/database";
import { dutyQueuePruning } from "../tracking/base/duty-store";
import { dutyTables } from "../tracking/base/duty-tables";
import { fleetDayPruning } from "../tracking/base/fleet-store";
import { noticeStagingPruning } from "../tracking/base/notice-store";
import { safetyPruning, safetyTables, safetyUpgrade } from "../tracking/base/safety-schema";
import { DRIVER_POSITION_QUEUE, tripPositionTable } from "../tracking/base/trip-position-queue";
import { diagnosticsPruning, diagnosticTables } from "./diagnostics/diagnostics-store";
import { KV_TABLE_SQL } from "./sql/key-value";
import { DRIVER_OUTBOX_TABLE, outboxTableSql } from "./sql/outbox";
import { customerInsightsRemoval } from "./visits/cache";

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
      await startUp(db, clock.now());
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

/** Columns that tables of earlier releases lack. */
const ADDED: [table: string, column: string, type: string][] = [
  [DRIVER_POSITION_QUEUE, "office_wall", "INTEGER NOT NULL DEFAULT 0"],
  ["driver_safety_queue", "last_result", "INTEGER"],
  ["driver_safety_queue", "unreadable_since", "INTEGER"],
  ["driver_crashes", "last_result", "INTEGER"],
  ["driver_crashes", "unreadable_since", "INTEGER"],
];

/** One script: the first page waits for this, and each statement by itself costs three messages to the phone. */
async function startUp(db: Database, now: number): Promise<void> {
  const tables = JSON.stringify(ADDED.map(([table]) => table));
  const columns = await db.all<{ tab: string; name: string }>(
    `SELECT DISTINCT tables.value AS tab, columns.name
    FROM json_each(?) AS tables, pragma_table_info(tables.value) AS columns`,
    [tables],
  );
  const missing = ADDED.filter(
    ([table, column]) => !columns.some(({ tab, name }) => tab === table && name === column),
  );
  const statements = [
    ...missing.map(([table, column, type]) => `ALTER TABLE ${table} ADD COLUMN ${column} ${type}`),
    ...safetyUpgrade(now),
    customerInsightsRemoval,
    ...noticeStagingPruning(now),
    ...dutyQueuePruning(now),
    ...fleetDayPruning(now),
    ...safetyPruning(now),
    ...diagnosticsPruning(now),
  ];
  await db.script(["BEGIN IMMEDIATE", ...statements, "COMMIT"].join(";\n"));
}
