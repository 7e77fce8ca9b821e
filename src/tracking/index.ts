/** Position sharing, as all but `src/core/` see it. The README lists the other two doors. */
export { newTrackingGrant, type TrackedTrip } from "./base/grant";
export { NoticeStagingFull } from "./base/notice-store";
export {
  SAFETY_INVALID_ROW,
  SAFETY_TRIP_UNKNOWN_RESULT,
  SAFETY_WAITING_FOR_CRASH,
} from "./base/safety-queue";
export {
  type CrashRow,
  crashFromNotice,
  crashStatusMessage,
  type QueuedTripEvent,
  type TripSensorReport,
} from "./base/safety-views";
export { samplingMode } from "./base/sampling";
export { trackingSubject } from "./base/subject";
export type { DutyTraceEntry } from "./base/duty-trace";
export type { FleetDay, FleetReport } from "./base/fleet-store";
export type { GpsTrace, NativeDutyRequest } from "./base/location-extensions";
export type {
  DutyRecording,
  DutyStatus,
  TrackingOperations,
  TrackingStatus,
  TripTrackingResult,
} from "./base/operations";
export type { SafetyQueueCounts, SafetyQueueEntry } from "./base/safety-queue-report";
export type { CrashAnswer } from "./base/safety-store";
export type { Tracking } from "./create";
