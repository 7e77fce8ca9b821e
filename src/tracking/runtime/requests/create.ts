import { type Clock } from "../../../async/clock";
import { type TrackingOperations } from "../../base/operations";
import { type Parts } from "../parts";
import { createDutyRecords } from "./duty-records";
import { createEnding } from "./end";
import { createNoticeChoices } from "./notice-choices";
import { createReconcile } from "./reconcile";
import { createRetry } from "./retry";
import { createServerTrips } from "./server-trips";
import { createStart } from "./start";
import { createStatus } from "./status";
import { createTestCrash } from "./test-crash";

/** What the rest of the app may ask, and who answers it. */
export function createRequests(parts: Parts): TrackingOperations {
  const { deps, authority, safety, recording, upload, duties, trips } = parts;
  const loadedAt = createLoadTime(deps.clock);
  const reconcile = createReconcile(parts);
  const retry = createRetry(parts);
  const ending = createEnding(parts);
  const noticeChoices = createNoticeChoices(parts, retry);
  const testCrash = createTestCrash(parts);
  duties.timer.onDue(reconcile);

  return {
    reconcileTrackingState: reconcile,
    reconcileTripTracking: async (subject) => (await reconcile(subject)).grant,
    revokeUnavailableServerTrip: createServerTrips(parts, loadedAt),
    recordedTrip: recording.grant.recordedTrip,
    enableTrackingServices: recording.phone.enableLocation,
    isDutyPilot: trips.cohort.isPilot,
    isTestDriver: testCrash.isTestDriver,

    startTripTracking: trips.share,
    stopTripTracking: recording.grant.stopTrip,

    startDriverDuty: createStart(parts, retry, loadedAt),
    finishDriverDutyTrip: ending.finishTrip,
    stopDriverDuty: ending.endDuty,
    retryDriverDuty: retry,
    dutyStatus: createStatus(parts, reconcile),
    recordDutyNoticeChoice: noticeChoices.record,
    flushDutyNoticeChoices: noticeChoices.send,
    ...createDutyRecords(deps),

    endDriverDutySession: ending.endSession,
    allowDriverDutySession: authority.allowSession,
    sessionAllowsDuty: authority.sessionAllowsDuty,

    flushTripPositions: upload.all,
    flushDrivingSafety: safety.upload,

    onCrashChanged: safety.crashNotice.onCrash,
    clearCrashNotice: safety.crashNotice.clear,
    simulateSafety: testCrash.simulate,
    ...safety.records,
  };
}

/**
 * When this process loaded the tracking; 0 if the clock was set back to before that, since the time is unknown then.
 */
function createLoadTime(clock: Clock): () => number {
  const loadedAt = clock.now();
  return () => (loadedAt <= clock.now() ? loadedAt : 0);
}
