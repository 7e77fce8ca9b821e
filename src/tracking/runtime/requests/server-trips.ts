import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { type Statements } from "../../../device/database";
import { readTrips } from "../../../services/platform/trips-cache";
import { createSqliteKv } from "../../../services/sql/key-value";
import {
  type ActiveTrip,
  activeAssignedTrip,
  type AutomaticStart,
  canAutoStart,
  readStartsBlockedThrough,
} from "../../base/automatic-start";
import { dutyFlag, dutyTripDates } from "../../base/cohort";
import { deadline, type DutyRecord, readDuty } from "../../base/duty-record";
import { readGrant, type TrackingGrant } from "../../base/grant";
import { startsBlockedThroughKey } from "../../base/keys";
import { prepareDutyNotice } from "../../base/notice-store";
import { type Parts } from "../parts";

/** Brings tracking in line with the trips that the server has just named. */
export function createServerTrips(
  { deps, authority, recording, duties, trips }: Parts,
  loadedAt: () => number,
) {
  const { appState, clock, phoneTime } = deps;

  async function follow(subject: string, answer: DriverTrips): Promise<void> {
    const db = await deps.getDb();
    const flag = dutyFlag(answer);
    const earlierGrant = flag ? await readGrant(db) : null;
    if (flag !== null && (await authority.isStoredDriver(subject)))
      await trips.cohort.remember(subject, flag);
    const isRecent = dutyTripDates(clock.now()).includes(answer.date);
    if (flag && (await authority.sessionAllowsDuty(subject)) && (await authority.isStoredDriver(subject))) {
      if (isRecent) await startWithTrip(subject, answer, earlierGrant);
      // For any day, since a driver may leave in the evening for a trip of tomorrow.
      await endWithTrip(subject, answer);
    }
    await stopStaleGrant(subject, answer);
    // Left out for drivers who share by duty, since what the phone says of an ended duty stays until the driver looks.
    if (isRecent && !flag) await forgetInterruption(subject, answer);
  }

  async function startWithTrip(
    subject: string,
    answer: DriverTrips,
    earlierGrant: TrackingGrant | null,
  ): Promise<void> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    const trip = await activeAssignedTrip(db, subject, { now: clock.now(), phoneTime }, answer);
    if (!duty && (await readStartsBlockedThrough(db, subject, clock.now())) === null) {
      const blockedThrough = firstBlockedThrough(subject, trip, earlierGrant);
      await createSqliteKv(db).set(startsBlockedThroughKey(subject), String(blockedThrough));
    }
    if (trip && mayFollow(duty, subject, trip)) await startDuty(subject, trip, duty);
  }

  /**
   * Where no duty has ended yet: the time up to which trips start no duty by themselves. Trips from before this process
   * don't, except one that an earlier release was watching.
   */
  function firstBlockedThrough(
    subject: string,
    trip: ActiveTrip | null,
    earlier: TrackingGrant | null,
  ): number {
    const wasWatched =
      earlier?.subject === subject &&
      earlier.dutyId === undefined &&
      earlier.safetyVersion === 1 &&
      earlier.tripId === trip?.id &&
      clock.now() < earlier.expiresAt;
    return (trip && wasWatched ? trip.started : loadedAt()) - 1;
  }

  /**
   * Whether the trip may open a duty, or continue the one that waits for the next trip. Both need a new recording, which
   * Android lets begin only in front: out of sight the driver is told to open the app. A duty begun by hand is recorded
   * already, so it goes on as it is until then.
   */
  function mayFollow(duty: DutyRecord | null, subject: string, { started }: ActiveTrip): boolean {
    if (!duty) return true;
    const isWaiting = duty.subject === subject && duty.trip === null && clock.now() < deadline(duty);
    return isWaiting && (duty.finished === null ? appState.isActive() : started >= duty.finished);
  }

  async function startDuty(subject: string, trip: ActiveTrip, duty: DutyRecord | null): Promise<void> {
    const db = await deps.getDb();
    const start: AutomaticStart = {
      subject,
      trip: trip.id,
      tripStartedAt: trip.started,
      hasDuty: duty !== null,
      isBegunOnTrip: duty?.finished === null && trip.started <= duty.started,
      loadedAt: loadedAt(),
      now: clock.now(),
    };
    if (!(await canAutoStart(db, start))) return;
    const grant = await readGrant(db);
    if (grant) await recording.grant.stop(grant, "replaced");
    await db.exclusive((tx) => beginDuty(tx, start, duty));
    const begun = await readDuty(db);
    if (begun) await duties.reconcile(begun, subject);
  }

  async function beginDuty(tx: Statements, start: AutomaticStart, duty: DutyRecord | null): Promise<void> {
    const { subject, trip, tripStartedAt } = start;
    if (!(await canAutoStart(tx, start))) return;
    const isOpen = duty !== null && clock.now() < deadline(duty);
    if (!isOpen && !(await prepareDutyNotice(tx, subject))) return;
    const at = duty && duty.started > tripStartedAt ? clock.now() : tripStartedAt;
    await duties.begin(tx, { subject, trip, at, cause: "auto_trip" });
  }

  /**
   * Closes the duty if its trip was cancelled, and takes it off a completed trip, since the office may do either
   * without the driver.
   */
  async function endWithTrip(subject: string, answer: DriverTrips): Promise<void> {
    const duty = await readDuty(await deps.getDb());
    if (duty?.subject !== subject) return;
    const trip = answer.trips.find(({ id }) => id === duty.trip);
    if (trip?.status === "cancelled") return duties.close(duty, "trip over");
    if (trip?.status !== "completed" || trip.completedAt === null) return;
    const completed = phoneTime(Date.parse(trip.completedAt));
    await duties.finishTrip(duty, trip.id, Math.min(completed, clock.now()));
  }

  async function stopStaleGrant(subject: string, answer: DriverTrips): Promise<void> {
    const grant = await readGrant(await deps.getDb());
    if (grant?.subject !== subject || grant.dutyId !== undefined || grant.tripDate !== answer.date) return;
    const trip = answer.trips.find(({ id }) => id === grant.tripId);
    const isOver = trip?.status === "completed" || trip?.status === "cancelled";
    if (trip && trip.publishedAt !== null && !isOver) return;
    const filter = { subject, tripId: grant.tripId };
    recording.grant.revoke(filter);
    await recording.grant.stop(filter, "trip over");
  }

  /** Once no trip is left, the phone needn't ask the driver any longer to resume sharing it. */
  async function forgetInterruption(subject: string, answer: DriverTrips): Promise<void> {
    const db = await deps.getDb();
    if ((await readGrant(db)) || (await readDuty(db))) return;
    const now = clock.now();
    for (const date of dutyTripDates(now)) {
      const cached = await readTrips(createSqliteKv(db), subject, date, now);
      const { trips: ofDay = [] } = date === answer.date ? answer : (cached?.data ?? {});
      if (ofDay.some(({ status, publishedAt }) => status === "in_progress" && publishedAt !== null)) return;
    }
    await recording.watchdog.disarm(subject);
  }

  return (subject: string, answer: DriverTrips) => deps.serialize(() => follow(subject, answer));
}
