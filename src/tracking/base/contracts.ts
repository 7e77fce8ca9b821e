import { type DiagnosticError } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { type DriverDutyAck, type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { type SafetyAck, type SafetyBatch, type SafetyResponse } from "@tarvo/domain/delivery/safety";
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
import { type TrackingNative } from "./native-contract";
import { type CrashReport } from "./safety-store";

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
  /** Android's API level; null on other systems, where nothing can be tracked. */
  apiLevel: number | null;
  getDb: () => Promise<Database>;
  /** Holds the marker without which no grant records. */
  secureStore: Pick<SecureStorePort, "get" | "set" | "delete">;
  /** Null when nobody is signed in or the phone can't tell in time; a null subject when the person is no driver. */
  storedDriver: () => Promise<{ subject: string | null } | null>;
  /** Sends only while this driver is the stored one. */
  scopedApi: (subject: string) => TrackingApi;
  diagnostics: TrackingDiagnostics;
  /** Turns a time of the phone's clock into the one that the server is told, since that clock may be ahead. */
  recordTime: (phoneTime: number) => number;
  /** Turns a time that the server was told back into one of the phone's clock. */
  phoneTime: (recordTime: number) => number;
  /**
   * The time by which stored records are judged too old. While it is null, the time isn't known and no record is too
   * old.
   */
  ageTime: () => number | null;
  /** Whether the phone's clock has fallen behind; null until the server has told the time. */
  clockIsBehind: () => boolean | null;
  /** The language the driver has chosen, else the phone's. */
  locale: () => Promise<AppLocale>;
  location: LocationPort;
  motionSensors: LoadMotionSensors;
  notifications: NotificationsPort;
  permissions: PermissionsPort;
  settings: SystemSettingsPort;
  native: TrackingNative;
}

/** What all of the runtime shares. */
export interface SharedDeps extends TrackingDeps {
  /**
   * Changes of grant and duty run here, one after another. A step must never wait for a later step, nor for what may
   * wait for one (uploads, the crash watch, the sensor report), since neither would ever end.
   */
  serialize: Chain;
}
