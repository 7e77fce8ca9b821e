import { ignore } from "../async/ignore";
import { type Database } from "../device/database";
import { type Phone } from "../device/phone";
import { DAMAGE_SQL, hasRemains, isDamage, setAside, takeOver } from "../services/sql/damaged-file";
import { createSqliteKv, KV_TABLE_SQL } from "../services/sql/key-value";
import { DRIVER_OUTBOX_TABLE, outboxTableSql } from "../services/sql/outbox";
import { addedTrackingColumns, safetyUpgrade, trackingTables } from "../tracking/storage";
import { VISIT_TABLE } from "../visits/visit-storage";

export const DB_NAME = "kelto.db";

const outboxWithIndex = (table: string) => `${outboxTableSql(table)}
CREATE INDEX IF NOT EXISTS ${table}_pending_idx ON ${table} (status, created_at);`;

const settings = `
PRAGMA journal_mode = WAL;
PRAGMA synchronous = FULL;
PRAGMA secure_delete = ON;`;

/** One transaction makes all tables, since a new phone would otherwise wait for its storage after each of them. */
const schema = `
BEGIN IMMEDIATE;
${outboxWithIndex("outbox")}
${outboxWithIndex(DRIVER_OUTBOX_TABLE)}
${outboxTableSql(VISIT_TABLE)}
${trackingTables}
${KV_TABLE_SQL}
COMMIT;
`;

/**
 * Returns the function that opens the app's one database and brings it up to date. After a failure the next call
 * tries again; a damaged file makes room for a new one.
 */
export function createGetDb(phone: Pick<Phone, "clock" | "files" | "openDatabase">): () => Promise<Database> {
  const { clock, files, openDatabase } = phone;
  let shared: Promise<Database> | null = null;

  async function open(): Promise<Database> {
    const db = await openDatabase(DB_NAME);
    try {
      await db.script(settings);
      const [isUpToDate, isTakeOverDue] = await Promise.all([hasLayout(db), hasRemains(files)]);
      if (!isUpToDate) await updateTables(db);
      if (isTakeOverDue) await takeOver(db, files);
      if (!isUpToDate) await updateRows(db, clock.now());
      return db;
    } catch (error) {
      // The file is closed, since it would otherwise be locked for the next try.
      await db.close().catch(ignore);
      throw error;
    }
  }

  return () => {
    shared ??= open()
      .catch(async (error: unknown) => {
        if (!isDamage(error)) throw error;
        await setAside(files, DB_NAME);
        return open();
      })
      .catch((error: unknown) => {
        shared = null;
        throw error;
      });
    return shared;
  };
}

/**
 * All tables and columns of this release, stored in the database once it has them, so that only the first start of a
 * release looks at each table.
 */
const LAYOUT = schema + JSON.stringify(addedTrackingColumns);
const LAYOUT_KEY = "app:tables";

/**
 * Whether the database has the tables of this release; fails if the file is damaged. One statement asks for both,
 * since the first page waits for the answer.
 */
async function hasLayout(db: Database): Promise<boolean> {
  const found = await db
    .first<{ layout: string | null; damage: string | null }>(
      `SELECT (SELECT value FROM kv WHERE key = ?) AS layout, ${DAMAGE_SQL} AS damage`,
      [LAYOUT_KEY],
    )
    .catch((error: unknown) => {
      if (!/no such table/.test(String(error))) throw error;
      // On a new phone there are no tables yet.
      return null;
    });
  if (found?.damage) throw new Error(`The database is malformed: ${found.damage}`);
  return found?.layout === LAYOUT;
}

async function updateTables(db: Database): Promise<void> {
  await db.script(schema);
  const tables = JSON.stringify(addedTrackingColumns.map(([table]) => table));
  const columns = await db.all<{ tab: string; name: string }>(
    `SELECT DISTINCT tables.value AS tab, columns.name
    FROM json_each(?) AS tables, pragma_table_info(tables.value) AS columns`,
    [tables],
  );
  const missing = addedTrackingColumns.filter(
    ([table, column]) => !columns.some(({ tab, name }) => tab === table && name === column),
  );
  const additions = missing.map(
    ([table, column, type]) => `ALTER TABLE ${table} ADD COLUMN ${column} ${type}`,
  );
  await db.script(inTransaction(additions));
}

/**
 * Brings the stored rows up to date. A full disk, on which this fails, must not keep the driver from the day, so the
 * next start tries again.
 */
async function updateRows(db: Database, now: number): Promise<void> {
  try {
    await db.script(inTransaction(safetyUpgrade(now)));
    await createSqliteKv(db).set(LAYOUT_KEY, LAYOUT);
  } catch (error) {
    ignore(error);
    await db.script("ROLLBACK").catch(ignore);
  }
}

const inTransaction = (statements: string[]) => ["BEGIN IMMEDIATE", ...statements, "COMMIT"].join(";\n");
