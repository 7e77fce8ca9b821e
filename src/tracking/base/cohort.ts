import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { cohortEntryKey } from "./keys";

/**
 * The stored entry that tells which cohort a driver is in: pilot drivers share their position through duty shifts, the
 * others trip by trip. It holds a new id with every change, so that two reads can tell whether the cohort changed.
 */
export function cohortEntry(pilot: boolean, uuid: () => string): string {
  return `${pilot ? "pilot" : "legacy"}:${uuid()}`;
}

/** Whether the stored entry is that of a pilot driver; null while the driver's cohort is unknown. */
export function receiptPilot(entry: string | null): boolean | null {
  if (entry?.startsWith("pilot:")) return true;
  return entry?.startsWith("legacy:") ? false : null;
}

/** The driver's cohort as this phone knows it. */
export async function readCohort(db: Statements, subject: string): Promise<boolean | null> {
  return receiptPilot(await createSqliteKv(db).get(cohortEntryKey(subject)));
}

/** What a trips answer says of the driver's cohort; null if it says nothing. */
export function dutyFlag(answer: Pick<DriverTrips, "dispatchDutyRequired"> | null | undefined) {
  return answer?.dispatchDutyRequired ?? null;
}

/** The days whose trips a duty may follow: today and yesterday. */
export function dutyTripDates(now: number): [today: string, yesterday: string] {
  return [riyadhToday(new Date(now)), riyadhToday(new Date(now - 86_400_000))];
}
