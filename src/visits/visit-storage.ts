import { type Database } from "../device/database";
import { createSqliteKv, type KvStore, prefixedKv } from "../services/sql/key-value";
import { createSqliteOutbox, type OutboxStore, outboxTableSql } from "../services/sql/outbox";
import { entryPrefix } from "./cache";
import { clearDraft } from "./visit-draft";

export const VISIT_TABLE = "salesman_outbox";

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

/** A representative's own entries. */
export function ownEntries(kv: KvStore, subject: string): KvStore {
  return prefixedKv(kv, entryPrefix(subject));
}

/**
 * The outbox of finished visits. A visit replaces its draft in one transaction, since a draft left behind would be
 * saved again, and the server would keep the first version in place of later changes.
 */
export function finishedVisits({ sql, store }: VisitStorage, subject: string): OutboxStore {
  return {
    ...store,
    enqueue: (...visits) =>
      sql.exclusive(async (tx) => {
        await createSqliteOutbox(tx, VISIT_TABLE).enqueue(...visits);
        await clearDraft(ownEntries(createSqliteKv(tx), subject));
      }),
  };
}
