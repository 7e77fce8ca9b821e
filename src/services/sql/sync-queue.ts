import { backoffMs, isDue } from "../../async/backoff";
import { ignore } from "../../async/ignore";
import { createMemoryKv, type KvStore } from "./key-value";
import { type OutboxStore, type SyncOp } from "./outbox";

const DEFAULT_MAX_ATTEMPTS = 8;
export const LAST_SYNC_KEY = "sync.lastSyncAt";

/** What the `send` of a queue throws to say how the queue goes on; any other error is a plain retry. */
export class SyncSendError extends Error {
  override readonly name = "SyncSendError";
  /** A delay that the server asked for. */
  readonly retryAfterMs: number | null;
  /** Whether the pass ends here, since nothing else would get through now either. */
  readonly stopsPass: boolean;

  constructor(
    /** "hold" ends the pass and counts no attempt; "rejected" parks the operation. */
    readonly outcome: "hold" | "retry" | "rejected",
    message: string,
    { retryAfterMs = null, stopsPass = false }: { retryAfterMs?: number | null; stopsPass?: boolean } = {},
  ) {
    super(message);
    this.retryAfterMs = retryAfterMs;
    this.stopsPass = stopsPass;
  }
}

export interface SyncQueueOptions {
  store: OutboxStore;
  send: (op: SyncOp) => Promise<unknown>;
  isOnline: () => Promise<boolean>;
  now: () => number;
  /** Keeps the time of the last pass that sent something. */
  kv?: KvStore;
  newId?: () => string;
  baseDelayMs?: number;
  maxDelayMs?: number;
  /** An operation is given up after this many attempts. */
  maxAttempts?: number;
  /** The lane of an operation; within a lane nothing overtakes an operation that waits or has just failed. */
  lane?: (op: SyncOp) => string | null;
  /** Skips an operation for this pass without blocking its lane. */
  defer?: (op: SyncOp, rejected: readonly SyncOp[]) => boolean;
  /** Epoch milliseconds before which an operation must not leave, also not by force; 0 for none. */
  notBefore?: (op: SyncOp) => number;
}

export interface FlushResult {
  sent: number;
  failed: number;
  remaining: number;
  rejected?: number;
  held?: true;
}

export type NewOp = Pick<SyncOp, "kind" | "payload">;

export interface SyncQueue {
  enqueue(op: NewOp): Promise<SyncOp>;
  /** Stores all operations or none, in this order. */
  enqueueAll(ops: readonly NewOp[]): Promise<SyncOp[]>;
  /**
   * Sends what is due. A forced pass ignores back-off and begins after a running one; other calls share the running
   * one.
   */
  flush(options?: { force?: boolean }): Promise<FlushResult>;
  status(): Promise<{ pending: number; lastSyncAt: string | null }>;
  /** Takes operations out of every pass; false, and nothing changed, if one has ever been handed to `send`. */
  withdraw(ids: readonly string[]): boolean;
  restore(ids: readonly string[]): void;
}

type Attempt = "sent" | "held" | "rejected" | "retry" | "stopped";

/** Sends stored operations one at a time, in their order, whenever the network allows. */
export function createSyncQueue(options: SyncQueueOptions): SyncQueue {
  const { store, send, isOnline, now, defer } = options;
  const { kv = createMemoryKv(), newId = () => timedId(now()) } = options;
  const { baseDelayMs = 2_000, maxDelayMs = 600_000, maxAttempts = DEFAULT_MAX_ATTEMPTS } = options;
  const { lane = () => null, notBefore = () => 0 } = options;
  const attempted = new Set<string>();
  const withdrawn = new Set<string>();
  let lastCreatedAt = 0;
  let seeding: Promise<void> | null = null;
  let running: Promise<FlushResult> | null = null;

  /**
   * Has new creation times follow the stored ones, also after the clock was set back. Refused operations count, too,
   * since they must leave before later ones when they are tried again.
   */
  function seedCreationTime(): Promise<void> {
    seeding ??= Promise.all([store.listPending(), store.listRejected()]).then(
      (ops) => void (lastCreatedAt = ops.flat().reduce((latest, op) => Math.max(latest, op.createdAt), 0)),
      (error: unknown) => {
        seeding = null;
        throw error;
      },
    );
    return seeding;
  }

  async function enqueueAll(added: readonly NewOp[]): Promise<SyncOp[]> {
    await seedCreationTime();
    const ops = added.map(({ kind, payload }): SyncOp => {
      lastCreatedAt = Math.max(now(), lastCreatedAt + 1);
      const fresh = { attempts: 0, lastError: null, status: "pending", nextAttemptAt: 0 } as const;
      return { id: newId(), kind, payload, createdAt: lastCreatedAt, ...fresh };
    });
    await store.enqueue(...ops);
    return ops;
  }

  async function attempt(op: SyncOp, rejected: SyncOp[]): Promise<Attempt> {
    attempted.add(op.id);
    try {
      await send(op);
      await store.markDone(op.id);
      return "sent";
    } catch (error) {
      ignore(error);
      const steer = error instanceof SyncSendError ? error : new SyncSendError("retry", errorText(error));
      if (steer.outcome === "hold") return "held";
      const attempts = op.attempts + 1;
      if (steer.outcome === "rejected") {
        const refusal = { attempts, nextAttemptAt: 0 };
        await store.markFailed(op.id, steer.message, { ...refusal, dead: false, rejected: true });
        rejected.push({ ...op, ...refusal, lastError: steer.message, status: "rejected" });
        return "rejected";
      }
      const delay =
        steer.retryAfterMs === null
          ? backoffMs(attempts, baseDelayMs, maxDelayMs)
          : Math.min(Math.max(steer.retryAfterMs, 0), maxDelayMs);
      const dead = attempts >= maxAttempts;
      const nextAttemptAt = now() + delay;
      await store.markFailed(op.id, steer.message, { attempts, nextAttemptAt, dead, rejected: false });
      return steer.stopsPass ? "stopped" : "retry";
    }
  }

  async function runPass(force: boolean): Promise<FlushResult> {
    // The refused operations are read first, so that one that is tried again in between is in both lists, never in
    // neither, and what waits for it still waits.
    const rejected = defer ? await store.listRejected() : [];
    const ops = await store.listPending();
    if (ops.length === 0) return { sent: 0, failed: 0, remaining: 0 };
    if (!(await isOnline())) return { sent: 0, failed: 0, remaining: ops.length };

    // What must not leave yet is judged once for the whole pass, since during a slow upload a hold may run out for
    // one of two operations that belong together, and the later one would leave first.
    const start = now();
    const early = new Set(ops.filter((op) => notBefore(op) > start));
    const blocked = new Set<string | null>();
    const tally: Record<Attempt, number> = { sent: 0, held: 0, rejected: 0, retry: 0, stopped: 0 };

    for (const op of ops) {
      const name = lane(op);
      const skipped = withdrawn.has(op.id) || (name !== null && blocked.has(name)) || defer?.(op, rejected);
      if (skipped) continue;
      if (early.has(op) || !(force || isDue(op.nextAttemptAt, now(), maxDelayMs))) {
        blocked.add(name);
        continue;
      }
      const outcome = await attempt(op, rejected);
      tally[outcome] += 1;
      if (outcome === "held" || outcome === "stopped") break;
      if (outcome === "retry") blocked.add(name);
    }

    if (tally.sent > 0) await kv.set(LAST_SYNC_KEY, new Date(now()).toISOString());
    return {
      sent: tally.sent,
      failed: tally.retry + tally.stopped,
      remaining: await store.pendingCount(),
      ...(tally.rejected > 0 && { rejected: tally.rejected }),
      ...(tally.held > 0 && { held: true }),
    };
  }

  function flush({ force = false }: { force?: boolean } = {}): Promise<FlushResult> {
    if (running && !force) return running;
    const forced = () => runPass(true);
    const pass = (running ? running.then(forced, forced) : runPass(force)).finally(() => {
      if (running === pass) running = null;
    });
    running = pass;
    return pass;
  }

  return {
    enqueue: async (op) => (await enqueueAll([op]))[0]!,
    enqueueAll,
    flush,
    status: async () => {
      const [pending, lastSyncAt] = await Promise.all([store.pendingCount(), kv.get(LAST_SYNC_KEY)]);
      return { pending, lastSyncAt };
    },
    withdraw: (ids) => {
      if (ids.some((id) => attempted.has(id))) return false;
      for (const id of ids) withdrawn.add(id);
      return true;
    },
    restore: (ids) => ids.forEach((id) => withdrawn.delete(id)),
  };
}

/** An error's message, a thrown text as it is, anything else as JSON. */
export function errorText(error: unknown): string {
  if (error instanceof Error) return error.message;
  return typeof error === "string" ? error : (JSON.stringify(error) ?? String(error));
}

function timedId(now: number): string {
  const digits = Array.from({ length: 8 }, () => Math.floor(Math.random() * 36).toString(36));
  return `${now.toString(36)}-${digits.join("")}`;
}
