import { isDue } from "../../async/backoff";
import { type Statements } from "../../device/database";
import { type LocationFix } from "../../device/location";
import { readCohort, receiptPilot } from "../base/cohort";
import { deadline, type DutyRecord, isGranted } from "../base/duty-record";
import { eligibleTripFixes, heartbeatTime, tripFixFromLocation } from "../base/fixes";
import { saveGrant, type TrackingGrant } from "../base/grant";
import { watchdogControlTimeoutMs } from "../base/native-contract";
import { isNoticeRead } from "../base/notice-state";
import { readStoredEntries, type StoredEntries } from "../base/stored-entries";
import { queueTripPosition } from "../base/trip-position-queue";
import { type CohortOps } from "./cohort";
import { type DutyCloseOps } from "./duty-close";
import { type DutyFixOps } from "./duty-fixes";
import { type DutyReconcileOps } from "./duty-reconcile";
import { type DutySensorOps } from "./duty-sensors";
import { type GrantOps } from "./grant";
import { type NativeUpdateOps } from "./native-updates";
import { type Runtime } from "./runtime";
import { type TripUploadOps } from "./trip-upload";
import { type WatchdogOps } from "./watchdog";

const UPLOAD_EVERY_MS = 15_000;
const HEARTBEAT_EVERY_MS = 60_000;
/** Longer than positions of a truck ever lie apart, save in a tunnel. */
const GAP_MS = 60_000;

interface Batch extends StoredEntries {
  fixes: readonly LocationFix[];
  stops: Stops;
  /** Null while nobody is signed in, which doesn't end a recording. */
  driver: { subject: string | null } | null;
}

/** Whether there has been a stop since the positions came. */
interface Stops {
  isGrantStopped: () => boolean;
  isDutyStopped: () => boolean;
}

/** Whether to keep a batch and, if not, what becomes of the recording. */
type Verdict = "keep" | "ignore" | "stop" | "interrupt" | "suspend" | "cohort unknown";

interface Findings {
  /** The driver whose queues may be sent. */
  sendFor: string | null;
  /** The driver whose drive is watched. */
  watched: string | null;
  crashIds: string[];
  hasEvents: boolean;
}

const NOTHING: Findings = { sendFor: null, watched: null, crashIds: [], hasEvents: false };

const isOutdated = ({ isGrantStopped, isDutyStopped }: Stops) => isGrantStopped() || isDutyStopped();

export interface CaptureOps {
  capture(locations: readonly LocationFix[]): Promise<void>;
}

type Needs = Pick<WatchdogOps, "disarmTrackingWatchdog" | "inspectWatchdog"> &
  Pick<DutySensorOps, "stopDutySensors"> &
  DutyFixOps &
  Pick<GrantOps, "scheduleExpiry" | "stopMatchingGrant"> &
  Pick<
    NativeUpdateOps,
    | "recordingAuthorized"
    | "stopDutyCollection"
    | "stopIfGrantIsMissing"
    | "suspendNativeTracking"
    | "trackingServicesEnabled"
  > &
  DutyCloseOps &
  Pick<CohortOps, "legacyLocationAllowed"> &
  Pick<DutyReconcileOps, "continuingEarlierDuty"> &
  Pick<TripUploadOps, "flushTripPositions">;

/** The way of positions from the phone's location service into the queues. */
export function captureOps(rt: Runtime, ops: Needs): CaptureOps {
  const { deps, state } = rt;
  const { clock, native } = deps;
  let nextUploadAt = 0;
  let lastKeptAt = clock.now();
  /** The consent whose watchdog wants no look at the app after a restart of the phone. */
  let awakeConsent: string | null = null;

  /** The phone may hand over dozens of batches at once: those that wait for their turn are taken as one. */
  let waiting: { fixes: LocationFix[]; stops: Stops; done: Promise<void> } | null = null;

  function capture(locations: readonly LocationFix[]): Promise<void> {
    if (waiting && !isOutdated(waiting.stops)) {
      waiting.fixes.push(...locations);
      return waiting.done;
    }
    const fixes = [...locations];
    const stops: Stops = {
      isGrantStopped: rt.authority.grantStops.watch(),
      isDutyStopped: rt.authority.dutyStops.watch(),
    };
    const taken = rt.serialize(() => {
      if (waiting?.fixes === fixes) waiting = null;
      return take(fixes, stops);
    });
    waiting = { fixes, stops, done: taken.then(followUp) };
    return waiting.done;
  }

  async function followUp({ sendFor, watched, crashIds, hasEvents }: Findings): Promise<void> {
    const now = clock.now();
    const isUploadDue = sendFor !== null && (hasEvents || isDue(nextUploadAt, now, UPLOAD_EVERY_MS));
    if (isUploadDue) nextUploadAt = now + UPLOAD_EVERY_MS;
    // Awaited, since in the background Android lets timers run only as long as this task does.
    await Promise.allSettled([
      ...crashIds.map((id) => rt.safety.crashWatch.wake(id, watched)),
      watched !== null && rt.safety.crashWatch.follow(watched),
      isUploadDue && ops.flushTripPositions(sendFor),
    ]);
  }

  async function take(fixes: readonly LocationFix[], stops: Stops): Promise<Findings> {
    // A stop must not wait for batches that have piled up before it.
    if (isOutdated(stops)) return NOTHING;
    const db = await deps.getDb();
    await rt.endedWatchdogs.retryWatchdogCleanup(db);
    const driver = await deps.storedDriver();
    const stored = await readStoredEntries(db);
    if (stops.isGrantStopped()) return NOTHING;
    if (!stored) {
      await ops.stopIfGrantIsMissing(db);
      return NOTHING;
    }
    const batch: Batch = { ...stored, fixes, stops, driver };
    const verdict = await judge(db, batch);
    if (verdict === "keep") return keep(batch);
    if (verdict !== "ignore") await turnOff(verdict, batch);
    return NOTHING;
  }

  const isCurrent = ({ stops, grant }: Batch) =>
    !isOutdated(stops) && rt.authority.sessionGoesOn(grant.subject);

  async function judge(db: Statements, batch: Batch): Promise<Verdict> {
    const { grant, duty, driver } = batch;
    const { subject, dutyId } = grant;
    const hasEnded = () => batch.sessionEnded === "1" || !rt.authority.sessionGoesOn(subject);
    if (dutyId !== undefined) {
      if (batch.stops.isDutyStopped() || rt.authority.isSigningOut()) return "ignore";
      if (hasEnded() || !(await mayServeDuty(batch))) return "stop";
    }

    const isForeign = driver !== null && driver.subject !== subject;
    if (rt.authority.isRevoked(grant) || clock.now() >= grant.expiresAt || isForeign) return "stop";
    if (!(await rt.authority.hasConsentMarker(grant))) return "stop";
    if (!(await ops.trackingServicesEnabled())) return "interrupt";

    if (dutyId === undefined) {
      const allowed = duty ? false : await ops.legacyLocationAllowed(db, grant, batch.cohortReceipt);
      if (allowed === null) return "cohort unknown";
      if (!allowed || hasEnded()) return "stop";
    }
    if (!(await isAwake(grant)) || !(await ops.recordingAuthorized(grant))) return "suspend";
    return isCurrent(batch) ? "keep" : "ignore";
  }

  async function mayServeDuty({ grant, duty, cohortReceipt, notice }: Batch): Promise<boolean> {
    const isOpen = duty?.tracking && isGranted(duty, grant) && clock.now() < deadline(duty);
    if (!isOpen || receiptPilot(cohortReceipt) === false) return false;
    return isNoticeRead(notice) || (await ops.continuingEarlierDuty(duty, grant, notice));
  }

  /** After a restart of the phone the driver must have seen the app before it records in the background. */
  async function isAwake({ subject, consentId }: TrackingGrant): Promise<boolean> {
    if (deps.appState.isActive() || consentId === undefined || consentId === awakeConsent) return true;
    const ask = () => native.watchdogNeedsForegroundAfterReboot(subject, consentId);
    if ((await native.safeWatchdog(subject, ask, watchdogControlTimeoutMs)) !== false) return false;
    awakeConsent = consentId;
    return true;
  }

  /**
   * What follows the truck goes by the order of time and begins anew once somebody has set the phone's clock. A
   * recording that began later than now would keep nothing until that time has come round.
   */
  function followClock({ grant, duty }: Batch): void {
    const now = clock.now();
    if (now < lastKeptAt) {
      ops.stopDutyCollection();
      rt.safety.drive.cancel();
    } else if (now - lastKeptAt > GAP_MS) ops.stopDutySensors();
    lastKeptAt = now;
    if (state.lastNativeStart > now) state.lastNativeStart = 0;
    if (grant.optedInAt > now) grant.optedInAt = 0;
    if (duty && duty.since > now) duty.since = 0;
  }

  async function keep(batch: Batch): Promise<Findings> {
    followClock(batch);
    const { grant, duty, fixes, driver } = batch;
    const since = Math.max(grant.optedInAt, state.lastNativeStart);
    const heartbeatAt = heartbeatTime(fixes, since, clock.now());
    const isWatched = grant.safetyVersion === 1 && duty?.trip === grant.tripId;
    const queue = (tx: Statements) => queueFixes(tx, batch);
    let found = { crashIds: [] as string[], hasEvents: false };
    try {
      if (isWatched) found = await rt.safety.drive.record(grant, fixes, since, queue);
      else await (await deps.getDb()).exclusive(queue);
    } catch (error) {
      state.movementState = null;
      throw error;
    }
    if (heartbeatAt !== null && isCurrent(batch)) sendHeartbeat(grant, heartbeatAt);
    return { sendFor: driver?.subject ?? null, watched: isWatched ? grant.subject : null, ...found };
  }

  /** True when it has written something of a duty. */
  async function queueFixes(tx: Statements, batch: Batch): Promise<boolean> {
    const { grant, duty, fixes, stops } = batch;
    if (!isCurrent(batch)) return false;
    if (grant.dutyId !== undefined)
      return duty !== null && ops.recordDutyFixes(tx, duty, grant, fixes, stops.isDutyStopped);
    await queueTripFixes(tx, batch);
    return false;
  }

  async function queueTripFixes(tx: Statements, batch: Batch): Promise<void> {
    const { grant, fixes } = batch;
    const { last } = grant;
    const recent = fixes.filter(({ timestamp }) => timestamp >= state.lastNativeStart);
    for (const fix of eligibleTripFixes(grant, recent.map(tripFixFromLocation), clock.now())) {
      if (!isCurrent(batch)) break;
      const recordedAt = deps.recordTime(fix.recordedAt);
      await queueTripPosition(tx, grant, deps.random.uuid(), { ...fix, recordedAt });
      grant.last = fix;
    }
    if (grant.last !== last) await saveGrant(tx, grant);
  }

  function sendHeartbeat({ subject, consentId }: TrackingGrant, at: number): void {
    const now = clock.now();
    if (consentId === undefined || !isDue(state.nextHeartbeatAt, now, HEARTBEAT_EVERY_MS)) return;
    state.nextHeartbeatAt = now + HEARTBEAT_EVERY_MS;
    void native.safeWatchdog(subject, () => native.watchdogFix(consentId, at));
  }

  async function turnOff(verdict: Exclude<Verdict, "keep" | "ignore">, batch: Batch): Promise<void> {
    const { grant, duty, driver } = batch;
    if (grant.dutyId !== undefined && duty) return interruptDuty(duty, driver);
    if (verdict === "stop") return ops.stopMatchingGrant(grant);
    if (verdict === "cohort unknown") {
      ops.scheduleExpiry(grant);
      await ops.disarmTrackingWatchdog();
    } else if (driver?.subject) {
      await ops.inspectWatchdog(driver.subject);
    }
    if (verdict === "interrupt") return ops.stopMatchingGrant(grant, true);
    await ops.suspendNativeTracking();
  }

  async function interruptDuty(duty: DutyRecord, driver: Batch["driver"]): Promise<void> {
    const isPilot = await readCohort(await deps.getDb(), duty.subject);
    const isDrivers = driver?.subject === duty.subject;
    const isOver = clock.now() >= deadline(duty) || (driver && !isDrivers) || isPilot === false;
    if (isOver) return ops.closeDuty(duty);
    if (isDrivers) await ops.inspectWatchdog(duty.subject);
    await ops.switchDutyOff(duty, "interruption");
  }

  return { capture };
}
