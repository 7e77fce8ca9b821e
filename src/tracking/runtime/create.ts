import { createChain } from "../../async/chain";
import { type SharedDeps, type TrackingDeps } from "../base/contracts";
import { createAuthority } from "./authority";
import { captureOps } from "./capture";
import { createDuties } from "./duty/create";
import { dutyEndOps } from "./duty-end";
import { dutyRetryOps } from "./duty-retry";
import { dutyStartOps } from "./duty-start";
import { dutyStatusOps } from "./duty-status";
import { listenToPhone } from "./location-task";
import { noticeChoiceOps } from "./notice-choices";
import { reconcileOps } from "./reconcile";
import { createRecording } from "./recording/create";
import { createTrackingState, type Runtime } from "./runtime";
import { createSafety } from "./safety/create";
import { serverTripsOps } from "./server-trips";
import { createTrips } from "./trip/create";
import { createUpload } from "./upload/create";

/**
 * One process of position sharing. To be made while the app loads: from then on the phone's positions are heard. A
 * second one over the same phone is a restart.
 */
export function createTracking(deps: TrackingDeps) {
  const rt = createRuntime(deps);

  const dutyRetry = dutyRetryOps(rt);
  const reconcile = reconcileOps(rt);
  const serverTrips = serverTripsOps(rt);
  const noticeChoices = noticeChoiceOps(rt, dutyRetry);
  const dutyEnd = dutyEndOps(rt);
  const dutyStart = dutyStartOps(rt, dutyRetry);
  const dutyStatus = dutyStatusOps(rt, reconcile);
  listenToPhone(rt, captureOps(rt));

  return {
    ...rt.authority,
    ...rt.safety.records,
    simulateSafety: rt.duties.simulateCrash,
    flushTripPositions: rt.upload.all,
    enableTrackingServices: rt.recording.phone.enableLocation,
    stopTripTracking: rt.recording.grant.stopTrip,
    flushDrivingSafety: rt.safety.send,
    onCrashChanged: rt.safety.crashNotice.onCrash,
    clearCrashNotice: rt.safety.crashNotice.clear,
    isDutyPilot: rt.trips.cohort.isPilot,
    startTripTracking: rt.trips.share,
    ...dutyRetry,
    ...reconcile,
    ...serverTrips,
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
  const upload = createUpload(deps, authority, safety, recording);
  const duties = createDuties(deps, authority, safety, recording, upload);
  return {
    deps,
    state: createTrackingState(deps.clock.now()),
    serialize: deps.serialize,
    authority,
    safety,
    recording,
    upload,
    duties,
    trips: createTrips(deps, authority, safety, recording, duties),
  };
}
