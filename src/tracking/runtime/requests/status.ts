import { ignore } from "../../../async/ignore";
import { deadline, type DutyRecord, isGranted, readDuty } from "../../base/duty-record";
import { readDutyTrace } from "../../base/duty-trace";
import { readGrant } from "../../base/grant";
import { diagnosticReason } from "../../base/native-contract";
import { isNoticeRead, type NoticeState, readNoticeState } from "../../base/notice-state";
import { type DutyStatus } from "../../base/operations";
import { type Parts } from "../parts";
import { type Reconcile } from "./reconcile";

/** Tells whether a duty is really tracked, and mends on the way what can be mended. */
export function createStatus(
  { deps, authority, recording, upload, duties, trips }: Parts,
  reconcile: Reconcile,
) {
  const { appState, clock, native } = deps;

  async function readStatus(subject: string): Promise<DutyStatus> {
    const db = await deps.getDb();
    await recording.watchdog.cleanUpEnded(db);
    const duty = await readDuty(db);
    const notice = await readNoticeState(db, subject);
    const isOpen = duty?.subject === subject && clock.now() < deadline(duty);
    const status: DutyStatus = {
      active: isOpen && (await authority.sessionAllowsDuty(subject)),
      tracking: false,
      noticeRead: isNoticeRead(notice),
      ...(notice.choice === "not_now" && { deferred: true }),
    };
    if (!duty || !status.active) {
      if (!duty || duty.subject === subject) await settleGrant(subject);
      const last = (await readDutyTrace(db, subject)).at(-1)?.cause;
      const endedByItself = last === undefined || last === "signout" || last === "cutoff";
      return { ...status, ...(endedByItself && { endedByItself }) };
    }

    const isTracked = duty.tracking && (await verifyTracking(duty, notice));
    const reason = status.noticeRead ? await recording.watchdog.readReason(duty) : null;
    status.tracking = isTracked && reason !== "updates_stale" && !(await isForgotten(subject));
    const isBlocked = !status.tracking && status.noticeRead;
    // What is in the way now counts before the watchdog's reason, since the watchdog doesn't look again once tracking
    // stopped.
    const issue = isBlocked ? await native.trackingPermissionIssue() : null;
    const cause = (issue !== "unknown" && issue) || (reason && diagnosticReason[reason]) || issue;
    return {
      ...status,
      ...(cause && { interruptionReason: cause }),
      ...(recording.watchdog.isMissing(duty) && { watchdogUnavailable: true }),
    };
  }

  /**
   * Judges a grant that is found without an open duty: it stays only if the driver shares trip by trip, and is
   * suspended while that is unknown.
   */
  async function settleGrant(subject: string): Promise<void> {
    const db = await deps.getDb();
    const grant = await readGrant(db);
    if (grant?.subject !== subject) return;
    const isAllowed = grant.dutyId === undefined && (await trips.cohort.allowsTrip(grant));
    if (isAllowed === false) return recording.grant.stop(grant, "cohort changed");
    if (isAllowed) return;
    await trips.cohort.suspendTrip(grant);
  }

  /** Switches the duty off unless the phone really records for it. */
  async function verifyTracking(duty: DutyRecord, notice: NoticeState): Promise<boolean> {
    const { subject } = duty;
    const isValid = await hasValidGrant(duty, notice);
    const needs = { mayPrompt: false, background: true, fine: true };
    const isPermitted =
      isValid && (await deps.location.servicesEnabled()) && (await native.trackingPermissions(needs));
    const isRecording = isPermitted && (await recording.phone.isRecording());
    if (isRecording) return true;

    if (isValid && (await authority.isStoredDriver(subject))) await recording.watchdog.inspect(subject);
    const canRestart = isPermitted && appState.isActive();
    if (!isValid) await duties.switchOff(duty, "no consent", "end");
    else {
      const why = isPermitted ? "not recording" : "not permitted";
      await duties.switchOff(duty, why, canRestart ? "leave" : "interruption");
    }
    if (canRestart) reconcile(subject).catch(ignore);
    upload.all(subject).catch(ignore);
    return false;
  }

  async function hasValidGrant(duty: DutyRecord, notice: NoticeState): Promise<boolean> {
    const grant = await readGrant(await deps.getDb());
    if (!grant || !isGranted(duty, grant)) return false;
    if (!(await duties.noticeAllows(duty, grant, notice))) return false;
    return authority.hasConsentMarker(grant);
  }

  /** Whether the phone shows its notification but has forgotten that it records for a duty; has that mended. */
  async function isForgotten(subject: string): Promise<boolean> {
    if (!appState.isActive() || (await native.readNativeDutyRequest()).kind !== "inactive") return false;
    reconcile(subject).catch(ignore);
    return true;
  }

  return (subject: string) => deps.serialize(() => readStatus(subject));
}
