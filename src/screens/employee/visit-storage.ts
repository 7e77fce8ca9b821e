import { type Database } from "../../device/database-lock";
import { createSqliteKv, type KvStore } from "../../services/sql/key-value";
import { createSqliteOutbox, type OutboxStore, outboxTableSql } from "../../services/sql/outbox";

const VISIT_TABLE = "salesman_outbox";

export interface VisitStorage {
  sql: Database;
  /** Visits that wait for the network. */
  store: OutboxStore;
  kv: KvStore;
}

export async function visitStorage(getDb: () => Promise<Database>): Promise<VisitStorage> {
  const sql = await getDb();
  await sql.script(outboxTableSql(VISIT_TABLE));
  return { sql, store: createSqliteOutbox(sql, VISIT_TABLE), kv: createSqliteKv(sql) };
}
