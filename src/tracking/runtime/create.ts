import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { createChain } from "../../async/chain";
import { type SharedDeps, type TrackingDeps } from "../base/contracts";
import { createDutyStore } from "../base/duty-store";
import { createEndedWatchdogs, type EndedWatchdog } from "../base/ended-watchdog";
import { watchdogControlTimeoutMs } from "../base/native-contract";
import { createAuthority } from "./authority";
import { captureOps } from "./capture";
import { cohortOps } from "./cohort";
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
import { createTrackingState, type LaterOps, type Runtime } from "./runtime";
import { createSafety } from "./safety/create";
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
    stopNative: (...stop) => nativeUpdates.stopNative(...stop),
    reconcileTrackingState: (subject) => reconcile.reconcileTrackingState(subject),
    flushTripPositions: (subject) => tripUpload.flushTripPositions(subject),
  };

  const dutyTimer = dutyTimerOps(rt, later);
  const watchdog = watchdogOps(rt);
  const dutyUpload = dutyUploadOps(rt);
  const dutySensors = dutySensorOps(rt);
  const dutyFixes = dutyFixOps(rt, dutySensors);
  const grant = grantOps(rt, { ...later });
  const nativeUpdates = nativeUpdateOps(rt, {
    ...watchdog,
    ...dutySensors,
    ...grant,
  });
  const dutyClose = dutyCloseOps(rt, { ...dutyTimer, ...grant, ...nativeUpdates, ...later });
  const cohort = cohortOps(rt, { ...grant, ...dutyClose });
  const dutyReconcile = dutyReconcileOps(rt, {
    ...dutyTimer,
    ...watchdog,
    ...dutySensors,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
  });
  const detectedOutput = detectedOutputOps(rt, {
    ...nativeUpdates,
    ...dutyReconcile,
  });
  const dutyRetry = dutyRetryOps(rt, { ...nativeUpdates, ...dutyReconcile });
  const reconcile = reconcileOps(rt, {
    ...watchdog,
    ...grant,
    ...nativeUpdates,
    ...cohort,
    ...dutyReconcile,
  });
  const serverTrips = serverTripsOps(rt, {
    ...grant,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
  });
  const tripTracking = tripTrackingOps(rt, {
    ...watchdog,
    ...grant,
    ...nativeUpdates,
    ...cohort,
  });
  const noticeChoices = noticeChoiceOps(rt, {
    ...dutyUpload,
    ...dutyClose,
    ...cohort,
    ...dutyRetry,
  });
  const tripUpload = tripUploadOps(rt, { ...dutyUpload, ...tripTracking });
  const capture = captureOps(rt, {
    ...watchdog,
    ...dutySensors,
    ...dutyFixes,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyEnd = dutyEndOps(rt, {
    ...dutyUpload,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyStart = dutyStartOps(rt, {
    ...grant,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...dutyRetry,
    ...tripUpload,
  });
  const dutyStatus = dutyStatusOps(rt, {
    ...watchdog,
    ...grant,
    ...nativeUpdates,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...reconcile,
    ...tripUpload,
  });
  listenToPhone(rt, { ...watchdog, ...dutyClose, ...tripUpload, ...capture });

  return {
    ...rt.authority,
    ...rt.safety.records,
    flushDrivingSafety: rt.safety.send,
    onCrashChanged: rt.safety.crashNotice.onCrash,
    clearCrashNotice: rt.safety.crashNotice.clear,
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

function createRuntime(given: TrackingDeps): Runtime {
  const deps: SharedDeps = { ...given, serialize: createChain() };
  const { clock, native, random } = deps;
  const cleanUp = async ({ subject, dutyId, consentId }: EndedWatchdog) => {
    const retry = () => native.retryEndedWatchdog(subject, dutyId, consentId).then(() => true);
    return (await native.safeWatchdog(subject, retry, watchdogControlTimeoutMs)) === true;
  };
  const authority = createAuthority(deps);
  return {
    deps,
    state: createTrackingState(clock.now()),
    serialize: deps.serialize,
    authority,
    duty: createDutyStore(random, deps.recordTime),
    safety: createSafety(deps, authority),
    endedWatchdogs: createEndedWatchdogs({ clock, cleanUp }),
    intervalMotion: createDutyMotionAccumulator(),
  };
}
