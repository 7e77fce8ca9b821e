import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { z } from "zod";
import { isDue } from "../../async/backoff";
import { type Clock } from "../../async/clock";
import { ignore } from "../../async/ignore";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { readable, readRecord } from "../../services/sql/stored-record";
import { ENDED_WATCHDOG_PREFIX } from "./keys";

const RETRY_SPACING_MS = 60_000;

const EndedWatchdogSchema = z.object({
  subject: z.string(),
  consentId: z.string().nullable(),
  dutyId: z.string().nullable(),
  until: z.number(),
});
export type EndedWatchdog = Omit<z.infer<typeof EndedWatchdogSchema>, "until">;

export interface EndedWatchdogDeps {
  clock: Clock;
  /** Has the phone clean up; true only when that is done. Must not hang. */
  cleanUp: (ended: EndedWatchdog) => Promise<boolean>;
}

/** Remembers the ended grants and duties whose watchdog is still to be cleaned up, and sees to it. */
export function createEndedWatchdogs({ clock, cleanUp }: EndedWatchdogDeps) {
  let nextAt = 0;

  async function rememberEndedWatchdog(tx: Statements, ended: EndedWatchdog): Promise<void> {
    const { subject, consentId, dutyId } = ended;
    const id = consentId ?? dutyId;
    if (id === null) return;
    const now = clock.now();
    const entry = { subject, consentId, dutyId, until: now + DRIVER_DUTY.maxMs };
    await createSqliteKv(tx).set(ENDED_WATCHDOG_PREFIX + id, JSON.stringify(entry));
    await forgetExpired(tx, now);
    nextAt = 0;
  }

  /** Works on the oldest entry; at most once a minute unless forced or the last one succeeded. Never fails. */
  async function retryWatchdogCleanup(db: Statements, forced = false): Promise<void> {
    const now = clock.now();
    if (!forced && !isDue(nextAt, now, RETRY_SPACING_MS)) return;
    nextAt = now + RETRY_SPACING_MS;
    try {
      const row = await db.first<{ key: string; value: string }>(
        `SELECT key, value FROM kv WHERE ${IS_ENTRY} ORDER BY rowid LIMIT 1`,
      );
      if (!row) return;
      const entry = readRecord(EndedWatchdogSchema, row.value);
      if (!entry || now >= entry.until) await forgetExpired(db, now);
      else if (await cleanUp(entry)) {
        // Deletes the entry only as it was read, since the same grant may have been remembered anew.
        await db.run("DELETE FROM kv WHERE key = ? AND value = ?", [row.key, row.value]);
      } else return;
      nextAt = 0;
    } catch (error) {
      // A failure is ignored, since the entry stays for a later call.
      ignore(error);
    }
  }

  return { rememberEndedWatchdog, retryWatchdogCleanup };
}

const IS_ENTRY = `key >= '${ENDED_WATCHDOG_PREFIX}' AND key < '${ENDED_WATCHDOG_PREFIX.slice(0, -1)};'`;

/** Forgets entries that are too old, and those that can't be read, since one would hold up all later ones. */
async function forgetExpired(db: Statements, now: number): Promise<void> {
  const until = `json_extract(${readable("value")}, '$.until')`;
  await db.run(
    `DELETE FROM kv WHERE ${IS_ENTRY} AND (typeof(${until}) NOT IN ('integer', 'real') OR ${until} <= ?)`,
    [now],
  );
}
