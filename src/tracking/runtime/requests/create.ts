import { type Clock } from "../../../async/clock";
import { type TrackingOperations } from "../../base/operations";
import { type Rooms } from "../rooms";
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
export function createRequests(rooms: Rooms): TrackingOperations {
  const { deps, authority, safety, recording, upload, duties, trips } = rooms;
  const loadedAt = createLoadTime(deps.clock);
  const reconcile = createReconcile(rooms);
  const retry = createRetry(rooms);
  const ending = createEnding(rooms);
  const noticeChoices = createNoticeChoices(rooms, retry);
  const testCrash = createTestCrash(rooms);
  duties.timer.onDue(reconcile);

  return {
    reconcileTrackingState: reconcile,
    reconcileTripTracking: async (subject) => (await reconcile(subject)).grant,
    revokeUnavailableServerTrip: createServerTrips(rooms, loadedAt),
    enableTrackingServices: recording.phone.enableLocation,
    isDutyPilot: trips.cohort.isPilot,
    isTestDriver: testCrash.isTestDriver,

    startTripTracking: trips.share,
    stopTripTracking: recording.grant.stopTrip,

    startDriverDuty: createStart(rooms, retry, loadedAt),
    finishDriverDutyTrip: ending.finishTrip,
    stopDriverDuty: ending.endDuty,
    retryDriverDuty: retry,
    dutyStatus: createStatus(rooms, reconcile),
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

/** When this process has loaded the tracking; 0 once the clock was set back behind that, since nothing tells it then. */
function createLoadTime(clock: Clock): () => number {
  const loadedAt = clock.now();
  return () => (loadedAt <= clock.now() ? loadedAt : 0);
}
