import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import {
  createDrivingSafetyDetector,
  type DrivingSafetyDetector,
  type SafetyFix,
  type SafetyOutput,
} from "@tarvo/domain/delivery/safety-detector";
import { type Statements } from "../../device/database";
import { type LaterOps, type Runtime } from "../base/contracts";
import { matches, type TrackingGrant, type GrantFilter } from "../base/grant";
import { isEmptyOutput } from "../base/safety-store";
import { type CrashWatchOps } from "./crash-watch";
import { type SensorReportOps } from "./sensor-report";

const { maxAccuracyM } = DRIVING_SAFETY;
const TEST_CRASH_FIX_AGE_MS = 30_000;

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
  /** Gives what asks the driver about crashes found at the end: to be called once `tx` is committed. */
  finishSafety(tx: Statements, grant: TrackingGrant): Promise<() => void>;
  cancelSafety(filter?: GrantFilter): void;
  /**
   * Crashes that were detected but not stored, because the transaction failed. They are stored first at the
   * grant's next chance; `take` hands them over, and they are kept again if that fails as well.
   */
  keepUnstoredCrashes(grant: TrackingGrant, crashes: SafetyOutput["crashes"]): void;
  takeUnstoredCrashes(grant: TrackingGrant): SafetyOutput["crashes"];
  testCrash(grant: TrackingGrant): SafetyOutput | null;
}

type Needs = Pick<SensorReportOps, "reportSensors"> &
  Pick<CrashWatchOps, "wakeCrash"> &
  Pick<LaterOps, "saveMotion">;

/** Watches the driving for as long as a grant allows it. There is one session at a time, in memory only. */
export function safetySessionOps(rt: Runtime, ops: Needs): SafetySessionOps {
  const { clock } = rt.deps;
  let current: SafetySession | null = null;
  const unstored = new Map<string | undefined, SafetyOutput["crashes"]>();

  const sessionOf = ({ consentId }: TrackingGrant) =>
    current?.grant.consentId === consentId ? current : null;

  function openSession(grant: TrackingGrant): SafetySession {
    current = { grant, detector: createDrivingSafetyDetector(), newestFix: null, reportsSensors: false };
    return current;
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
      const output = sessionOf(grant)?.detector.finish() ?? { events: [], crashes: [], distanceMeters: 0 };
      // They stay here as well: the transaction may still fail, and once it holds, the grant is gone.
      const crashes = [...(unstored.get(grant.consentId) ?? []), ...output.crashes];
      const at = Math.min(clock.now(), grant.expiresAt);
      const ids = await rt.safety.persistOutput(tx, grant, { ...output, crashes }, at, true);
      return () => ids.forEach((id) => void ops.wakeCrash(id, grant.subject));
    },

    cancelSafety: (filter = {}) => {
      if (current && matches(filter, current.grant)) current = null;
    },

    keepUnstoredCrashes: ({ consentId }, crashes) => {
      if (crashes.length > 0) unstored.set(consentId, [...(unstored.get(consentId) ?? []), ...crashes]);
    },
    takeUnstoredCrashes: ({ consentId }) => {
      const crashes = unstored.get(consentId) ?? [];
      unstored.delete(consentId);
      return crashes;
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
