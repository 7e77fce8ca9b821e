import { isDue } from "../../../async/backoff";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type SharedDeps } from "../../base/contracts";
import { deadline, DUTY_RESTART_MS, type DutyRecord, isGranted, saveDuty } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { recordDutyTransition } from "../../base/duty-trace";
import { type TrackingGrant } from "../../base/grant";
import { isNoticeRead, type NoticeState } from "../../base/notice-state";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Safety } from "../safety/create";
import { restoredAt } from "./begin";
import { type DutyEndings } from "./endings";
import { newDutyGrant } from "./new-grant";
import { type DutyTimer } from "./timer";

/** What is known while a duty gets tracked. */
export interface Attempt {
  duty: DutyRecord;
  stored: TrackingGrant | null;
  notice: NoticeState;
  /** Whether this process has begun the duty or taken it over before. */
  isKnown: boolean;
  /** False once the duty was stopped, the driver has signed out or time is up. */
  isAllowed: () => boolean;
}

/**
 * Why a duty isn't tracked, and how its recording stops: as at its end, or as an interruption, of which the driver is
 * told.
 */
export const HALTS = {
  "another driver": "end",
  "notice unread": "end",
  "no longer allowed": "end",
  "location off": "interruption",
  "not permitted": "interruption",
  "can't start now": "interruption",
} as const satisfies Partial<Record<StopReason, "end" | "interruption">>;

/** "wait": another try is due later. */
export type Halt = keyof typeof HALTS | "wait";

interface TrackParts {
  deps: SharedDeps;
  authority: Authority;
  safety: Safety;
  recording: Recording;
  store: DutyStore;
  timer: DutyTimer;
  endings: DutyEndings;
}

export type Track = ReturnType<typeof createTrack>;

/** Has the phone record for a duty when nothing is in the way, by the grant that the duty has or by a new one. */
export function createTrack({ deps, authority, safety, recording, store, timer, endings }: TrackParts) {
  const { appState, clock, native } = deps;

  async function track(attempt: Attempt): Promise<TrackingGrant | Halt> {
    const { duty, stored, isKnown } = attempt;
    const isKept = stored && isGranted(duty, stored) && (await authority.hasConsentMarker(stored));
    const kept = isKept ? stored : null;
    if (stored && !kept) await recording.grant.stop(stored, "replaced");
    if (!kept || (await recording.phone.isRecording()) !== true) {
      const started = await startWithNewGrant(attempt, kept);
      return typeof started === "string" ? started : confirm(attempt, started, isKnown && kept !== null);
    }
    const isForgotten = appState.isActive() && (await native.readNativeDutyRequest()).kind === "inactive";
    const halt = isForgotten ? await restart(attempt, kept) : null;
    return halt ?? confirm(attempt, kept, isForgotten);
  }

  /**
   * Starts recording again where the phone shows its notification but has forgotten that it records for a duty; null
   * once it does.
   */
  async function restart({ duty, ...attempt }: Attempt, grant: TrackingGrant): Promise<Halt | null> {
    const isValid = () => attempt.isAllowed() && !authority.isRevoked(grant) && clock.now() < grant.expiresAt;
    if (!isNoticeRead(attempt.notice) || clock.now() >= grant.expiresAt || !attempt.isAllowed())
      return "can't start now";
    await recording.watchdog.inspect(duty.subject);
    await endings.switchOff(duty, "not recording", "leave");
    if (!isDue(duty.retryAt ?? 0, clock.now(), DUTY_RESTART_MS)) return "wait";
    await noteTry(duty);
    if (!(await authority.isStoredDriver(duty.subject)) || !isValid()) return "can't start now";
    const isConfirmed = await recording.phone.start(grant, isValid).catch(fallBackTo(false));
    if (!isValid()) return "can't start now";
    return isConfirmed && (await native.readNativeDutyRequest()).kind === "request" ? null : "wait";
  }

  async function startWithNewGrant(
    attempt: Attempt,
    kept: TrackingGrant | null,
  ): Promise<TrackingGrant | Halt> {
    const { duty, notice, isAllowed } = attempt;
    const { subject } = duty;
    if (!isNoticeRead(notice)) return "notice unread";
    if (kept) await recording.watchdog.inspect(subject);
    await endings.switchOff(duty, "not recording", "leave");
    if (!isAllowed()) return "no longer allowed";
    if (!appState.isActive() || !timer.mayTry(duty)) return "can't start now";
    await noteTry(duty);
    try {
      const grant = await newDutyGrant(deps, duty);
      const isConfirmed = await recording.grant.start(grant, isAllowed);
      const isReady =
        isConfirmed && (await deps.location.servicesEnabled()) && (await authority.isStoredDriver(subject));
      if (!isReady || !isAllowed()) throw new Error("Unavailable");
      return grant;
    } catch (error) {
      ignore(error);
      deps.diagnostics.recordFieldError(subject, "restart_failed").catch(ignore);
      await recording.grant.stop({ subject }, "start failed", "interruption");
      return "wait";
    }
  }

  /** Stores that tracking is being started, before that is tried, since the app may end during the try. */
  async function noteTry(duty: DutyRecord): Promise<void> {
    timer.noteTry(duty);
    await saveDuty(await deps.getDb(), duty);
    timer.schedule(duty);
  }

  /**
   * Notes that the phone records for this grant, and starts all that goes with it: watchdog, sensors and the watch over
   * the drive.
   */
  async function confirm(
    { duty, notice, isAllowed }: Attempt,
    grant: TrackingGrant,
    isRestored: boolean,
  ): Promise<TrackingGrant | Halt> {
    const { subject, trip } = duty;
    const driver = await deps.storedDriver();
    if ((driver && driver.subject !== subject) || !isAllowed()) return "no longer allowed";
    const hadTries = timer.forgetTries(duty);
    timer.schedule(duty);
    authority.confirm(grant);
    const db = await deps.getDb();
    await db.exclusive(async (tx) => {
      const now = clock.now();
      if (hadTries && duty.tracking) await saveDuty(tx, duty);
      await store.markTracking(tx, duty, true, now);
      if (isRestored) await recordDutyTransition(tx, subject, restoredAt(now));
      if (trip !== null) await safety.drive.openSegment(tx, grant, recording.phone.recordsSince(grant));
    });
    if (!isAllowed()) return "no longer allowed";

    const until = Math.min(deadline(duty), grant.expiresAt);
    if (!isNoticeRead(notice) || until < deadline(duty)) recording.grant.stopAtExpiry(grant);
    await recording.watchdog.arm(grant, until);
    if (!isAllowed()) return "no longer allowed";
    safety.drive.activate(grant);
    recording.sensors.listenFor(duty, grant, recording.movement.isParked(grant)).catch(ignore);
    return grant;
  }

  return track;
}
