import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { type TripSafetySensors } from "@tarvo/domain/delivery/safety";
import { type SafetyFix, type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { type Statements } from "../../device/database";
import { type LocationFix, type LocationUpdateOptions } from "../../device/location";
import { type AppLocale } from "../../i18n/locales";
import { type DutyRecord } from "./duty-record";
import { type CloseCause } from "./duty-trace";
import { type GrantFilter, type ServiceNotice, type TrackedTrip, type TrackingGrant } from "./grant";
import { type NoticeState } from "./notice-state";
import { type CrashAnswer } from "./safety-store";
import {
  type CrashRow,
  type QueuedTripEvent,
  type TripSafetyFacts,
  type TripSensorReport,
} from "./safety-views";

/** What several parts of the runtime ask of the current session and of the phone. */
export interface SharedOperations {
  /** False when the secure store can't be read, too. */
  hasConsentMarker(grant: TrackingGrant): Promise<boolean>;
  clearConsentMarker(): Promise<void>;
  /** Forbids matching grants to record for as long as the process lives. */
  revoke(filter: GrantFilter): void;
  isRevoked(grant: TrackingGrant): boolean;
  sessionAllowsDuty(subject: string, db?: Statements): Promise<boolean>;
  /** Whether the sign-in that is stored on the phone is this driver's. */
  isStoredDriver(subject: string): Promise<boolean>;
  /** Permissions hold and the notice shows. */
  recordingAuthorized(grant: TrackingGrant): Promise<boolean>;
  trackingServicesEnabled(): Promise<boolean>;
  enableTrackingServices(): Promise<void>;
  /** Null when it can't be told whether the notice shows. */
  tripServiceNotice(): Promise<boolean | null>;
  inspectWatchdog(subject: string): Promise<void>;
  /** Forgets how the truck moves and stops the duty's sensors. */
  stopDutyCollection(): void;
  /** Stops recording; grant, marker and watchdog stay. */
  suspendNativeTracking(): Promise<void>;
  stopIfGrantIsMissing(db: Statements): Promise<void>;
  ensureDutySafetySegment(tx: Statements, grant: TrackingGrant): Promise<void>;
  finishTrackingSafety(tx: Statements, grant: TrackingGrant): Promise<void>;
  isTestDriver(subject: string): Promise<boolean>;
  allowDriverDutySession(subject: string): Promise<void>;
}

export interface TrackingStatus {
  servicesEnabled: boolean;
  grant: TrackingGrant | null;
}

export interface TripTrackingRequest extends ServiceNotice {
  subject: string;
  trip: TrackedTrip;
  safetyConsent?: boolean;
  officeWall?: boolean;
}

export type TripTrackingResult = "started" | "unavailable" | "services_off" | "unverified" | "denied";

/** "orphan": the phone records without a stored grant. */
export type StopMode = "end" | "interruption" | "orphan";

export interface GrantOperations {
  startTripTracking(request: TripTrackingRequest): Promise<TripTrackingResult>;
  /** Counts at once for work under way; the result is the stop itself, a step of the chain. */
  stopTripTracking(subject?: string, tripId?: string): Promise<void>;
  reconcileTrackingState(subject: string | null): Promise<TrackingStatus>;
  reconcileTripTracking(subject: string | null): Promise<TrackingGrant | null>;
  stopMatchingGrant(filter: GrantFilter, interruption?: boolean): Promise<void>;
  stopNative(subject?: string, mode?: StopMode): Promise<void>;
  armTrackingWatchdog(grant: TrackingGrant, expiresAt?: number): Promise<void>;
  disarmTrackingWatchdog(subject?: string, mode?: StopMode): Promise<void>;
  scheduleExpiry(grant: TrackingGrant): void;
  cancelExpiry(): void;
  nativeOptions(grant: TrackingGrant): Promise<LocationUpdateOptions>;
  /** True once the notice shows; what it has started stays on when it gives false. */
  registerAndConfirm(grant: TrackingGrant, allowed: () => boolean): Promise<boolean>;
  /** Whether a trip's grant may record; null while the driver's cohort is unknown. */
  legacyLocationAllowed(
    db: Statements,
    grant: TrackingGrant,
    receipt?: string | null,
  ): Promise<boolean | null>;
  rememberCohort(subject: string, pilot: boolean): Promise<void>;
}

export interface CaptureOperations {
  capture(locations: readonly LocationFix[]): Promise<void>;
  /** Writes nothing more once `dutyGeneration` differs from `generation`. */
  recordDutyFixes(
    tx: Statements,
    duty: DutyRecord,
    grant: TrackingGrant,
    fixes: readonly LocationFix[],
    generation: number,
  ): Promise<void>;
  dutySensors(dutyId: string, parked: boolean, onTrip: boolean, until: number): Promise<void>;
  stopDutySensors(): void;
  dutyBattery(): { batteryPct: number | null; charging: boolean | null };
}

export interface UploadOperations {
  /** One pass at a time in the whole app: another driver's call gets the running one. */
  flushTripPositions(subject: string): Promise<void>;
  pruneTripPositions(): Promise<void>;
  /** True when the server took a whole batch. With a signal it leaves at once. */
  sendDutyBatch(subject: string, signal?: AbortSignal): Promise<boolean>;
  /** Tries for a few seconds to tell the server that the duty has ended; never fails. */
  flushDutyEnd(subject: string): Promise<void>;
}

export interface DutyStatus {
  active: boolean;
  tracking: boolean;
  noticeRead: boolean;
  deferred?: true;
  interruptionReason?: DiagnosticReason;
  watchdogUnavailable?: true;
}

export interface DutyOperations {
  /** Brings tracking in line with a day's trips that have just arrived. */
  revokeUnavailableServerTrip(subject: string, answer: DriverTrips): Promise<void>;

  /** Keeps the duty tracked or closes it; `permitted` replaces the look at the permissions. */
  reconcileDuty(duty: DutyRecord, subject: string | null, permitted?: boolean): Promise<TrackingGrant | null>;
  /** `within` joins the closing transaction. */
  closeDuty(
    duty: DutyRecord,
    cause?: CloseCause,
    at?: number,
    within?: (tx: Statements) => Promise<void>,
  ): Promise<void>;
  /** Notes that the duty is no longer tracked and, unless told to leave it, stops what records for it. */
  switchDutyOff(duty: DutyRecord, stop: "end" | "interruption" | "leave"): Promise<void>;
  /** Has the duty looked at again when its next try is due, at the latest at its deadline. */
  scheduleDuty(duty: DutyRecord): void;
  cancelDutyTimer(): void;
  /** When tracking may be started anew; 0 when nothing has to wait. */
  dutyRetryAt(duty: DutyRecord): number;
  /** Whether a duty that ran under an earlier notice may go on until the current one is answered. */
  continuingEarlierDuty(duty: DutyRecord, grant: TrackingGrant | null, notice: NoticeState): Promise<boolean>;

  isDutyPilot(subject: string): Promise<boolean>;
  /** By hand without a time; with the departure's time when a trip starts it. */
  startDriverDuty(subject: string, tripId?: string, at?: number): Promise<void>;
  stopDriverDuty(subject?: string): Promise<void>;
  finishDriverDutyTrip(subject: string, tripId: string, at?: number): Promise<void>;
  endDriverDutySession(subject?: string): Promise<void>;
  retryDriverDuty(subject: string, interactive?: boolean, dutyId?: string): Promise<void>;
  dutyStatus(subject: string): Promise<DutyStatus>;

  recordDutyNoticeChoice(
    subject: string,
    locale: AppLocale,
    choice: DriverNoticeChoice["choice"],
  ): Promise<void>;
  flushDutyNoticeChoices(subject: string): Promise<void>;
}

export interface SafetySessionOperations {
  activateSafety(grant: TrackingGrant): void;
  captureSafetyFix(grant: TrackingGrant, fix: SafetyFix): SafetyOutput | null;
  dutySafetyFrame(at: number, totalG: number, userAccelerationG: number | null): void;
  finishSafety(tx: Statements, grant: TrackingGrant): Promise<void>;
  cancelSafety(filter?: GrantFilter): void;
  /**
   * Crashes that were detected but not stored, because the transaction failed. They are stored first at the
   * grant's next chance; `take` hands them over, and they are kept again if that fails as well.
   */
  keepUnstoredCrashes(grant: TrackingGrant, crashes: SafetyOutput["crashes"]): void;
  takeUnstoredCrashes(grant: TrackingGrant): SafetyOutput["crashes"];
  testCrash(grant: TrackingGrant): SafetyOutput | null;
  requestSafetyPermissions(): Promise<boolean>;
  announceCrash(crashId: string): Promise<void>;
  onCrashChanged(listener: () => void): () => void;
  clearCrashNotice(crashId: string): Promise<void>;
}

export interface SafetyOperations extends SafetySessionOperations {
  /** One upload at a time for each driver. */
  flushDrivingSafety(subject: string): Promise<void>;
  /** Lives as long as a crash of the driver waits for an answer. */
  watchCrashDeadline(subject: string, lookAgain?: boolean): Promise<void>;
  wakeCrash(crashId: string, subject: string | null): Promise<void>;
  reportSensors(grant: TrackingGrant): Promise<boolean>;
  readSafetyCapabilities(): Promise<TripSafetySensors>;
  saveMotion(grant: TrackingGrant, output: SafetyOutput): Promise<void>;
  simulateSafety(subject: string, tripId: string): Promise<boolean>;

  answerCrash(subject: string, crashId: string, answer: CrashAnswer): Promise<void>;
  recentCrashes(subject: string, focused?: string | null): Promise<CrashRow[]>;
  readTripSensorReport(subject: string, tripId: string): Promise<TripSensorReport>;
  queuedTripEvents(subject: string, tripId: string, limit: number): Promise<QueuedTripEvent[]>;
  tripSafetySummary(
    subject: string,
    tripId: string,
  ): Promise<{ older: boolean; facts: TripSafetyFacts | null } | null>;
  /** Records that wait to be sent, and those of trips that the server doesn't know. */
  safetyQueueCounts(subject: string): Promise<{ waiting: number; held: number }>;
}

export type TrackingOperations = SharedOperations &
  GrantOperations &
  CaptureOperations &
  UploadOperations &
  DutyOperations &
  SafetyOperations;
