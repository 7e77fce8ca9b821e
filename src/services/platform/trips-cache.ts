import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { z } from "zod";
import { type Statements } from "../../device/database";
import { driverKey, type KvStore } from "../sql/key-value";
import { readRecord } from "../sql/stored-record";
import { TripsAnswerSchema } from "./trips-answer";

export const TRIP_CACHE_MAX_AGE_MS = 3 * 24 * 3_600_000;

const TripsEntrySchema = z.object({ savedAt: z.number(), data: TripsAnswerSchema });

/** `date` is a Riyadh business day. */
export function tripsKey(subject: string, date: string): string {
  return driverKey(subject, `trips:${date}`);
}

/** One day's answer of the server and when it arrived. */
export interface TripsEntry {
  savedAt: number;
  data: DriverTrips;
}

/** Reads what the cache holds for a day; null when that is too old or can't be read. */
export function readTripsEntry(raw: string | null, now: number): TripsEntry | null {
  const entry = readRecord(TripsEntrySchema, raw);
  return entry && entry.savedAt >= now - TRIP_CACHE_MAX_AGE_MS ? entry : null;
}

export async function readTrips(
  kv: Pick<KvStore, "get">,
  subject: string,
  date: string,
  now: number,
): Promise<TripsEntry | null> {
  return readTripsEntry(await kv.get(tripsKey(subject, date)), now);
}

/** What the cache holds from a day on, in the order of dates. */
export async function readTripsSince(
  db: Statements,
  subject: string,
  date: string,
  now: number,
): Promise<[date: string, entry: TripsEntry][]> {
  const rows = await db.all<{ key: string; value: string | null }>(
    "SELECT key, value FROM kv WHERE key BETWEEN ? AND ? ORDER BY key",
    [tripsKey(subject, date), tripsKey(subject, "9999")],
  );
  return rows.flatMap(({ key, value }) => {
    const entry = readTripsEntry(value, now);
    return entry ? [[key.slice(tripsKey(subject, "").length), entry]] : [];
  });
}

export async function writeTrips(
  kv: Pick<KvStore, "set">,
  subject: string,
  date: string,
  data: DriverTrips,
  savedAt: number,
): Promise<void> {
  await kv.set(tripsKey(subject, date), JSON.stringify({ savedAt, data }));
}

/** Deletes entries that are too old or can't be read, and returns how many. */
export async function pruneTripsCache(db: Statements, now: number): Promise<number> {
  const rows = await db.all<{ key: string; value: string | null }>(
    `SELECT key, value FROM kv WHERE key LIKE '${ALL_TRIPS}'`,
  );
  let pruned = 0;
  for (const { key, value } of rows) {
    if (readTripsEntry(value, now)) continue;
    // The day may have been loaded again in the meantime.
    const { changes } = await db.run("DELETE FROM kv WHERE key = ? AND value IS ?", [key, value]);
    pruned += changes;
  }
  return pruned;
}

export async function clearOtherTrips(db: Statements, subject: string): Promise<void> {
  await db.run(`DELETE FROM kv WHERE key LIKE '${ALL_TRIPS}' AND key NOT LIKE ? ESCAPE '\\'`, [
    ownTrips(subject),
  ]);
}

export async function clearOwnTrips(db: Statements, subject: string): Promise<void> {
  await db.run("DELETE FROM kv WHERE key LIKE ? ESCAPE '\\'", [ownTrips(subject)]);
}

export async function clearTripsCache(db: Statements): Promise<void> {
  await db.run(`DELETE FROM kv WHERE key LIKE '${ALL_TRIPS}'`);
}

const ALL_TRIPS = "driver:%:trips:%";

function ownTrips(subject: string): string {
  return `${driverKey(subject, "trips:").replace(/[\\%_]/g, "\\$&")}%`;
}
