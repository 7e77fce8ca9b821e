import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { z } from "zod";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { readRecord } from "../../services/sql/stored-record";
import { type TrackingGrant } from "./grant";
import { DUTY_KEY } from "./keys";

/** The least time between two tries to start a duty's tracking. */
export const DUTY_RESTART_MS = 60_000;

/** The one open duty of this phone. Times are in epoch ms. */
const DutyRecordSchema = z.object({
  id: z.string(),
  subject: z.string(),
  started: z.number(),
  trip: z.string().nullable(),
  /** When the last trip finished; null on a trip and before the first one has finished. */
  finished: z.number().nullable(),
  /** When the trip last changed, or tracking went on or off. Earlier positions no longer count. */
  since: z.number(),
  tracking: z.boolean(),
  /** When the newest queued position was recorded. */
  lastFix: z.number().nullable(),
  stationarySince: z.number().nullable(),
  /** When tracking may be started again, and how often in a row that was tried, up to 2. */
  retryAt: z.number().optional(),
  retryCount: z.number().optional(),
});
export type DutyRecord = z.infer<typeof DutyRecordSchema>;

/** The time at which a duty is over, whether or not somebody has closed it. */
export function deadline({ started, finished }: Pick<DutyRecord, "started" | "finished">): number {
  const afterTrip = finished === null ? Infinity : finished + DRIVER_DUTY.afterTripMs;
  return Math.min(started + DRIVER_DUTY.maxMs, afterTrip);
}

/** Whether this grant lets the phone record for the duty as it is: on its trip, or between two. */
export function isGranted(
  { id, subject, trip }: DutyRecord,
  grant: Pick<TrackingGrant, "dutyId" | "subject" | "tripId">,
): boolean {
  return grant.dutyId === id && grant.subject === subject && grant.tripId === (trip ?? id);
}

export function parseDuty(text: string | null): DutyRecord | null {
  return readRecord(DutyRecordSchema, text);
}

export async function readDuty(db: Statements): Promise<DutyRecord | null> {
  return parseDuty(await createSqliteKv(db).get(DUTY_KEY));
}

export async function saveDuty(db: Statements, duty: DutyRecord): Promise<void> {
  await createSqliteKv(db).set(DUTY_KEY, JSON.stringify(duty));
}
