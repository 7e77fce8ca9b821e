import { readCohort } from "../../base/cohort";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord, saveDuty } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { readGrant, type TrackingGrant } from "../../base/grant";
import { LOCATION_TASK } from "../../base/keys";
import { readNoticeState } from "../../base/notice-state";
import { tripsWithQueuedSteps } from "../../base/queued-trip-steps";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type DutyBeginning } from "./begin";
import { type DutyEndings } from "./endings";
import { newDutyGrant } from "./new-grant";
import { type NoticeAllows } from "./notice-allows";
import { type DutyTimer } from "./timer";
import { type Halt, HALTS, type Attempt, type Track } from "./track";

interface ReconcileParts {
  deps: SharedDeps;
  authority: Authority;
  recording: Recording;
  store: DutyStore;
  timer: DutyTimer;
  beginning: DutyBeginning;
  endings: DutyEndings;
  noticeAllows: NoticeAllows;
  track: Track;
}

/** Keeps an open duty tracked, by one grant for its trip or, between trips, for itself. */
export function createDutyReconcile(parts: ReconcileParts) {
  const { deps, authority, recording, store, timer, beginning, endings, noticeAllows, track } = parts;
  const { appState, clock, location, native } = deps;

  /** Takes the duty off a trip that the driver has finished, if the app ended before it could do so. */
  async function leaveFinishedTrip(duty: DutyRecord): Promise<void> {
    const db = await deps.getDb();
    const { subject, trip } = duty;
    const finishedAt = trip && (await tripsWithQueuedSteps(db, subject)).finishes.get(trip);
    if (trip && finishedAt) await db.exclusive((tx) => store.finishDutyTrip(tx, duty, trip, finishedAt));
  }

  async function isEntitled(subject: string): Promise<boolean> {
    if (!(await authority.sessionAllowsDuty(subject))) return false;
    return (await readCohort(await deps.getDb(), subject)) !== false;
  }

  async function findObstacle(attempt: Attempt, permitted?: boolean): Promise<Halt | null> {
    const { duty, stored, notice, isAllowed } = attempt;
    const driver = await deps.storedDriver();
    // Null says nothing about the driver, since a busy key store may not have answered.
    if (driver?.subject !== duty.subject) return driver ? "another driver" : "wait";
    if (!(await noticeAllows(duty, stored, notice))) return "notice unread";
    if (!(await location.servicesEnabled())) return interrupted(attempt, "location off");
    const needs = { mayPrompt: false, background: true, fine: true };
    const isPermitted = permitted ?? (await native.trackingPermissions(needs));
    if (!isAllowed()) return "no longer allowed";
    return isPermitted ? null : interrupted(attempt, "not permitted");
  }

  /** Has the watchdog look for what is in the way, so that the driver is told. */
  async function interrupted({ duty, stored }: Attempt, why: Halt): Promise<Halt> {
    if (stored?.subject === duty.subject) await recording.watchdog.inspect(duty.subject);
    return why;
  }

  /**
   * Tells a driver who has put the phone away that recording couldn't be started. After the last trip nothing is said,
   * since the duty soon ends by itself.
   */
  async function tellOutOfSight(duty: DutyRecord): Promise<void> {
    if (appState.isActive() || duty.finished !== null || (await location.isUpdating(LOCATION_TASK))) return;
    if ((await recording.watchdog.readReason(duty)) !== null) return;
    await recording.watchdog.arm(await newDutyGrant(deps, duty));
    await recording.watchdog.disarm(duty.subject, "interruption");
  }

  /**
   * Keeps the duty tracked or closes it. `permitted` tells what is known of the permissions; without it the phone is
   * asked.
   */
  return async (
    duty: DutyRecord,
    subject: string | null,
    permitted?: boolean,
  ): Promise<TrackingGrant | null> => {
    const db = await deps.getDb();
    const isStopped = authority.dutyStopSignal.watch();
    await leaveFinishedTrip(duty);
    if (recording.clockCheck.correctTimes(duty)) await saveDuty(db, duty);
    if (subject !== duty.subject || clock.now() >= deadline(duty) || !(await isEntitled(subject))) {
      await endings.close(duty, clock.now() >= deadline(duty) ? "time is up" : "no longer allowed");
      return null;
    }
    const isKnown = !(await beginning.takeOver(duty));
    timer.schedule(duty);

    const attempt: Attempt = {
      duty,
      stored: await readGrant(db),
      notice: await readNoticeState(db, subject),
      isKnown,
      isAllowed: () => authority.sessionGoesOn(subject) && !isStopped() && clock.now() < deadline(duty),
    };
    const result = (await findObstacle(attempt, permitted)) ?? (await track(attempt));
    if (typeof result !== "string") return result;
    if (result !== "wait") {
      const isRecording = attempt.stored !== null || (await location.isUpdating(LOCATION_TASK));
      await endings.switchOff(duty, result, isRecording ? HALTS[result] : "leave");
    }
    if (result === "wait" || HALTS[result] !== "end") await tellOutOfSight(duty);
    return null;
  };
}
