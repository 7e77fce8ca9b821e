import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { type Statements } from "../../device/database";
import { createSqliteKv } from "../../services/sql/key-value";
import { cohortReceiptKey } from "./keys";

/**
 * Pilot drivers share their position through duty shifts, the others trip by trip. Which one a driver is, the
 * phone keeps as a receipt that is new with every change, so that two reads can tell whether it changed.
 */
export function cohortReceipt(pilot: boolean, uuid: () => string): string {
  return `${pilot ? "pilot" : "legacy"}:${uuid()}`;
}

/** Null while the driver's cohort is unknown. */
export function receiptPilot(receipt: string | null): boolean | null {
  if (receipt?.startsWith("pilot:")) return true;
  return receipt?.startsWith("legacy:") ? false : null;
}

/** The driver's cohort as this phone knows it. */
export async function readCohort(db: Statements, subject: string): Promise<boolean | null> {
  return receiptPilot(await createSqliteKv(db).get(cohortReceiptKey(subject)));
}

/** What a trips answer says of the driver's cohort; null if it says nothing. */
export function dutyFlag(answer: Pick<DriverTrips, "dispatchDutyRequired"> | null | undefined) {
  return answer?.dispatchDutyRequired ?? null;
}

/** The days whose trips a duty may follow: today and yesterday. */
export function dutyTripDates(now: number): [today: string, yesterday: string] {
  return [riyadhToday(new Date(now)), riyadhToday(new Date(now - 86_400_000))];
}
