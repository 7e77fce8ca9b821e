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
import { listenToPhone } from "./location-task";
import { noticeChoiceOps } from "./notice-choices";
import { reconcileOps } from "./reconcile";
import { createRecording } from "./recording/create";
import { createTrackingState, type LaterOps, type Runtime } from "./runtime";
import { createSafety } from "./safety/create";
import { serverTripsOps } from "./server-trips";
import { tripTrackingOps } from "./trip-tracking";
import { createUpload } from "./upload/create";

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
  };

  const dutyTimer = dutyTimerOps(rt, later);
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
    ...dutyClose,
    ...cohort,
    ...dutyRetry,
  });
  const capture = captureOps(rt, {
    ...dutyFixes,
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
  });
  const dutyEnd = dutyEndOps(rt, {
    ...dutyClose,
    ...dutyReconcile,
  });
  const dutyStart = dutyStartOps(rt, {
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...dutyRetry,
  });
  const dutyStatus = dutyStatusOps(rt, {
    ...dutyClose,
    ...cohort,
    ...dutyReconcile,
    ...reconcile,
  });
  listenToPhone(rt, { ...dutyClose, ...capture });

  return {
    ...rt.authority,
    ...rt.safety.records,
    flushTripPositions: rt.upload.all,
    enableTrackingServices: rt.recording.phone.enableLocation,
    stopTripTracking: rt.recording.grant.stopTrip,
    flushDrivingSafety: rt.safety.send,
    onCrashChanged: rt.safety.crashNotice.onCrash,
    clearCrashNotice: rt.safety.crashNotice.clear,
    ...cohort,
    ...detectedOutput,
    ...dutyRetry,
    ...reconcile,
    ...serverTrips,
    ...tripTracking,
    ...noticeChoices,
    ...dutyEnd,
    ...dutyStart,
    ...dutyStatus,
  };
}

function createRuntime(given: TrackingDeps): Runtime {
  const deps: SharedDeps = { ...given, serialize: createChain() };
  const authority = createAuthority(deps);
  const safety = createSafety(deps, authority);
  const recording = createRecording(deps, authority, safety);
  return {
    deps,
    state: createTrackingState(deps.clock.now()),
    serialize: deps.serialize,
    authority,
    duty: createDutyStore(deps.random, deps.recordTime),
    safety,
    recording,
    upload: createUpload(deps, authority, safety, recording),
  };
}
