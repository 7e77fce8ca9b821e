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

/** The notice that the watchdog shows by itself, in the driver's language. */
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
  /** May ask the driver, which happens only while the app is in front. */
  mayPrompt: boolean;
  background?: boolean;
  /** An approximate position is not enough. */
  fine?: boolean;
}

/** For calls that change the watchdog or decide whether to record; all others get a second. */
export const watchdogControlTimeoutMs = 3500;

/** The watchdog in the phone. A phone without it does nothing and answers what the comments say. */
export interface WatchdogCalls {
  /** Fails where there is none. */
  armWatchdog(order: WatchdogOrder): Promise<void>;
  /**
   * Checks now, not only at the next regular check, that positions are still being recorded. If they are not, the
   * phone tells the driver why.
   */
  inspectWatchdog(subject: string): Promise<void>;
  /** Tracking has ended, for this driver or for all. */
  clearWatchdog(subject: string | null): Promise<void>;
  /** Tracking was interrupted: the notice stays. */
  suspendWatchdog(subject: string): Promise<void>;
  /** No grant is left that it could belong to. */
  clearOrphanedWatchdog(): Promise<void>;
  /** Fails where there is none; done when it resolves. */
  retryEndedWatchdog(subject: string, dutyId: string | null, consentId: string | null): Promise<void>;
  purgeWatchdogEvents(subject: string): Promise<void>;
  /** A sign of life. */
  watchdogFix(consentId: string, at: number): Promise<void>;
  /** False where there is none. */
  watchdogNeedsForegroundAfterReboot(subject: string, consentId: string): Promise<boolean>;
  /** Null where there is none. */
  currentWatchdogReason(subject: string, dutyId: string): Promise<InterruptionReason | null>;
  readTrackingInterruption(subject: string): Promise<NativeInterruption | null>;
  acknowledgeTrackingInterruption(subject: string, id: string): Promise<void>;
  /** Gives the way to stop listening; null where there is none. */
  onTrackingInterrupted(listener: () => void): (() => void) | null;
}

/** Everything that the tracking asks of the phone beyond its location service. */
export interface TrackingNative extends WatchdogCalls {
  /**
   * The call's result, or undefined when it failed or took too long; for a driver that is noted as a field
   * error. A call whose success matters gives true.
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

  /** Stores the duty's scope and gives the options that name it; fails when it can't be stored. */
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
