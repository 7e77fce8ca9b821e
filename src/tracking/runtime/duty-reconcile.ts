/*
 * Brings the phone's recording into line with an open duty and gives the grant it runs under, or
 * null. A duty that is over or not this driver's is closed first; otherwise the steps look for an
 * obstacle, keep or replace the stored grant and confirm it. Each step hands on a grant or a Halt,
 * and the Halt decides how tracking is switched off. A stop or sign-out can come in during an
 * await, so isAllowed() is asked again and again. Retry times are stored with the duty, while
 * restoredDutyId and retryingDutyId last only as long as the process.
 */
import { isDue } from "../../async/backoff";
import { translate } from "../../i18n/translate";
import { readCohort } from "../base/cohort";
import { deadline, DUTY_RESTART_MS, type DutyRecord, isGranted, saveDuty } from "../base/duty-record";
import { recordDutyTransition } from "../base/duty-trace";
import { readGrant, type TrackingGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { isNoticeRead, type NoticeState, readNoticeState } from "../base/notice-state";
import { tripsWithQueuedSteps } from "../base/queued-trip-steps";
import { type DutyCloseOps } from "./duty-close";
import { type DutyTimerOps } from "./duty-timer";
import { type Runtime } from "./runtime";

/** A duty on its way to being tracked. */
interface Shift {
  /**
   * The caller's own record and not a copy: noteTry() and confirm() change its retry fields in
   * place.
   */
  duty: DutyRecord;
  /**
   * As read at the start of the pass; it isn't read again after a grant was stopped or started.
   */
  stored: TrackingGrant | null;
  notice: NoticeState;
  /** This process has begun the duty or has seen it tracked before. */
  isKnown: boolean;
  /** False once the duty was stopped, the driver has signed out or time is up. */
  isAllowed: () => boolean;
}

/** Why a duty isn't tracked: it must not be, something interrupts it, or it waits for another try. */
type Halt = "end" | "interruption" | "wait";

export interface DutyReconcileOps {
  /** Keeps the duty tracked or closes it; `permitted` replaces the look at the permissions. */
  reconcileDuty(duty: DutyRecord, subject: string | null, permitted?: boolean): Promise<TrackingGrant | null>;
  /** Whether a duty that ran under an earlier notice may go on until the current one is answered. */
  continuingEarlierDuty(duty: DutyRecord, grant: TrackingGrant | null, notice: NoticeState): Promise<boolean>;
}

type Needs = Pick<DutyTimerOps, "dutyRetryAt" | "scheduleDuty"> & DutyCloseOps;

/** Keeps an open duty tracked, by one grant for its trip or, between trips, for itself. */
export function dutyReconcileOps(rt: Runtime, ops: Needs): DutyReconcileOps {
  const { deps, state } = rt;
  const { appState, clock, location, native } = deps;

  const reconcileDuty: DutyReconcileOps["reconcileDuty"] = async (duty, subject, permitted) => {
    const db = await deps.getDb();
    const isStopped = rt.authority.dutyStops.watch();
    // A null subject matches no duty, so it closes the duty as well.
    if (subject !== duty.subject || clock.now() >= deadline(duty) || !(await isEntitled(subject))) {
      await ops.closeDuty(duty);
      return null;
    }
    const isKnown = state.restoredDutyId === duty.id;
    // A duty new to this process leaves one restore entry in the trace. The id is set only after
    // the write, so a failed write is tried again on the next pass.
    if (!isKnown) {
      await db.exclusive((tx) => recordDutyTransition(tx, subject, restoredAt(clock.now())));
      state.restoredDutyId = duty.id;
    }
    // Comes before the search for obstacles, so that a duty that ends up waiting has its timer
    // too.
    ops.scheduleDuty(duty);
    await leaveFinishedTrip(duty);

    const shift: Shift = {
      duty,
      stored: await readGrant(db),
      notice: await readNoticeState(db, subject),
      isKnown,
      isAllowed: () => rt.authority.sessionGoesOn(subject) && !isStopped() && clock.now() < deadline(duty),
    };
    // Halts are strings and grants are objects, which is how the next line tells them apart.
    const result = (await findObstacle(shift, permitted)) ?? (await track(shift));
    if (typeof result !== "string") return result;
    // After "wait" nothing is left to switch off, since the steps that give it have done so or
    // never got to the recording.
    if (result !== "wait") {
      // With neither a stored grant nor location updates there is nothing to stop, so the duty is
      // only marked as untracked.
      const isRecording = shift.stored !== null || (await location.isUpdating(LOCATION_TASK));
      await ops.switchDutyOff(duty, isRecording ? result : "leave");
    }
    if (result !== "end") await tellOutOfSight(duty);
    return null;
  };

  /**
   * Who puts the phone away as a drive begins learns that nothing could be started any more. After the last trip a
   * duty ends soon by itself.
   */
  async function tellOutOfSight(duty: DutyRecord): Promise<void> {
    const { subject, finished } = duty;
    if (appState.isActive() || finished !== null || (await location.isUpdating(LOCATION_TASK))) return;
    // A reason already noted is kept, and the driver isn't told twice.
    if ((await rt.recording.watchdog.readReason(duty)) !== null) return;
    // Nothing is recorded under this grant. It only gives the watchdog something to be armed with,
    // so that the disarming right after can count as an interruption.
    await rt.recording.watchdog.arm(await dutyGrant(duty));
    await rt.recording.watchdog.disarm(subject, "interruption");
  }

  /** The app may have ended between the driver's last step of a trip and the duty's leaving it. */
  async function leaveFinishedTrip(duty: DutyRecord): Promise<void> {
    const db = await deps.getDb();
    const { subject, trip } = duty;
    const finishedAt = trip && (await tripsWithQueuedSteps(db, subject)).ended.get(trip);
    if (trip && finishedAt) await db.exclusive((tx) => rt.duty.finishDutyTrip(tx, duty, trip, finishedAt));
  }

  async function isEntitled(subject: string): Promise<boolean> {
    const db = await deps.getDb();
    if (!(await rt.authority.sessionAllowsDuty(subject))) return false;
    // Only a clear `false` takes the duty away; a cohort that isn't known yet lets it go on.
    return (await readCohort(db, subject)) !== false;
  }

  async function findObstacle(shift: Shift, permitted?: boolean): Promise<Halt | null> {
    const { duty, stored, notice, isAllowed } = shift;
    const driver = await deps.storedDriver();
    // A busy key store says nothing about the driver.
    if (driver?.subject !== duty.subject) return driver ? "end" : "wait";
    // An unread notice stops the duty unless it already runs under an earlier one.
    if (!isNoticeRead(notice) && !(await continuingEarlierDuty(duty, stored, notice))) return "end";
    if (!(await rt.deps.location.servicesEnabled())) return interrupted(shift);
    const needs = { mayPrompt: false, background: true, fine: true };
    const isPermitted = permitted ?? (await native.trackingPermissions(needs));
    // Asked before the permission is judged, so that a stop during the look ends the duty instead
    // of passing for an interruption.
    if (!isAllowed()) return "end";
    return isPermitted ? null : interrupted(shift);
  }

  /** Lets the watchdog see why, so that the driver learns it. */
  async function interrupted({ duty, stored }: Shift): Promise<Halt> {
    if (stored?.subject === duty.subject) await rt.recording.watchdog.inspect(duty.subject);
    return "interruption";
  }

  async function track(shift: Shift): Promise<TrackingGrant | Halt> {
    const { duty, stored, isKnown } = shift;
    // A grant that fits and still runs is kept. One that fits but has stopped is replaced by a new
    // one, and one that doesn't fit is stopped first.
    const kept = stored && (await matchesDuty(stored, duty)) ? stored : null;
    if (stored && !kept) await rt.recording.grant.stop(stored);
    if (!kept || !(await isRunning())) {
      const started = await startAnew(shift, kept);
      // A restore is noted only if a known duty lost a fitting grant. For an unknown duty
      // reconcileDuty() has noted it already, and a grant for another trip isn't a restore.
      return typeof started === "string" ? started : confirm(shift, started, isKnown && kept !== null);
    }
    const isForgotten = appState.isActive() && (await native.readNativeDutyRequest()).kind === "inactive";
    const halt = isForgotten ? await startAgain(shift, kept) : null;
    return halt ?? confirm(shift, kept, isForgotten);
  }

  /** The phone shows its notice but has forgotten that it records for a duty. */
  async function startAgain({ duty, ...shift }: Shift, grant: TrackingGrant): Promise<Halt | null> {
    const isValid = () =>
      shift.isAllowed() && !rt.authority.isRevoked(grant) && clock.now() < grant.expiresAt;
    // An expired grant can't be started again, and a notice not yet read allows no new start.
    if (!isNoticeRead(shift.notice) || clock.now() >= grant.expiresAt || !shift.isAllowed())
      return "interruption";
    await rt.recording.watchdog.inspect(duty.subject);
    await ops.switchDutyOff(duty, "leave");
    if (!isDue(duty.retryAt ?? 0, clock.now(), DUTY_RESTART_MS)) return "wait";
    await noteTry(duty);
    if (!(await rt.authority.isStoredDriver(duty.subject)) || !isValid()) return "interruption";
    // Unlike startAnew(), this uses the same grant again, so its consent id stays. A start that
    // throws counts as not confirmed.
    const isConfirmed = await rt.recording.phone.start(grant, isValid).catch(() => false);
    if (!isValid()) return "interruption";
    // The phone's word isn't enough: the native side must also hold the request again, or the duty
    // waits for its next try.
    return isConfirmed && (await native.readNativeDutyRequest()).kind === "request" ? null : "wait";
  }

  async function startAnew(shift: Shift, kept: TrackingGrant | null): Promise<TrackingGrant | Halt> {
    const { duty, notice, isAllowed } = shift;
    // An earlier duty may go on without the current notice being read, but only while its
    // recording runs. Once it has to be started anew, it ends.
    if (!isNoticeRead(notice)) return "end";
    if (kept) await rt.recording.watchdog.inspect(duty.subject);
    await ops.switchDutyOff(duty, "leave");
    const mustWait = !isDue(ops.dutyRetryAt(duty), clock.now(), DUTY_RESTART_MS);
    // Recording is begun only with the app in view and the retry time reached. A stop outweighs
    // both and gives "end".
    if (!appState.isActive() || mustWait || !isAllowed()) return isAllowed() ? "interruption" : "end";
    await noteTry(duty);
    try {
      const grant = await dutyGrant(duty);
      const isConfirmed = await rt.recording.grant.start(grant, isAllowed);
      const isReady =
        isConfirmed &&
        (await rt.deps.location.servicesEnabled()) &&
        (await rt.authority.isStoredDriver(duty.subject));
      // Thrown to share the cleanup below: a start that came too late or wasn't confirmed must be
      // undone like one that failed.
      if (!isReady || !isAllowed()) throw new Error("Unavailable");
      return grant;
    } catch {
      deps.diagnostics.recordFieldError(duty.subject, "restart_failed").catch(() => undefined);
      await rt.recording.grant.stop({ subject: duty.subject }, "interruption");
      return "wait";
    }
  }

  /** Stored before the try is made, which may end the process. */
  async function noteTry(duty: DutyRecord): Promise<void> {
    state.retryingDutyId = duty.id;
    duty.retryAt = clock.now() + DUTY_RESTART_MS;
    // Goes 1, 2 and then stays at 2, until confirm() sets it back to 0.
    duty.retryCount = Math.min(2, (duty.retryCount ?? 0) + 1);
    await saveDuty(await deps.getDb(), duty);
    ops.scheduleDuty(duty);
  }

  // Between trips the duty's own id takes the place of the trip's, and safetyVersion is left out.
  // Each call makes a new consent id, which tells apart two grants of the same duty.
  async function dutyGrant(duty: DutyRecord) {
    const now = clock.now();
    const locale = await deps.locale();
    return {
      subject: duty.subject,
      tripId: duty.trip ?? duty.id,
      tripDate: new Date(now).toISOString().slice(0, 10),
      optedInAt: now,
      expiresAt: deadline(duty),
      last: null,
      dutyId: duty.id,
      consentId: deps.random.uuid(),
      ...(duty.trip !== null && { safetyVersion: 1 as const }),
      serviceNotice: {
        notificationTitle: translate(locale, "driver.duty.notificationTitle"),
        notificationBody: translate(locale, "driver.duty.notificationBody"),
      },
    };
  }

  /** The phone records for this grant: notes it and sees to everything that goes along. */
  async function confirm(
    { duty, notice, isAllowed }: Shift,
    grant: TrackingGrant,
    isRestored: boolean,
  ): Promise<TrackingGrant | Halt> {
    const { subject, trip } = duty;
    const driver = await deps.storedDriver();
    // Here a driver that can't be read is no reason to end, since the recording already runs; only
    // a different one is.
    if ((driver && driver.subject !== subject) || !isAllowed()) return "end";
    // Has to be read before the next line clears both fields.
    const wasRetried = Boolean(duty.retryAt) || Boolean(duty.retryCount);
    Object.assign(duty, { retryAt: 0, retryCount: 0 });
    state.retryingDutyId = null;
    rt.authority.confirm(grant);
    ops.scheduleDuty(duty);
    const db = await deps.getDb();
    await db.exclusive(async (tx) => {
      const now = clock.now();
      // For a duty already marked as tracked the cleared retry fields are saved here, without
      // counting on markTracking() to write them.
      if (wasRetried && duty.tracking) await saveDuty(tx, duty);
      await rt.duty.markTracking(tx, duty, true, now);
      if (isRestored) await recordDutyTransition(tx, subject, restoredAt(now));
      const since = rt.recording.phone.recordsSince(grant);
      // Only a trip has a safety segment, just as only its grant carries safetyVersion.
      if (trip !== null) await rt.safety.drive.openSegment(tx, grant, since);
    });
    if (!isAllowed()) return "end";

    const until = Math.min(deadline(duty), grant.expiresAt);
    // The recording needs a stop of its own when it runs on without the current notice or when the
    // grant ends before the duty. With a deadline at 18:00 and a grant until 17:00, `until` is
    // 17:00 and the stop is set.
    if (!isNoticeRead(notice) || until < deadline(duty)) rt.recording.grant.stopInTime(grant);
    await rt.recording.watchdog.arm(grant, until);
    if (!isAllowed()) return "end";
    rt.safety.drive.activate(grant);
    const isParked = rt.recording.movement.isParked(grant);
    // Not waited for: sensors that fail to start don't cost the duty its grant.
    rt.recording.sensors.listenFor(duty, grant, isParked).catch(() => undefined);
    return grant;
  }

  const continuingEarlierDuty: DutyReconcileOps["continuingEarlierDuty"] = async (duty, grant, notice) => {
    // The older answer counts only where the current flag is missing; a flag of "0" beats a
    // superseded "1".
    const hasRead = (notice.flag ?? notice.superseded) === "1";
    // Any choice already made about the current notice ends this grace, and so does a duty that
    // wasn't being tracked.
    if (notice.choice !== null || !hasRead || !duty.tracking || !grant) return false;
    const isOver = clock.now() >= Math.min(deadline(duty), grant.expiresAt) || rt.authority.isRevoked(grant);
    return !isOver && (await matchesDuty(grant, duty)) && isRunning();
  };

  async function matchesDuty(grant: TrackingGrant, duty: DutyRecord): Promise<boolean> {
    return isGranted(duty, grant) && rt.authority.hasConsentMarker(grant);
  }

  async function isRunning(): Promise<boolean> {
    // Whatever isn't plainly `true` counts as not running, which leads to a new start.
    return (await rt.recording.phone.isRecording()) === true;
  }

  return { reconcileDuty, continuingEarlierDuty };
}

/**
 * Both sides are "on" because the duty itself was never switched; the entry only marks that its
 * tracking was taken up again.
 */
const restoredAt = (atMs: number) => ({ atMs, from: "on", to: "on", cause: "restore" }) as const;
