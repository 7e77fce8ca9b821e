import { z } from "zod";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { readRecord } from "../../services/sql/stored-record";
import { dutyTraceKey } from "./keys";

const TRACE_LIMIT = 32;

const atMs = z.int().refine((at) => !Number.isNaN(new Date(at).getTime()));

const DutyTraceEntrySchema = z.discriminatedUnion("cause", [
  z.object({
    atMs,
    from: z.literal("off"),
    to: z.literal("on"),
    cause: z.enum(["manual_start", "auto_trip"]),
  }),
  z.object({ atMs, from: z.literal("on"), to: z.literal("on"), cause: z.literal("restore") }),
  z.object({
    atMs,
    from: z.literal("on"),
    to: z.literal("off"),
    cause: z.enum(["notice_deferred", "end", "cutoff", "signout"]),
  }),
]);
/** One entry of a driver's shift log: that a duty began, was restored or ended, and why. */
export type DutyTraceEntry = z.infer<typeof DutyTraceEntrySchema>;
export type StartCause = Extract<DutyTraceEntry, { from: "off" }>["cause"];
export type CloseCause = Extract<DutyTraceEntry, { to: "off" }>["cause"];

/** The driver's newest entries, oldest first. */
export async function readDutyTrace(db: Statements, subject: string): Promise<DutyTraceEntry[]> {
  const stored = readRecord(z.array(z.unknown()), await createSqliteKv(db).get(dutyTraceKey(subject))) ?? [];
  return stored
    .slice(-TRACE_LIMIT)
    .map((entry) => DutyTraceEntrySchema.safeParse(entry).data)
    .filter((entry) => entry !== undefined);
}

export async function recordDutyTransition(
  db: Statements,
  subject: string,
  entry: DutyTraceEntry,
): Promise<void> {
  const trace = await readDutyTrace(db, subject);
  const last = trace.at(-1);
  if (entry.cause === "restore" && last?.cause === "restore" && last.atMs === entry.atMs) return;
  const kept = [...trace, entry].slice(-TRACE_LIMIT);
  await createSqliteKv(db).set(dutyTraceKey(subject), JSON.stringify(kept));
}
