import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import { requireOptionalNativeModule } from "expo";

/** Why the watchdog says that tracking stopped. */
export type InterruptionReason =
  | "permission_revoked"
  | "approximate_location"
  | "notification_disabled"
  | "location_disabled"
  | "foreground_notice_missing"
  | "background_restricted"
  | "rebooted"
  | "updates_stale"
  | "service_stopped";

export interface NativeInterruption {
  id: string;
  atMs: number;
  reason: InterruptionReason;
  dutyId: string | null;
  tripId: string | null;
  /** The phone and the app's version at the time of the interruption. */
  device?: Pick<DriverDiagnostic, "os" | "osVersion" | "appVersion" | "model">;
}

export interface BackgroundSettings {
  appBuild?: number;
  batteryExempt?: boolean;
  backgroundRestricted?: boolean;
  powerSaveMode?: boolean;
  /** What the battery saver does to positions: 1 "gps", 2 "all", 3 "foreground", 4 "throttle". */
  locationPowerSaveMode?: number;
  /** From 45 on Android restricts the app. */
  standbyBucket?: number;
  manufacturer?: string;
  brand?: string;
}

/**
 * This app's own module in the phone: it watches over tracking also while the app is dead and knows settings that
 * no library tells. A build may lack it or any of its calls. Calls take effect in the order they were made.
 */
export interface SensorRangeModule {
  /** True only while the notice of the task's service really shows; null when that can't be told. */
  hasTripServiceNotice?(task: string): Promise<boolean | null>;
  batteryState?(): { batteryPct: number | null; charging: boolean | null } | null;
  backgroundSettings?(): BackgroundSettings | null;
  accelerometerMaxG?(): Promise<number | null>;

  /** This call and the next four give true when the screen was shown or the wish was granted. */
  requestBatteryExemption?(): Promise<boolean | null>;
  openBatterySettings?(): Promise<boolean | null>;
  openPowerSettings?(screen: "batterySaver" | "appBattery"): Promise<boolean | null>;
  keepScreenOn?(on: boolean): Promise<boolean | null>;
  /** Takes a `tel:` link. */
  openDialer?(link: string): Promise<boolean | null>;

  /**
   * Begins to watch over tracking: if that stops before `expiresAt`, a notice tells the driver, also after the app
   * has ended or the phone has restarted. The phone doesn't read `locale`, since `texts` are in the driver's language.
   */
  armWatchdog?(
    subject: string,
    consentId: string,
    expiresAt: number,
    tripId: string | null,
    dutyId: string | null,
    locale: string,
    texts: Record<"channel" | "title" | InterruptionReason, string>,
  ): Promise<void>;
  /** Has the watchdog look at once. */
  inspectWatchdog?(subject: string): Promise<void>;
  /**
   * For when tracking has ended, for one driver or for all. If that is only because the clock was set forward, a
   * notice tells the driver that tracking has stopped.
   */
  clearWatchdog?(subject: string | null): Promise<void>;
  /**
   * For when tracking was interrupted: the notice and its reason stay. If no reason was found, it is that the service
   * has stopped.
   */
  suspendWatchdog?(subject: string): Promise<void>;
  /** For when no grant is left to watch. Tracking that was interrupted keeps its notice. */
  clearOrphanedWatchdog?(): Promise<void>;
  /** Cleans up after this duty or consent only, never after a later one; resolves when that is done. */
  retryEndedWatchdog?(subject: string, dutyId: string | null, consentId: string | null): Promise<void>;
  /** Forgets all of the driver's interruptions. */
  purgeWatchdogEvents?(subject: string): Promise<void>;
  /** True from a restart of the phone until the app was in front again. */
  watchdogNeedsForegroundAfterReboot?(subject: string, consentId: string): Promise<boolean | null>;
  currentWatchdogReason?(subject: string, dutyId: string): Promise<InterruptionReason | null>;
  /**
   * Tells the watchdog that the app still takes in fixes; to be called once a minute at most. The phone reads neither
   * argument, since it counts from the call.
   */
  watchdogFix?(consentId: string, at: number): Promise<void>;
  /** The oldest interruption that nobody has acknowledged. */
  readInterruption?(subject: string): Promise<NativeInterruption | null>;
  acknowledgeInterruption?(subject: string, id: string): Promise<void>;
  addListener?(event: "onTrackingInterrupted", listener: () => void): { remove(): void };
}

/** Looks up the module, anew at every use; null on a build without it. */
export type FindSensorRangeModule = () => SensorRangeModule | null;

export const sensorRangeModule: FindSensorRangeModule = () =>
  requireOptionalNativeModule<SensorRangeModule>("TarvoSensorRange");
