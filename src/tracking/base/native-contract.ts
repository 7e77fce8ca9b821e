import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { type Database, type Statements } from "../../device/database";
import { type LocationUpdateOptions } from "../../device/location";
import { type InterruptionReason, type NativeInterruption } from "../../device/sensor-range-module";
import { type AppLocale } from "../../i18n/locales";
import { type GpsTrace, type NativeDutyRequest } from "./location-extensions";

/** Why the phone's watchdog says that tracking stopped, and what that is called in reports. */
export const diagnosticReason = {
  service_stopped: "service_stopped",
  background_restricted: "background_restricted",
  approximate_location: "approximate_location",
  foreground_notice_missing: "foreground_notice_missing",
  rebooted: "rebooted",
  location_disabled: "location_disabled",
  notification_disabled: "notification_denied",
  permission_revoked: "permission_lost",
  updates_stale: "location_stale",
} as const satisfies Record<InterruptionReason, DiagnosticReason>;

/** The texts of the notification that the watchdog shows by itself, in the driver's language. */
export type WatchdogTexts = Record<"channel" | "title" | InterruptionReason, string>;

export interface WatchdogOrder {
  subject: string;
  consentId: string;
  expiresAt: number;
  tripId: string | null;
  dutyId: string | null;
  locale: AppLocale;
  texts: WatchdogTexts;
}

export type PermissionIssue = Extract<
  DiagnosticReason,
  | "unknown"
  | "approximate_location"
  | "permission_lost"
  | "notification_denied"
  | "foreground_notice_missing"
  | "location_disabled"
>;

export interface PermissionNeeds {
  /** Whether to ask the driver for what is missing, which happens only while the app is in front. */
  mayPrompt: boolean;
  background?: boolean;
  /** Whether an approximate position is not enough. */
  fine?: boolean;
}

/**
 * How long a call may take that changes the watchdog or decides whether to record. Others get a second, but for the
 * question whether the recording's notification shows, which waits longer.
 */
export const watchdogControlTimeoutMs = 3500;

/** The watchdog in the phone. On a phone without one, calls do nothing unless their comment says otherwise. */
export interface WatchdogCalls {
  /** Begins to watch a grant's recording; fails on a phone without a watchdog. */
  armWatchdog(order: WatchdogOrder): Promise<void>;
  /**
   * Checks now, not only at the next regular check, that positions are still being recorded. If they are not, the
   * phone tells the driver why.
   */
  inspectWatchdog(subject: string): Promise<void>;
  /** Ends the watch and its notification, for this driver or, with null, for all. */
  clearWatchdog(subject: string | null): Promise<void>;
  /** Ends the checks because tracking was interrupted. The notification that tells the driver why stays. */
  suspendWatchdog(subject: string): Promise<void>;
  /** Ends all watches but interrupted ones, for a phone that has no grant any more. */
  clearOrphanedWatchdog(): Promise<void>;
  /** Ends the watch over a grant or duty that has ended; fails on a phone without a watchdog. */
  retryEndedWatchdog(subject: string, dutyId: string | null, consentId: string | null): Promise<void>;
  purgeWatchdogEvents(subject: string): Promise<void>;
  /** Tells the watchdog that a precise position has come. */
  watchdogFix(consentId: string, at: number): Promise<void>;
  /** Whether the driver must open the app after a restart of the phone before it may record again. */
  watchdogNeedsForegroundAfterReboot(subject: string, consentId: string): Promise<boolean>;
  /** What the driver is told to be in the way of this duty; null if nothing is. */
  currentWatchdogReason(subject: string, dutyId: string): Promise<InterruptionReason | null>;
  readTrackingInterruption(subject: string): Promise<NativeInterruption | null>;
  acknowledgeTrackingInterruption(subject: string, id: string): Promise<void>;
  /** Returns a function that ends the listening; null on a phone without a watchdog. */
  onTrackingInterrupted(listener: () => void): (() => void) | null;
}

/** Everything that the tracking asks of the phone beyond its location service. */
export interface TrackingNative extends WatchdogCalls {
  /**
   * Returns the call's result, or undefined if the call failed or took too long, which is noted as a field error if
   * `subject` names a driver. A call whose success matters should return true.
   */
  safeWatchdog<Result>(
    subject: string | null,
    call: () => Promise<Result> | Result,
    timeoutMs?: number,
  ): Promise<Result | undefined>;

  trackingPermissions(needs: PermissionNeeds): Promise<boolean>;
  /** The first thing that keeps a duty from being tracked. */
  trackingPermissionIssue(): Promise<PermissionIssue | null>;

  /** Null when the phone can't tell. */
  hasTripServiceNotice(task: string): Promise<boolean | null>;
  batteryState(): { batteryPct: number | null; charging: boolean | null } | null;
  accelerometerMaxG(): Promise<number | null>;

  /**
   * Stores the scope under which the phone keeps the duty's trace, and returns the options that tell the phone; fails
   * when the scope can't be stored.
   */
  prepareGpsTrace(
    db: Statements,
    subject: string,
    dutyId: string,
    expiresAt: number,
  ): Promise<Pick<LocationUpdateOptions, "tarvoDutyTraceScope" | "tarvoDutyTraceExpiresAt">>;
  readGpsTrace(db: Statements, subject: string, now?: number): Promise<GpsTrace | null>;
  forgetGpsTrace(db: Database, subject: string): Promise<void>;
  readNativeDutyRequest(): Promise<NativeDutyRequest>;
}
