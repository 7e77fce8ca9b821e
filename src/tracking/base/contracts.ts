import { type DiagnosticError } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { type DriverDutyAck, type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { type createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { type createDutyMovement } from "@tarvo/domain/delivery/duty-movement";
import { type SafetyAck, type SafetyBatch, type SafetyResponse } from "@tarvo/domain/delivery/safety";
import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { type TripPositionAcceptance, type TripPositionBatch } from "@tarvo/domain/delivery/trip-positions";
import { type Chain } from "../../async/chain";
import { type Clock } from "../../async/clock";
import { type AppStatePort } from "../../device/app-state";
import { type Database, type Statements } from "../../device/database";
import { type LocationPort } from "../../device/location";
import { type LoadMotionSensors } from "../../device/motion-sensors";
import { type NotificationsPort } from "../../device/notifications";
import { type PermissionsPort } from "../../device/permissions";
import { type Random } from "../../device/random";
import { type SecureStorePort } from "../../device/secure-store";
import { type SystemSettingsPort } from "../../device/system-settings";
import { type AppLocale } from "../../i18n/locales";
import { type DutyStore } from "./duty-store";
import { type EndedWatchdogs } from "./ended-watchdog";
import { type GrantFilter, type TrackingGrant } from "./grant";
import { type TrackingNative } from "./native-contract";
import { type TrackingOperations } from "./operations";
import { type CrashReport, type SafetyStore } from "./safety-store";

/** The part of the driver's API that tracking sends to. Its failures are the API's own errors. */
export interface TrackingApi {
  postPositions(batch: TripPositionBatch): Promise<TripPositionAcceptance>;
  postDuty(batch: DriverDutyBatch, signal?: AbortSignal): Promise<DriverDutyAck>;
  postNoticeChoice(choice: DriverNoticeChoice): Promise<void>;
  postSafety(batch: SafetyBatch): Promise<SafetyAck>;
  respondSafety(response: SafetyResponse): Promise<SafetyAck>;
  dispatchDutyRequired(subject: string): Promise<boolean>;
  testDriver(subject: string): Promise<boolean>;
}

export interface TrackingDiagnostics {
  recordFieldError(subject: string, code: DiagnosticError): Promise<void>;
  drainFieldDiagnostics(subject: string): Promise<void>;
  persistCrashDiagnostic(tx: Statements, subject: string, report: CrashReport): Promise<void>;
}

/** All that the tracking runtime gets from outside. */
export interface TrackingDeps {
  clock: Clock;
  random: Random;
  appState: AppStatePort;
  /** Android's; null elsewhere, where nothing can be tracked. */
  apiLevel: number | null;
  getDb: () => Promise<Database>;
  /** Holds the marker without which no grant records. */
  secureStore: Pick<SecureStorePort, "get" | "set" | "delete">;
  /** Null when nobody is signed in; a null subject when it is no driver. */
  storedDriver: () => Promise<{ subject: string | null } | null>;
  /** Sends only while this driver is the stored one. */
  scopedApi: (subject: string) => TrackingApi;
  diagnostics: TrackingDiagnostics;
  /** When something happened, as the server is told. */
  recordTime: (phoneTime: number) => number;
  /** By what time stored records are judged as too old; null while none is. */
  ageTime: () => number | null;
  /** The language the driver has chosen, else the phone's. */
  locale: () => Promise<AppLocale>;
  location: LocationPort;
  motionSensors: LoadMotionSensors;
  notifications: NotificationsPort;
  permissions: PermissionsPort;
  settings: SystemSettingsPort;
  native: TrackingNative;
}

/** How the truck of the current duty grant moves. */
export interface MovementState {
  consentId: string;
  evidence: ReturnType<typeof createDutyMovement>;
  parked: boolean;
  nativeParked: boolean;
}

/**
 * What several files of the runtime share; it ends with the process. What only one of them needs stays inside
 * that one: timers, running uploads, the times of the last ones.
 */
export interface TrackingState {
  readonly loadedAt: number;
  /** Raised when grants are stopped or replaced: work that began under another value writes nothing more. */
  grantGeneration: number;
  /** The same for duties: raised by a stop and by a sign-out. */
  dutyGeneration: number;
  /** Above 0 no duty may record. */
  signOutsInProgress: number;
  /** Drivers whose session ended in this process. */
  endedSessions: Set<string>;
  /** The grant that this process has started or confirmed; no revocation concerns it. */
  activeGrant: TrackingGrant | null;
  /** The start of trip tracking that is under way; a start compares it with its own to see if it still counts. */
  pendingStart: Required<GrantFilter> | null;
  /** Grants that must not record any more, by the filter's JSON text. Never emptied. */
  revocations: Map<string, GrantFilter>;
  /** Older fixes come from an earlier start and are ignored. */
  lastNativeStart: number;
  /** Before this, capture sends the watchdog no sign of life. */
  nextHeartbeatAt: number;
  /** The watchdog could not be armed and waits for `retryAt`. */
  armFailure: { subject: string; dutyId: string | undefined; retryAt: number } | null;
  movementState: MovementState | null;
  /** The consent whose safety totals have begun. */
  safetySegmentConsent: string | null;
  /** The driver whose duty the timer watches. */
  dutyTimerSubject: string | null;
  /** The duty that this process is trying to get tracked again. */
  retryingDutyId: string | null;
  /** The duty whose start or restoration this process has noted. */
  restoredDutyId: string | null;
}

export function createTrackingState(loadedAt: number): TrackingState {
  return {
    loadedAt,
    grantGeneration: 0,
    dutyGeneration: 0,
    signOutsInProgress: 0,
    endedSessions: new Set(),
    activeGrant: null,
    pendingStart: null,
    revocations: new Map(),
    lastNativeStart: 0,
    nextHeartbeatAt: 0,
    armFailure: null,
    movementState: null,
    safetySegmentConsent: null,
    dutyTimerSubject: null,
    retryingDutyId: null,
    restoredDutyId: null,
  };
}

/** What all parts of one process of tracking share. */
export interface Runtime {
  deps: TrackingDeps;
  state: TrackingState;
  /**
   * Changes of grant and duty run here, one after another. A step never waits for another step of the chain,
   * nor for what may wait for one: uploads, the crash watch, the sensor report.
   */
  serialize: Chain;
  duty: DutyStore;
  safety: SafetyStore;
  endedWatchdogs: EndedWatchdogs;
  /** What the truck did since the last duty position. */
  intervalMotion: ReturnType<typeof createDutyMotionAccumulator>;
}

/** "orphan": the phone records without a stored grant. */
export type StopMode = "end" | "interruption" | "orphan";

/** The few operations that parts of the runtime call although they are made after them. */
export interface LaterOps extends Pick<TrackingOperations, "flushTripPositions" | "reconcileTrackingState"> {
  /** Stops recording and takes back the consent marker and the watchdog. */
  stopNative(subject?: string, mode?: StopMode): Promise<void>;
  /** Null when it can't be told whether the notice shows. */
  tripServiceNotice(): Promise<boolean | null>;
  /** Stores what the motion sensors have found. */
  saveMotion(grant: TrackingGrant, output: SafetyOutput): Promise<void>;
}
