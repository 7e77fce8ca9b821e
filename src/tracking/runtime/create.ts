import { createChain } from "../../async/chain";
import { type SharedDeps, type TrackingDeps } from "../base/contracts";
import { createDutyStore } from "../base/duty-store";
import { createAuthority } from "./authority";
import { captureOps } from "./capture";
import { cohortOps } from "./cohort";
import { detectedOutputOps } from "./detected-output";
import { dutyCloseOps } from "./duty-close";
import { dutyEndOps } from "./duty-end";
import { dutyFixOps } from "./duty-fixes";
import { dutyReconcileOps } from "./duty-reconcile";
import { dutyRetryOps } from "./duty-retry";
import { dutyStartOps } from "./duty-start";
import { dutyStatusOps } from "./duty-status";
import { dutyTimerOps } from "./duty-timer";
import { dutyUploadOps } from "./duty-upload";
import { listenToPhone } from "./location-task";
import { noticeChoiceOps } from "./notice-choices";
import { reconcileOps } from "./reconcile";
import { createRecording } from "./recording/create";
import { createTrackingState, type LaterOps, type Runtime } from "./runtime";
import { createSafety } from "./safety/create";
import { serverTripsOps } from "./server-trips";
import { tripTrackingOps } from "./trip-tracking";
import { tripUploadOps } from "./trip-upload";

/**
 * One process of position sharing. To be made while the app loads: from then on the phone's positions are heard. A
 * second one over the same phone is a restart.
 */
export function createTracking(deps: TrackingDeps) {
  const rt = createRuntime(deps);

  // Each part is given what it calls, and so comes after the parts that it needs. Only these calls go the other
  // way: none of them happens before all parts are there.
  const later: LaterOps = {
    reconcileTrackingState: (subject) => reconcile.reconcileTrackingState(subject),
    flushTripPositions: (subject) => tripUpload.flushTripPositions(subject),
  };

  const dutyTimer = dutyTimerOps(rt, later);
  const dutyUpload = dutyUploadOps(rt);
  const dutyFixes = dutyFixOps(rt);
  const dutyClose = dutyCloseOps(rt, { ...dutyTimer, ...later });
  const cohort = cohortOps(rt, { ...dutyClose });
  const dutyReconcile = dutyReconcileOps(rt, {
    ...dutyTimer,
    ...dutyClose,
  });
  const detectedOutput = detectedOutputOps(rt, {
    ...dutyReconcile,
  });
  const dutyRetry = dutyRetryOps(rt, { ...dutyReconcile });
  const reconcile = reconcileOps(rt, {
    ...cohort,
    ...dutyReconcile,
  });
  const serverTrips = serverTripsOps(rt, {
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
  });
  const tripTracking = tripTrackingOps(rt, {
    ...cohort,
  });
  const noticeChoices = noticeChoiceOps(rt, {
    ...dutyUpload,
    ...dutyClose,
    ...cohort,
    ...dutyRetry,
  });
  const tripUpload = tripUploadOps(rt, dutyUpload);
  const capture = captureOps(rt, {
    ...dutyFixes,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyEnd = dutyEndOps(rt, {
    ...dutyUpload,
    ...dutyClose,
    ...dutyReconcile,
    ...tripUpload,
  });
  const dutyStart = dutyStartOps(rt, {
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...dutyRetry,
    ...tripUpload,
  });
  const dutyStatus = dutyStatusOps(rt, {
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...reconcile,
    ...tripUpload,
  });
  listenToPhone(rt, { ...dutyClose, ...tripUpload, ...capture });

  return {
    ...rt.authority,
    ...rt.safety.records,
    enableTrackingServices: rt.recording.phone.enableLocation,
    stopTripTracking: rt.recording.grant.stopTrip,
    flushDrivingSafety: rt.safety.send,
    onCrashChanged: rt.safety.crashNotice.onCrash,
    clearCrashNotice: rt.safety.crashNotice.clear,
    ...dutyUpload,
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
  const authority = createAuthority(deps);
  const safety = createSafety(deps, authority);
  return {
    deps,
    state: createTrackingState(deps.clock.now()),
    serialize: deps.serialize,
    authority,
    duty: createDutyStore(deps.random, deps.recordTime),
    safety,
    recording: createRecording(deps, authority, safety),
  };
}
