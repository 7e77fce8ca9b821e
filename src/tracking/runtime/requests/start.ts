/*
 * Turns a request into a stored duty and has it reconciled. The returned function notes the stop
 * signal and the duty open at that moment, drops requests that are out of date, and runs `start`
 * in the serialized chain. There everything is judged again, since the wait may have been long,
 * and once more inside the transaction that writes. Permissions are asked for only after the step
 * has returned: `retry` queues a step of its own, and waiting for it within the chain would block
 * both.
 */
import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { createSqliteKv } from "../../../services/sql/key-value";
import { activeAssignedTrip, canAutoStart } from "../../base/automatic-start";
import { readCohort } from "../../base/cohort";
import { deadline, type DutyRecord, readDuty } from "../../base/duty-record";
import { readGrant } from "../../base/grant";
import { dutyNoticeKey } from "../../base/keys";
import { prepareDutyNotice } from "../../base/notice-store";
import { type Parts } from "../parts";
import { type Retry } from "./retry";

interface WantedDuty {
  subject: string;
  trip: string | null;
  /**
   * The time of the request if made by hand, otherwise the time the caller gave. It is passed on
   * as the start of the duty or trip.
   */
  at: number;
  /** Whether the driver asked for the duty himself, not a trip that departs. */
  byHand: boolean;
  /** The duty that was open when this one was asked for. */
  earlier: DutyRecord | null;
  isStopped: () => boolean;
}

/** Opens a duty, or moves the driver's open one to the trip that departs. */
export function createStart(
  { deps, authority, recording, upload, duties, trips }: Parts,
  retry: Retry,
  loadedAt: () => number,
) {
  const { clock } = deps;

  const isOpen = (duty: DutyRecord | null, { subject }: WantedDuty) =>
    duty?.subject === subject && clock.now() < deadline(duty);

  async function start(wanted: WantedDuty): Promise<{ needsPermissions: boolean }> {
    const { subject, byHand, at } = wanted;
    const db = await deps.getDb();
    const nothing = { needsPermissions: false };
    const duty = await readDuty(db);
    if (!(await isStillWanted(wanted, duty))) return nothing;
    // What is left of another driver or has run out is closed first. `duty` still holds the old
    // record afterwards, so `isOpen` stays false for it below.
    if (duty && !isOpen(duty, wanted)) {
      await duties.close(duty, duty.subject === subject ? "time is up" : "signout");
    }
    if (!(await isAutomaticStartAllowed(db, wanted, duty))) return nothing;

    const trip = byHand ? await assignedTrip(db, wanted) : wanted.trip;
    const grant = await readGrant(db);
    // A grant without a duty always gives way. One with a duty gives way only to a different named
    // trip: a grant for trip A stays if `trip` is A or null, and is stopped if it is B.
    const servesOther = grant?.dutyId === undefined || (trip !== null && grant.tripId !== trip);
    if (grant && servesOther) await recording.grant.stop(grant, "replaced");

    await db.exclusive(async (tx) => {
      const isCurrent = !wanted.isStopped();
      // Stopping the old grant took time, so a stop or a block that came meanwhile ends the start
      // here with nothing begun.
      if (!isCurrent || !(await isAutomaticStartAllowed(tx, wanted, duty))) return;
      // An open duty goes on without this step; a new one doesn't begin if the notice can't be
      // prepared.
      if (!isOpen(duty, wanted) && !(await prepareDutyNotice(tx, subject))) return;
      const cause = byHand ? "manual_start" : "auto_trip";
      await duties.begin(tx, { subject, trip, at, attachTrip: byHand, cause });
    });

    const begun = await readDuty(db);
    if (!begun) return nothing;
    const hasReadNotice = (await createSqliteKv(db).get(dutyNoticeKey(subject))) === "1";
    // Asked only for a first duty, with the notice read and the app in front.
    const needsPermissions = !duty && hasReadNotice && deps.appState.isActive();
    await duties.reconcile(begun, subject);
    return { needsPermissions };
  }

  async function isStillWanted(wanted: WantedDuty, duty: DutyRecord | null): Promise<boolean> {
    const { subject, earlier, at, isStopped } = wanted;
    const db = await deps.getDb();
    if (isStopped() || !(await authority.isStoredDriver(subject))) return false;
    if (!(await authority.sessionAllowsDuty(subject))) return false;
    // A start that was meant for an open duty is void if that duty has ended since.
    const continued = earlier?.subject === subject && at < deadline(earlier) ? earlier : null;
    // With a deadline of 100, a start for 90 needs that same duty, still open now. A start for 100
    // or later doesn't depend on it.
    if (continued && (duty?.id !== continued.id || clock.now() >= deadline(continued))) return false;
    return (await readCohort(db, subject)) === true;
  }

  async function isAutomaticStartAllowed(
    db: Statements,
    { subject, trip, at, byHand }: WantedDuty,
    duty: DutyRecord | null,
  ): Promise<boolean> {
    // Blocks on automatic starts don't apply to the driver's own request, nor to one without a
    // trip.
    if (byHand || trip === null) return true;
    const hasDuty = duty?.subject === subject;
    const start = { subject, trip, tripStartedAt: at, hasDuty, loadedAt: loadedAt(), now: clock.now() };
    return canAutoStart(db, start);
  }

  /** A duty started by hand serves the trip that the driver is on, unless another one was named. */
  async function assignedTrip(db: Statements, { subject, trip }: WantedDuty): Promise<string | null> {
    const assigned = await activeAssignedTrip(db, subject, { now: clock.now(), phoneTime: deps.phoneTime });
    // A named trip that isn't the active one gives null, so the duty begins without a trip.
    return assigned && (trip === null || trip === assigned.id) ? assigned.id : null;
  }

  return async (subject: string, tripId?: string, at?: number): Promise<void> => {
    const now = clock.now();
    // Taken before the first `await`, so that a stop during that ends this start, too.
    const isStopped = authority.dutyStopSignal.watch();
    // Leaving out `at` is what marks a start as made by hand.
    const wanted: WantedDuty = {
      subject,
      trip: tripId ?? null,
      at: at ?? now,
      byHand: at === undefined,
      earlier: await readDuty(await deps.getDb()),
      isStopped,
    };
    // A time in the future is refused, and so is one that is `maxMs` old or more; `at` equal to
    // `now` passes.
    const isRecent = wanted.at <= now && now - wanted.at < DRIVER_DUTY.maxMs;
    if (!isRecent || !(await trips.cohort.isPilot(subject).catch(fallBackTo(false)))) return;
    const { needsPermissions } = await deps.serialize(() => start(wanted));
    // A stop may have come since the step ended, and then the driver isn't asked.
    if (needsPermissions && !wanted.isStopped()) {
      await retry(subject, false);
    }
    upload.all(subject).catch(ignore);
  };
}
