import { type Statements } from "../../device/database";

/** Texts by key; owners prefix their keys ("driver:", "salesman:", …). */
export interface KvStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
}

export const KV_TABLE_SQL = "CREATE TABLE IF NOT EXISTS kv (key TEXT PRIMARY KEY, value TEXT);";

export function createSqliteKv(db: Statements): KvStore {
  return {
    get: async (key) => {
      const row = await db.first<{ value: string | null }>("SELECT value FROM kv WHERE key = ?", [key]);
      return row?.value ?? null;
    },
    // An update keeps the row where it is; REPLACE would move it to the end.
    set: async (key, value) => {
      await db.run(
        "INSERT INTO kv (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value",
        [key, value],
      );
    },
  };
}

export function createMemoryKv(): KvStore {
  const values = new Map<string, string>();
  return {
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
  };
}

/** A part of a store: every key is written with the prefix in front. */
export function prefixedKv(kv: KvStore, prefix: string): KvStore {
  return {
    get: (key) => kv.get(prefix + key),
    set: (key, value) => kv.set(prefix + key, value),
  };
}

/** The key of what is kept for one driver, such as trips, drafts and times of the last sending. */
export function driverKey(subject: string, name: string): string {
  return `driver:${subject}:${name}`;
}
