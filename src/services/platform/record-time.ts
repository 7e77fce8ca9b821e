import { CLOCK_SKEW_MS } from "@tarvo/domain/delivery/vocabulary";
import { type Clock } from "../../async/clock";
import { ignore } from "../../async/ignore";
import { type Database } from "../../device/database";
import { createSqliteKv } from "../sql/key-value";

/** Answers tell the server's time to a second or two. */
const UNCERTAINTY_MS = 30_000;
const OFFSET_KEY = "app:serverOffset";

/**
 * When something happened, as the server is told: by the phone's clock, unless that is so fast that the server
 * would refuse it as coming from the future.
 */
export function createRecordTime(openDb: () => Promise<Database>, { now }: Pick<Clock, "now">) {
  let correction = 0;
  /**
   * The offset by which the correction was decided. The correction holds until the clocks have moved, since records
   * must keep their order.
   */
  let decidedBy = 0;
  let restoring: Promise<void> | null = null;
  let lastAt = now();

  /** Decides the correction; `offset` is server time minus phone time. */
  function decide(offset: number): void {
    decidedBy = offset;
    correction = offset <= -(CLOCK_SKEW_MS - UNCERTAINTY_MS) ? offset : 0;
  }

  function keep(offset: number): void {
    decide(offset);
    openDb()
      .then((db) => createSqliteKv(db).set(OFFSET_KEY, String(offset)))
      .catch(ignore);
  }

  /**
   * Notices that the phone's clock was set back, since without a network no answer tells that somebody has put it
   * right.
   */
  function checkClock(): void {
    const setBackBy = lastAt - now();
    if (setBackBy > UNCERTAINTY_MS) keep(decidedBy + setBackBy);
    lastAt = now();
  }

  async function restore(db: Database): Promise<void> {
    const stored = await createSqliteKv(db).get(OFFSET_KEY);
    if (stored !== null && decidedBy === 0) decide(Number(stored));
  }

  return {
    /**
     * The database, once the stored offset has been read. Nothing can be recorded before that, so an app that starts
     * without a network corrects its times as it did before.
     */
    async getDb(): Promise<Database> {
      const db = await openDb();
      await (restoring ??= restore(db).catch(ignore));
      return db;
    },
    /** Takes server time minus phone time, as an answer's date tells it. */
    setServerOffset(ms: number): void {
      lastAt = now();
      if (Math.abs(ms - decidedBy) > UNCERTAINTY_MS) keep(ms);
    },
    recordTime(phoneTime: number): number {
      checkClock();
      return phoneTime + correction;
    },
    /** The time of a record by the phone's clock. */
    phoneTime: (recordTime: number) => recordTime - correction,
  };
}
