import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { createChain } from "../../async/chain";
import { createTrackingState, type LaterOps, type Runtime, type TrackingDeps } from "../base/contracts";
import { createDutyStore } from "../base/duty-store";
import { createEndedWatchdogs, type EndedWatchdog } from "../base/ended-watchdog";
import { watchdogControlTimeoutMs } from "../base/native-contract";
import { createSafetyStore } from "../base/safety-store";
import { authorityOps } from "./authority";
import { captureOps } from "./capture";
import { cohortOps } from "./cohort";
import { crashNoticeOps } from "./crash-notice";
import { crashWatchOps } from "./crash-watch";
import { detectedOutputOps } from "./detected-output";
import { dutyCloseOps } from "./duty-close";
import { dutyEndOps } from "./duty-end";
import { dutyFixOps } from "./duty-fixes";
import { dutyReconcileOps } from "./duty-reconcile";
import { dutyRetryOps } from "./duty-retry";
import { dutySensorOps } from "./duty-sensors";
import { dutyStartOps } from "./duty-start";
import { dutyStatusOps } from "./duty-status";
import { dutyTimerOps } from "./duty-timer";
import { dutyUploadOps } from "./duty-upload";
import { grantOps } from "./grant";
import { listenToPhone } from "./location-task";
import { nativeUpdateOps } from "./native-updates";
import { noticeChoiceOps } from "./notice-choices";
import { reconcileOps } from "./reconcile";
import { safetyRecordsOps } from "./safety-records";
import { safetySegmentOps } from "./safety-segment";
import { safetySessionOps } from "./safety-session";
import { safetyUploadOps } from "./safety-upload";
import { sensorReportOps } from "./sensor-report";
import { serverTripsOps } from "./server-trips";
import { tripTrackingOps } from "./trip-tracking";
import { tripUploadOps } from "./trip-upload";
import { watchdogOps } from "./watchdog";

/**
 * One process of position sharing. To be made while the app loads: from then on the phone's positions are heard. A
 * second one over the same phone is a restart.
 */
export function createTracking(deps: TrackingDeps) {
  const rt = createRuntime(deps);

  // Each part is given what it calls, and so comes after the parts that it needs. Only these calls go the other
  // way: none of them happens before all parts are there.
  const later: LaterOps = {
    tripServiceNotice: () => nativeUpdates.tripServiceNotice(),
    stopNative: (...stop) => nativeUpdates.stopNative(...stop),
    saveMotion: (...found) => detectedOutput.saveMotion(...found),
    reconcileTrackingState: (subject) => reconcile.reconcileTrackingState(subject),
    flushTripPositions: (subject) => tripUpload.flushTripPositions(subject),
  };

  const authority = authorityOps(rt, later);
  const crashNotice = crashNoticeOps(rt);
  const dutyTimer = dutyTimerOps(rt, later);
  const safetyRecords = safetyRecordsOps(rt);
  const watchdog = watchdogOps(rt);
  const safetyUpload = safetyUploadOps(rt, authority);
  const sensorReport = sensorReportOps(rt, authority);
  const crashWatch = crashWatchOps(rt, { ...crashNotice, ...safetyUpload });
  const dutyUpload = dutyUploadOps(rt, { ...authority, ...safetyUpload });
  const safetySession = safetySessionOps(rt, { ...sensorReport, ...crashWatch, ...later });
  const dutySensors = dutySensorOps(rt, safetySession);
  const safetySegment = safetySegmentOps(rt, safetySession);
  const dutyFixes = dutyFixOps(rt, dutySensors);
  const grant = grantOps(rt, { ...authority, ...safetySession, ...safetySegment, ...later });
  const nativeUpdates = nativeUpdateOps(rt, {
    ...authority,
    ...watchdog,
    ...safetySession,
    ...dutySensors,
    ...grant,
  });
  const dutyClose = dutyCloseOps(rt, { ...dutyTimer, ...grant, ...nativeUpdates, ...later });
  const cohort = cohortOps(rt, { ...authority, ...grant, ...dutyClose });
  const dutyReconcile = dutyReconcileOps(rt, {
    ...authority,
    ...dutyTimer,
    ...watchdog,
    ...safetySession,
    ...dutySensors,
    ...safetySegment,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
  });
  const detectedOutput = detectedOutputOps(rt, {
    ...authority,
    ...safetyUpload,
    ...crashWatch,
    ...safetySession,
    ...nativeUpdates,
    ...dutyReconcile,
  });
  const dutyRetry = dutyRetryOps(rt, { ...authority, ...crashNotice, ...nativeUpdates, ...dutyReconcile });
  const reconcile = reconcileOps(rt, {
    ...authority,
    ...watchdog,
    ...safetySession,
    ...grant,
    ...nativeUpdates,
    ...cohort,
    ...dutyReconcile,
  });
  const serverTrips = serverTripsOps(rt, {
    ...authority,
    ...grant,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
  });
  const tripTracking = tripTrackingOps(rt, {
    ...authority,
    ...watchdog,
    ...safetySession,
    ...safetySegment,
    ...grant,
    ...nativeUpdates,
    ...cohort,
  });
  const noticeChoices = noticeChoiceOps(rt, {
    ...authority,
    ...dutyUpload,
    ...dutyClose,
    ...cohort,
    ...dutyRetry,
  });
  const tripUpload = tripUploadOps(rt, { ...authority, ...safetyUpload, ...dutyUpload, ...tripTracking });
  const capture = captureOps(rt, {
    ...authority,
    ...watchdog,
    ...crashWatch,
    ...safetySession,
    ...dutySensors,
    ...safetySegment,
    ...dutyFixes,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyEnd = dutyEndOps(rt, {
    ...authority,
    ...dutyUpload,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyStart = dutyStartOps(rt, {
    ...authority,
    ...grant,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...dutyRetry,
    ...tripUpload,
  });
  const dutyStatus = dutyStatusOps(rt, {
    ...authority,
    ...watchdog,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...reconcile,
    ...tripUpload,
  });
  listenToPhone(rt, { ...authority, ...watchdog, ...dutyClose, ...tripUpload, ...capture });

  return {
    ...authority,
    ...crashNotice,
    ...safetyRecords,
    ...safetyUpload,
    ...sensorReport,
    ...dutyUpload,
    ...nativeUpdates,
    ...cohort,
    ...detectedOutput,
    ...dutyRetry,
    ...reconcile,
    ...serverTrips,
    ...tripTracking,
    ...noticeChoices,
    ...tripUpload,
    ...dutyEnd,
    ...dutyStart,
    ...dutyStatus,
  };
}

function createRuntime(deps: TrackingDeps): Runtime {
  const { clock, native, random, diagnostics } = deps;
  const cleanUp = async ({ subject, dutyId, consentId }: EndedWatchdog) => {
    const retry = () => native.retryEndedWatchdog(subject, dutyId, consentId).then(() => true);
    return (await native.safeWatchdog(subject, retry, watchdogControlTimeoutMs)) === true;
  };
  return {
    deps,
    state: createTrackingState(clock.now()),
    serialize: createChain(),
    duty: createDutyStore(random, deps.recordTime),
    safety: createSafetyStore({ clock, random, ...diagnostics }),
    endedWatchdogs: createEndedWatchdogs({ clock, cleanUp }),
    intervalMotion: createDutyMotionAccumulator(),
  };
}
