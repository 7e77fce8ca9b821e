import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { type AppLocale } from "../../i18n/locales";
import { type DutyTraceEntry } from "./duty-trace";
import { type FleetReport } from "./fleet-store";
import { type ServiceNotice, type TrackedTrip, type TrackingGrant } from "./grant";
import { type GpsTrace, type NativeDutyRequest } from "./location-extensions";
import { type SafetyQueueCounts, type SafetyQueueEntry } from "./safety-queue-report";
import { type CrashAnswer } from "./safety-store";
import {
  type CrashRow,
  type QueuedTripEvent,
  type TripSafetyFacts,
  type TripSensorReport,
} from "./safety-views";
import { type SamplingPlan } from "./sampling";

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

export interface DutyStatus {
  active: boolean;
  tracking: boolean;
  noticeRead: boolean;
  deferred?: true;
  /**
   * The last shift was ended by the end of the driver's sign-in or of its time, not by the driver. Also set on a phone
   * that has had no shift of his, such as a spare one taken in mid-trip.
   */
  endedByItself?: true;
  interruptionReason?: DiagnosticReason;
  watchdogUnavailable?: true;
}

/** How a driver's duty is recorded. */
export interface DutyRecording {
  /** Null while the duty isn't tracked. */
  plan: SamplingPlan | null;
  native: NativeDutyRequest;
  /** Positions that wait to be sent. */
  queued: number;
  lastQueuedFixAt: number | null;
}

/** All that the rest of the app may ask of position sharing. */
export interface TrackingOperations {
  /** Starts, keeps or stops recording, as the stored grant and duty demand, and returns what holds now. */
  reconcileTrackingState(subject: string | null): Promise<TrackingStatus>;
  /** The same, for callers who only need the grant. */
  reconcileTripTracking(subject: string | null): Promise<TrackingGrant | null>;
  /** Brings tracking in line with a day's trips that have just arrived. */
  revokeUnavailableServerTrip(subject: string, answer: DriverTrips): Promise<void>;
  /** The trip for which this driver is recorded; null between two trips and while nothing is recorded. */
  recordedTrip(subject: string): Promise<string | null>;
  /** Leads the driver to the phone's location switch. */
  enableTrackingServices(): Promise<void>;
  /** Whether the driver shares by duty, not trip by trip; fails while that can't be told. */
  isDutyPilot(subject: string): Promise<boolean>;
  /** Whether the driver may try out the question that follows a crash. */
  isTestDriver(subject: string): Promise<boolean>;

  startTripTracking(request: TripTrackingRequest): Promise<TripTrackingResult>;
  /** Work that is under way notices this at once; the promise resolves when recording has stopped. */
  stopTripTracking(subject?: string, tripId?: string): Promise<void>;

  /** Starts a duty. `at` is the departure's time if a trip starts the duty, and missing if the driver does. */
  startDriverDuty(subject: string, tripId?: string, at?: number): Promise<void>;
  /** The duty itself goes on and waits for the next trip. */
  finishDriverDutyTrip(subject: string, tripId: string, at?: number): Promise<void>;
  stopDriverDuty(subject?: string): Promise<void>;
  /** Tries at once to get the duty tracked; `interactive` may lead the driver into the phone's settings. */
  retryDriverDuty(subject: string, interactive?: boolean, dutyId?: string): Promise<void>;
  /** Looks whether the duty is really tracked, and mends what can be mended. */
  dutyStatus(subject: string): Promise<DutyStatus>;
  recordDutyNoticeChoice(
    subject: string,
    locale: AppLocale,
    choice: DriverNoticeChoice["choice"],
  ): Promise<void>;
  flushDutyNoticeChoices(subject: string): Promise<void>;

  readDutyRecording(subject: string): Promise<DutyRecording>;
  /** What the phone does for the driver's open duty right now; "unavailable" also without one. */
  readDutyRequest(subject: string): Promise<NativeDutyRequest>;
  readGpsTrace(subject: string): Promise<GpsTrace | null>;
  readFleetDelivery(subject: string): Promise<FleetReport>;
  /** When and why the driver's duties began, were restored and ended, oldest first. */
  readDutyTrace(subject: string): Promise<DutyTraceEntry[]>;

  /** For a sign-out: ends the duty and lets no other begin before `allowDriverDutySession`. */
  endDriverDutySession(subject?: string): Promise<void>;
  allowDriverDutySession(subject: string): Promise<void>;
  sessionAllowsDuty(subject: string): Promise<boolean>;

  /** Sends all that waits. One pass at a time in the whole app: another driver's call gets the running one. */
  flushTripPositions(subject: string): Promise<void>;
  /** One upload at a time for each driver. */
  flushDrivingSafety(subject: string): Promise<void>;

  onCrashChanged(listener: () => void): () => void;
  recentCrashes(subject: string, focused?: string | null): Promise<CrashRow[]>;
  answerCrash(subject: string, crashId: string, answer: CrashAnswer): Promise<void>;
  clearCrashNotice(crashId: string): Promise<void>;
  /** Stores a made-up crash for a test driver; false without a recent precise position or the right to do so. */
  simulateSafety(subject: string, tripId: string): Promise<boolean>;
  readTripSensorReport(subject: string, tripId: string): Promise<TripSensorReport>;
  queuedTripEvents(subject: string, tripId: string, limit: number): Promise<QueuedTripEvent[]>;
  tripSafetySummary(
    subject: string,
    tripId: string,
  ): Promise<{ older: boolean; facts: TripSafetyFacts | null } | null>;
  /** How many safety records wait to be sent, and how many belong to trips that the server doesn't know. */
  safetyQueueCounts(subject: string): Promise<SafetyQueueCounts>;
  /** What waits, grouped by the reason why; `currentTrip` is told apart from the others. */
  readSafetyQueueReport(subject: string, currentTrip: string | null): Promise<SafetyQueueEntry[]>;
}
