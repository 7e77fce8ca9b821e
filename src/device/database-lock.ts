import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type Connection, type Database, type Statements } from "./database";

/** A transaction in which nothing has run for this long, while somebody waits, is taken for a deadlock. */
const IDLE_LIMIT_MS = 10_000;
const WATCH_STEP_MS = 1_000;

interface Turn {
  sql: string;
  start: () => Promise<void>;
  fail: (error: Error) => void;
  /** The transaction that was open when this turn was asked for, and how many statements had run in it by then. */
  asked: { during: Transaction | null; after: number };
}

interface Transaction {
  statements: number;
  running: number;
}

/**
 * All callers of the app share one connection, so an awaited statement of one would fall into another's open
 * transaction and vanish with its rollback. Here everything takes turns, in the order it was asked for.
 */
export function createDatabaseLock(
  connection: Connection,
  { clock, isActive }: { clock: Clock; isActive: () => boolean },
): Database {
  const waiting: Turn[] = [];
  let busy = false;
  let transaction: Transaction | null = null;
  let stopWatch: (() => void) | null = null;

  function takeTurn<Result>(sql: string, run: () => Promise<Result>): Promise<Result> {
    return new Promise<Result>((resolve, reject) => {
      const start = async () => {
        try {
          resolve(await run());
        } catch (error) {
          reject(error);
        }
      };
      const asked = { during: transaction, after: transaction?.statements ?? 0 };
      waiting.push({ sql, start, fail: reject, asked });
      if (!busy) void next();
      else if (transaction && !stopWatch) watch(0, transaction.statements);
    });
  }

  async function next(): Promise<void> {
    busy = true;
    for (let turn = waiting.shift(); turn; turn = waiting.shift()) await turn.start();
    busy = false;
  }

  /**
   * Counts how long a transaction is idle, in small steps and only while the app is active, since timers stand still in
   * the background.
   */
  function watch(idleMs: number, seen: number): void {
    stopWatch = clock.after(WATCH_STEP_MS, () => {
      stopWatch = null;
      if (!transaction || waiting.length === 0) return;
      const idle = transaction.statements === seen && transaction.running === 0;
      const spent = idle ? idleMs + (isActive() ? WATCH_STEP_MS : 0) : 0;
      if (spent < IDLE_LIMIT_MS) return watch(spent, transaction.statements);
      failStuckStatement(transaction);
      watch(0, transaction.statements);
    });
  }

  /**
   * Fails the statement for which an open transaction waits in vain: the one that its work has asked for, outside of
   * `tx`, after its latest statement on `tx`.
   */
  function failStuckStatement(open: Transaction): void {
    const inside = waiting.filter(({ asked }) => asked.during === open);
    const stuck = inside.find(({ asked }) => asked.after === open.statements) ?? inside[0];
    if (!stuck) return;
    waiting.splice(waiting.indexOf(stuck), 1);
    stuck.fail(new Error(`A transaction waits for a statement outside of it: ${stuck.sql}`));
  }

  async function runTransaction<Result>(work: (tx: Statements) => Promise<Result>): Promise<Result> {
    await connection.run("BEGIN IMMEDIATE", []);
    const current: Transaction = { statements: 0, running: 0 };
    let open = true;
    const within = async <Value>(statement: () => Promise<Value>): Promise<Value> => {
      if (!open) throw new Error("This transaction has ended");
      current.running += 1;
      try {
        return await statement();
      } finally {
        current.running -= 1;
        current.statements += 1;
      }
    };
    const tx: Statements = {
      run: (sql, parameters = []) => within(() => connection.run(sql, parameters)),
      first: (sql, parameters = []) => within(() => connection.first(sql, parameters)),
      all: (sql, parameters = []) => within(() => connection.all(sql, parameters)),
    };
    transaction = current;
    try {
      const result = await work(tx);
      open = false;
      await connection.run("COMMIT", []);
      return result;
    } catch (error) {
      open = false;
      // SQLite has already rolled back after some failures (a full disk); the first error is the one to tell.
      await connection.run("ROLLBACK", []).catch(ignore);
      throw error;
    } finally {
      transaction = null;
      stopWatch?.();
      stopWatch = null;
    }
  }

  return {
    run: (sql, parameters = []) => takeTurn(sql, () => connection.run(sql, parameters)),
    first: (sql, parameters = []) => takeTurn(sql, () => connection.first(sql, parameters)),
    all: (sql, parameters = []) => takeTurn(sql, () => connection.all(sql, parameters)),
    script: (sql) => takeTurn(sql, () => connection.script(sql)),
    exclusive: (work) => takeTurn("BEGIN IMMEDIATE", () => runTransaction(work)),
    close: () => takeTurn("close", () => connection.close()),
  };
}
