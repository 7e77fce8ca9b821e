import { z } from "zod";
import { type Statements } from "../device/database";
import { readable, readRecord } from "../services/sql/stored-record";

const CACHE_MAX_AGE_MS = 7 * 24 * 3_600_000;

const EntrySchema = z.object({ savedAt: z.number(), data: z.unknown() });

/** How the keys of a representative's entries begin; "%" stands for all representatives in a LIKE pattern. */
export function entryPrefix(subject: string): string {
  return `salesman:${subject}:`;
}

/** What a representative's saved copy holds; null when it is too old or can't be read. */
export function readCache(raw: string | null, now: number): unknown {
  const entry = readRecord(EntrySchema, raw);
  return entry && entry.savedAt >= now - CACHE_MAX_AGE_MS ? entry.data : null;
}

/** An earlier form of the app kept what it knew of customers; nothing reads that any more. */
export async function removeCustomerInsights(db: Statements): Promise<void> {
  await db.run("DELETE FROM kv WHERE key LIKE ?", [`${entryPrefix("%")}customer:%`]);
}

export async function clearVisitPlans(db: Statements): Promise<void> {
  await db.run("DELETE FROM kv WHERE key LIKE ?", [`${entryPrefix("%")}plan`]);
}

/**
 * Removes every representative's saved copies and visit in progress at a sign-out. Whoever signs out only to
 * renew an ended sign-in, in the middle of a visit, keeps that visit: `keepDraftOf` is then their subject.
 */
export async function clearSalesmanCache(db: Statements, keepDraftOf: string | null = null): Promise<void> {
  await removeCustomerInsights(db);
  await clearVisitPlans(db);
  await db.run("DELETE FROM kv WHERE key LIKE ? AND key IS NOT ?", [
    `${entryPrefix("%")}draft`,
    keepDraftOf === null ? null : `${entryPrefix(keepDraftOf)}draft`,
  ]);
}

/** Deletes old visits in progress, since one may be left when the app ends in the middle of a sign-out. */
export async function forgetOldVisits(db: Statements, now: number): Promise<void> {
  const startedAt = `json_extract(${readable("value")}, '$.arrival.startedAt')`;
  await db.run(`DELETE FROM kv WHERE key LIKE ? AND ${startedAt} < ?`, [
    `${entryPrefix("%")}draft`,
    new Date(now - CACHE_MAX_AGE_MS).toISOString(),
  ]);
}
