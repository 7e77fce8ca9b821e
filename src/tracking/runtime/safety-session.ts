import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import {
  createDrivingSafetyDetector,
  type DrivingSafetyDetector,
  type SafetyFix,
  type SafetyOutput,
} from "@tarvo/domain/delivery/safety-detector";
import { type Statements } from "../../device/database";
import { matches, type TrackingGrant, type GrantFilter } from "../base/grant";
import { isEmptyOutput } from "../base/safety-store";
import { type CrashWatchOps } from "./crash-watch";
import { type LaterOps, type Runtime } from "./runtime";
import { type SensorReportOps } from "./sensor-report";

const { maxAccuracyM } = DRIVING_SAFETY;
const TEST_CRASH_FIX_AGE_MS = 30_000;
const NOTHING: SafetyOutput = { events: [], crashes: [], distanceMeters: 0 };

interface SafetySession {
  grant: TrackingGrant;
  detector: DrivingSafetyDetector;
  /** The latest one that is good enough to place a crash. */
  newestFix: SafetyFix | null;
  /** The trip's sensor report is made or being made. */
  reportsSensors: boolean;
}

export interface SafetySessionOps {
  activateSafety(grant: TrackingGrant): void;
  captureSafetyFix(grant: TrackingGrant, fix: SafetyFix): SafetyOutput | null;
  dutySafetyFrame(at: number, totalG: number, userAccelerationG: number | null): void;
  /** Gives what is to be called once `tx` is committed: it asks the driver about crashes found at the end. */
  finishSafety(tx: Statements, grant: TrackingGrant): Promise<() => void>;
  cancelSafety(filter?: GrantFilter): void;
  /**
   * What was found on the grant's trip but isn't stored yet: the way driven waits for something else to be written,
   * all the rest for a full disk. `take` hands it over, to be kept again unless it is stored then.
   */
  keepUnstored(grant: TrackingGrant, found: SafetyOutput): void;
  takeUnstored(grant: TrackingGrant): SafetyOutput;
  testCrash(grant: TrackingGrant): SafetyOutput | null;
}

type Needs = Pick<SensorReportOps, "reportSensors"> &
  Pick<CrashWatchOps, "wakeCrash"> &
  Pick<LaterOps, "saveMotion">;

/** Watches the driving for as long as a grant allows it. There is one session at a time, in memory only. */
export function safetySessionOps(rt: Runtime, ops: Needs): SafetySessionOps {
  const { clock } = rt.deps;
  let current: SafetySession | null = null;
  /** By driver and trip, since a drive may go on under a new grant. */
  const unstored = new Map<string, SafetyOutput>();

  const sessionOf = ({ consentId }: TrackingGrant) =>
    current?.grant.consentId === consentId ? current : null;

  function openSession(grant: TrackingGrant): SafetySession {
    current = { grant, detector: createDrivingSafetyDetector(), newestFix: null, reportsSensors: false };
    return current;
  }

  function keepUnstored(grant: TrackingGrant, found: SafetyOutput): void {
    const before = unstored.get(driveOf(grant)) ?? NOTHING;
    unstored.set(driveOf(grant), {
      events: [...before.events, ...found.events],
      crashes: [...before.crashes, ...found.crashes],
      distanceMeters: before.distanceMeters + found.distanceMeters,
    });
  }

  /** Tries again at the next activation if the report could not be made. */
  async function reportSensors(session: SafetySession): Promise<void> {
    session.reportsSensors = true;
    session.reportsSensors = await ops.reportSensors(session.grant).catch(() => false);
  }

  return {
    activateSafety: (grant) => {
      if (grant.safetyVersion !== 1) return;
      const session = sessionOf(grant) ?? openSession(grant);
      if (!session.reportsSensors) void reportSensors(session);
    },

    captureSafetyFix: (grant, fix) => {
      const session = sessionOf(grant);
      const { timestamp, accuracyM } = fix;
      const counts = timestamp >= grant.optedInAt && timestamp < grant.expiresAt && timestamp <= clock.now();
      if (!session || !counts) return null;
      if (accuracyM !== null && accuracyM >= 0 && accuracyM <= maxAccuracyM) session.newestFix = fix;
      return session.detector.fix(fix);
    },

    dutySafetyFrame: (timestamp, magnitudeG, userAccelerationG) => {
      if (current?.grant.dutyId === undefined) return;
      const { grant, detector } = current;
      const now = clock.now();
      // Given later than now, the grant dates from before the clock was set back.
      const isEarly = timestamp < grant.optedInAt && grant.optedInAt <= now;
      if (isEarly || Math.max(timestamp, now) >= grant.expiresAt) return;
      const output = detector.motion({ timestamp, magnitudeG, userAccelerationG });
      if (isEmptyOutput(output)) return;
      ops.saveMotion(grant, output).catch(() => undefined);
    },

    finishSafety: async (tx, grant) => {
      if (grant.safetyVersion !== 1) return () => {};
      keepUnstored(grant, sessionOf(grant)?.detector.finish() ?? NOTHING);
      const found = unstored.get(driveOf(grant)) ?? NOTHING;
      const at = Math.min(clock.now(), grant.expiresAt);
      const ids = await rt.safety.persistOutput(tx, grant, found, at, true);
      return () => {
        unstored.delete(driveOf(grant));
        for (const id of ids) void ops.wakeCrash(id, grant.subject);
      };
    },

    cancelSafety: (filter = {}) => {
      if (current && matches(filter, current.grant)) current = null;
    },

    keepUnstored,
    takeUnstored: (grant) => {
      const found = unstored.get(driveOf(grant)) ?? NOTHING;
      unstored.delete(driveOf(grant));
      return found;
    },

    testCrash: (grant) => {
      const now = clock.now();
      const fix = sessionOf(grant)?.newestFix;
      const isFresh = fix && now - fix.timestamp <= TEST_CRASH_FIX_AGE_MS;
      if (!isFresh || grant.safetyVersion !== 1 || now >= grant.expiresAt) return null;
      const crash: SafetyOutput["crashes"][number] = {
        recordedAt: new Date(now).toISOString(),
        lat: fix.lat,
        lng: fix.lng,
        speedBeforeKmh: 25,
        peakG: 4,
        source: "gps+motion",
      };
      return { events: [], crashes: [crash], distanceMeters: 0 };
    },
  };
}

const driveOf = ({ subject, tripId }: TrackingGrant) => `${subject} ${tripId}`;
