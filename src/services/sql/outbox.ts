import { type Statements } from "../../device/database";

/** The driver's steps and photos on their way to the server. */
export const DRIVER_OUTBOX_TABLE = "driver_outbox";
/** The kind that a step of the delivery day has in the driver's outbox. */
export const EVENT_KIND = "driver.event";

/** Only pending operations are sent; a sent one is deleted. */
export type SyncOpStatus = "pending" | "dead" | "rejected";

/** One operation that waits for the network. Times are in epoch milliseconds. */
export interface SyncOp {
  id: string;
  kind: string;
  payload: unknown;
  createdAt: number;
  /** Failed attempts so far. */
  attempts: number;
  lastError: string | null;
  status: SyncOpStatus;
  /** Earliest time of the next unforced attempt; 0 is due now. */
  nextAttemptAt: number;
}

export interface Failure {
  attempts: number;
  nextAttemptAt: number;
  dead: boolean;
  rejected: boolean;
}

export interface OutboxStore {
  /** Stores all operations or none. */
  enqueue(...ops: SyncOp[]): Promise<void>;
  /** The pending operations by creation time, then id. */
  listPending(): Promise<SyncOp[]>;
  listRejected(): Promise<SyncOp[]>;
  /** Pending and rejected operations. */
  listKept(): Promise<SyncOp[]>;
  pendingCount(): Promise<number>;
  markDone(id: string): Promise<void>;
  markFailed(id: string, lastError: string, failure: Failure): Promise<void>;
  /** Makes a rejected operation pending and new again; leaves any other alone. */
  requeue(id: string): Promise<void>;
  remove(id: string): Promise<void>;
  removeMany(ids: readonly string[]): Promise<void>;
}

interface OutboxRow {
  id: string;
  kind: string;
  payload: string | null;
  created_at: number;
  attempts: number;
  last_error: string | null;
  status: string;
  next_attempt_at: number | null;
}

export function outboxTableSql(table: string): string {
  return `CREATE TABLE IF NOT EXISTS ${outboxName(table)} (
  id TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  payload TEXT,
  created_at INTEGER NOT NULL,
  attempts INTEGER NOT NULL DEFAULT 0,
  last_error TEXT,
  status TEXT NOT NULL DEFAULT 'pending',
  next_attempt_at INTEGER NOT NULL DEFAULT 0
);`;
}

/** An operation whose status can't be read, as after damage, counts as pending, since it would otherwise be lost. */
const PENDING = "status NOT IN ('dead', 'rejected')";

export function createSqliteOutbox(db: Statements, table = "outbox"): OutboxStore {
  const name = outboxName(table);
  const list = async (condition: string) => {
    const rows = await db.all<OutboxRow>(`SELECT * FROM ${name} WHERE ${condition} ORDER BY created_at, id`);
    return rows.map(readRow);
  };
  const remove = async (id: string) => void (await db.run(`DELETE FROM ${name} WHERE id = ?`, [id]));

  return {
    // One statement, so that a process killed half way leaves all of them or none.
    enqueue: async (...ops) => {
      if (ops.length === 0) return;
      await db.run(
        `INSERT INTO ${name} (id, kind, payload, created_at, attempts, last_error, status, next_attempt_at)
         VALUES ${ops.map(() => "(?, ?, ?, ?, ?, ?, ?, ?)").join(", ")}`,
        ops.flatMap((op) => [
          op.id,
          op.kind,
          JSON.stringify(op.payload ?? null),
          op.createdAt,
          op.attempts,
          op.lastError,
          op.status,
          op.nextAttemptAt,
        ]),
      );
    },
    listPending: () => list(PENDING),
    listRejected: () => list("status = 'rejected'"),
    listKept: () => list("status <> 'dead'"),
    pendingCount: async () => {
      const row = await db.first<{ pending: number }>(
        `SELECT count(*) AS pending FROM ${name} WHERE ${PENDING}`,
      );
      return row?.pending ?? 0;
    },
    markDone: remove,
    markFailed: async (id, lastError, failure) => {
      await db.run(
        `UPDATE ${name} SET attempts = ?, last_error = ?, next_attempt_at = ?, status = ? WHERE id = ?`,
        [failure.attempts, lastError, failure.nextAttemptAt, statusAfter(failure), id],
      );
    },
    requeue: async (id) => {
      await db.run(
        `UPDATE ${name} SET status = 'pending', attempts = 0, last_error = NULL, next_attempt_at = 0
         WHERE id = ? AND status = 'rejected'`,
        [id],
      );
    },
    remove,
    removeMany: async (ids) => {
      if (ids.length === 0) return;
      await db.run(`DELETE FROM ${name} WHERE id IN (SELECT value FROM json_each(?))`, [JSON.stringify(ids)]);
    },
  };
}

/** An outbox that ends with the process, for tests and callers outside. */
export function createMemoryOutbox(): OutboxStore & { all(): Promise<SyncOp[]> } {
  const ops = new Map<string, SyncOp>();
  const all = async () => [...ops.values()].map((op) => ({ ...op }));
  const list = async (...statuses: SyncOpStatus[]) =>
    (await all())
      .filter((op) => statuses.includes(op.status))
      .sort((one, other) => one.createdAt - other.createdAt || (one.id < other.id ? -1 : 1));
  const change = (id: string, changes: Partial<SyncOp>) => {
    const op = ops.get(id);
    if (op) ops.set(id, { ...op, ...changes });
  };
  const remove = async (id: string) => void ops.delete(id);

  return {
    all,
    enqueue: async (...added) => {
      for (const op of added) ops.set(op.id, { ...op });
    },
    listPending: () => list("pending"),
    listRejected: () => list("rejected"),
    listKept: () => list("pending", "rejected"),
    pendingCount: async () => (await list("pending")).length,
    markDone: remove,
    markFailed: async (id, lastError, failure) => {
      const { attempts, nextAttemptAt } = failure;
      change(id, { attempts, nextAttemptAt, lastError, status: statusAfter(failure) });
    },
    requeue: async (id) => {
      if (ops.get(id)?.status !== "rejected") return;
      change(id, { status: "pending", attempts: 0, lastError: null, nextAttemptAt: 0 });
    },
    remove,
    removeMany: async (ids) => ids.forEach((id) => ops.delete(id)),
  };
}

/** Table names can't be parameters of a statement. */
function outboxName(table: string): string {
  if (!/^[a-z][a-z0-9_]*$/.test(table)) throw new Error(`Invalid outbox table "${table}"`);
  return table;
}

function statusAfter({ dead, rejected }: Failure): SyncOpStatus {
  if (rejected) return "rejected";
  return dead ? "dead" : "pending";
}

function readRow(row: OutboxRow): SyncOp {
  return {
    id: row.id,
    kind: row.kind,
    payload: readPayload(row.payload),
    createdAt: row.created_at,
    attempts: row.attempts,
    lastError: row.last_error,
    status: row.status === "dead" || row.status === "rejected" ? row.status : "pending",
    nextAttemptAt: row.next_attempt_at ?? 0,
  };
}

function readPayload(text: string | null): unknown {
  try {
    return JSON.parse(text ?? "null");
  } catch {
    return text;
  }
}
