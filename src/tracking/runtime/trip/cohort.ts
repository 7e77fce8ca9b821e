import { type Statements } from "../../../device/database";
import { readTrips } from "../../../services/platform/trips-cache";
import { createSqliteKv } from "../../../services/sql/key-value";
import { cohortEntry, dutyFlag, dutyTripDates, readCohort, receiptPilot } from "../../base/cohort";
import { type SharedDeps } from "../../base/contracts";
import { deadline, readDuty } from "../../base/duty-record";
import { readGrant, saveGrant, type TrackingGrant } from "../../base/grant";
import { cohortEntryKey } from "../../base/keys";
import { type Authority } from "../authority";
import { type Duties } from "../duty/create";
import { type Recording } from "../recording/create";

export type Cohort = ReturnType<typeof createCohort>;

/** Finds out whether a driver shares by duty or trip by trip, and ends what no longer fits. */
export function createCohort(deps: SharedDeps, authority: Authority, recording: Recording, duties: Duties) {
  /** Whether a trip's grant may record; null while the driver's cohort is unknown. */
  async function allowsTrip(grant: TrackingGrant, entry?: string | null): Promise<boolean | null> {
    if (grant.safetyVersion === 1) return false;
    const db = await deps.getDb();
    const known = entry === undefined ? await readCohortEntry(db, grant.subject) : entry;
    if (receiptPilot(known) === true) return false;
    if (grant.legacyLocationOnly) return true;
    const [today] = dutyTripDates(deps.clock.now());
    const flag =
      (await cachedFlag(db, grant.subject, today)) ?? (await cachedFlag(db, grant.subject, grant.tripDate));
    if (flag === null) return null;
    if (flag) return false;
    grant.legacyLocationOnly = true;
    await saveGrant(db, grant);
    return true;
  }

  async function cachedFlag(db: Statements, subject: string, date: string): Promise<boolean | null> {
    return dutyFlag((await readTrips(createSqliteKv(db), subject, date, deps.clock.now()))?.data);
  }

  /** For a trip whose driver's cohort is unknown: keeps its grant for the time that is left, but records nothing. */
  async function suspendTrip(grant: TrackingGrant): Promise<void> {
    await recording.watchdog.disarm(grant.subject);
    await recording.phone.suspend("cohort unknown");
    recording.grant.stopAtExpiry(grant);
  }

  async function remember(subject: string, pilot: boolean): Promise<void> {
    const db = await deps.getDb();
    if ((await readCohort(db, subject)) !== pilot) {
      await createSqliteKv(db).set(cohortEntryKey(subject), cohortEntry(pilot, deps.random.uuid));
    }
    const duty = pilot ? null : await readDuty(db);
    if (duty?.subject === subject) await duties.close(duty, "cohort changed");

    const grant = await readGrant(db);
    if (grant?.subject !== subject) return;
    const isOnDuty = grant.dutyId !== undefined;
    if (isOnDuty !== pilot) return recording.grant.stop(grant, "cohort changed");
    if (isOnDuty) return;
    if (grant.safetyVersion === 1) return recording.grant.stop(grant, "cohort changed");
    if (!grant.legacyLocationOnly) await saveGrant(db, { ...grant, legacyLocationOnly: true });
  }

  async function isPilot(subject: string): Promise<boolean> {
    if (!(await authority.isStoredDriver(subject)) || !(await authority.sessionAllowsDuty(subject))) {
      throw new Error("Driver session unavailable");
    }
    const isStopped = authority.dutyStopSignal.watch();
    const db = await deps.getDb();
    const entry = await deps.serialize(async () => {
      const grant = await readGrant(db);
      const isWatchedTrip = grant?.dutyId === undefined && grant?.safetyVersion === 1;
      if (isWatchedTrip && grant.subject === subject) await recording.grant.stop(grant, "cohort changed");
      return readCohortEntry(db, subject);
    });
    const pilot = await decideCohort(db, subject, receiptPilot(entry));

    return deps.serialize(async () => {
      const isSameSession = !isStopped() && (await authority.isStoredDriver(subject));
      if (!isSameSession || !(await authority.sessionAllowsDuty(subject)))
        throw new Error("Driver session changed");
      const current = await readCohortEntry(db, subject);
      if (current !== entry && receiptPilot(current) !== pilot) {
        throw new Error("Driver eligibility changed; retry");
      }
      await remember(subject, pilot);
      return pilot;
    });
  }

  async function decideCohort(db: Statements, subject: string, known: boolean | null): Promise<boolean> {
    const now = deps.clock.now();
    const flag = await cachedFlag(db, subject, dutyTripDates(now)[0]);
    if (flag !== null && (known === null || known === flag)) return flag;
    if (flag === null && known !== false) {
      const duty = await readDuty(db);
      if (duty?.subject === subject && now < deadline(duty)) return true;
    }
    return deps.scopedApi(subject).dispatchDutyRequired(subject);
  }

  return { isPilot, remember, allowsTrip, suspendTrip };
}

function readCohortEntry(db: Statements, subject: string): Promise<string | null> {
  return createSqliteKv(db).get(cohortEntryKey(subject));
}
