import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { createChain } from "../../async/chain";
import { createTrackingState, type Runtime, type TrackingDeps } from "../base/contracts";
import { createDutyStore } from "../base/duty-store";
import { createEndedWatchdogs, type EndedWatchdog } from "../base/ended-watchdog";
import { watchdogControlTimeoutMs } from "../base/native-contract";
import { type TrackingOperations } from "../base/operations";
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
 * One process of position sharing. To be made while the app loads, also when the phone loads it in the background:
 * from then on the phone's positions are heard. A second one over the same phone is a restart.
 */
export function createTracking(deps: TrackingDeps): TrackingOperations {
  const { clock, native, random, diagnostics } = deps;
  const cleanUp = async ({ subject, dutyId, consentId }: EndedWatchdog) => {
    const retry = () => native.retryEndedWatchdog(subject, dutyId, consentId).then(() => true);
    return (await native.safeWatchdog(subject, retry, watchdogControlTimeoutMs)) === true;
  };
  const rt: Runtime = {
    deps,
    state: createTrackingState(clock.now()),
    serialize: createChain(),
    ops: {} as TrackingOperations,
    duty: createDutyStore(random),
    safety: createSafetyStore({ clock, random, ...diagnostics }),
    endedWatchdogs: createEndedWatchdogs({ clock, cleanUp }),
    intervalMotion: createDutyMotionAccumulator(),
  };
  // Filled in place: the parts hold on to this very object and call each other through it.
  Object.assign(rt.ops, allOperations(rt));
  listenToPhone(rt);
  return rt.ops;
}

function allOperations(rt: Runtime): TrackingOperations {
  return {
    ...authorityOps(rt),
    ...safetySegmentOps(rt),
    ...nativeUpdateOps(rt),
    ...watchdogOps(rt),
    ...grantOps(rt),
    ...tripTrackingOps(rt),
    ...reconcileOps(rt),
    ...cohortOps(rt),

    ...captureOps(rt),
    ...dutyFixOps(rt),
    ...dutySensorOps(rt),

    ...serverTripsOps(rt),
    ...dutyTimerOps(rt),
    ...dutyReconcileOps(rt),
    ...dutyCloseOps(rt),
    ...dutyStartOps(rt),
    ...dutyEndOps(rt),
    ...dutyRetryOps(rt),
    ...dutyStatusOps(rt),
    ...noticeChoiceOps(rt),

    ...tripUploadOps(rt),
    ...dutyUploadOps(rt),
    ...safetySessionOps(rt),
    ...crashNoticeOps(rt),
    ...crashWatchOps(rt),
    ...detectedOutputOps(rt),
    ...sensorReportOps(rt),
    ...safetyUploadOps(rt),
    ...safetyRecordsOps(rt),
  };
}
