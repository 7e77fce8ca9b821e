import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import {
  createDrivingSafetyDetector,
  type DrivingSafetyDetector,
  type SafetyFix,
  type SafetyOutput,
} from "@tarvo/domain/delivery/safety-detector";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { type LocationFix } from "../../../device/location";
import { type SharedDeps } from "../../base/contracts";
import { safetyFixFromLocation } from "../../base/fixes";
import { type GrantFilter, matches, type TrackingGrant } from "../../base/grant";
import { isEmptyOutput, openSafetySegment, type SafetyStore } from "../../base/safety-store";
import { type CrashWatch } from "./crash-watch";

const { maxAccuracyM } = DRIVING_SAFETY;
const TEST_CRASH_FIX_AGE_MS = 30_000;
const NOTHING: SafetyOutput = { events: [], crashes: [], distanceMeters: 0 };

interface Session {
  grant: TrackingGrant;
  detector: DrivingSafetyDetector;
  /** The latest position that is precise enough to place a crash. */
  newestFix: SafetyFix | null;
  /** Whether the trip's sensor report is made or being made. */
  reportsSensors: boolean;
}

type Hear = (grant: TrackingGrant, found: SafetyOutput) => Promise<void>;

export type Drive = ReturnType<typeof createDrive>;

/** Watches the driving for as long as a grant allows it. There is one session at a time, in memory only. */
export function createDrive(
  { clock, getDb }: SharedDeps,
  store: SafetyStore,
  crashWatch: CrashWatch,
  reportSensors: (grant: TrackingGrant) => Promise<boolean>,
) {
  let current: Session | null = null;
  /** What was found but isn't stored yet, by driver and trip, since a drive may go on under a new grant. */
  const unstored = new Map<string, SafetyOutput>();
  /** The consent whose segment is known to be stored. */
  let segmentConsent: string | null = null;
  let tellOfMotion: Hear = async () => {};

  const sessionOf = ({ consentId }: TrackingGrant) =>
    current?.grant.consentId === consentId ? current : null;

  function openSession(grant: TrackingGrant): Session {
    current = { grant, detector: createDrivingSafetyDetector(), newestFix: null, reportsSensors: false };
    return current;
  }

  function activate(grant: TrackingGrant): void {
    if (grant.safetyVersion !== 1) return;
    const session = sessionOf(grant) ?? openSession(grant);
    if (!session.reportsSensors) void report(session);
  }

  /** Tries again at the next activation if the report could not be made. */
  async function report(session: Session): Promise<void> {
    session.reportsSensors = true;
    session.reportsSensors = await reportSensors(session.grant).catch(fallBackTo(false));
  }

  /**
   * Keeps what was found on the grant's trip until it can be stored: metres are written only together with something
   * else, and on a full disk nothing can be written.
   */
  function keepUnstored(grant: TrackingGrant, found: SafetyOutput): void {
    const before = unstored.get(driveOf(grant)) ?? NOTHING;
    unstored.set(driveOf(grant), {
      events: [...before.events, ...found.events],
      crashes: [...before.crashes, ...found.crashes],
      distanceMeters: before.distanceMeters + found.distanceMeters,
    });
  }

  /** Hands over what is kept. The caller stores it, or keeps it again if that fails. */
  function takeUnstored(grant: TrackingGrant): SafetyOutput {
    const found = unstored.get(driveOf(grant)) ?? NOTHING;
    unstored.delete(driveOf(grant));
    return found;
  }

  /** Begins the trip's segment, in which distance, harsh moments and speeding add up. */
  async function openSegment(tx: Statements, grant: TrackingGrant, at: number): Promise<void> {
    const { dutyId, safetyVersion, consentId } = grant;
    if (dutyId === undefined || safetyVersion !== 1 || consentId === segmentConsent) return;
    await openSafetySegment(tx, grant, at);
  }

  /**
   * Stores what positions since `since` show of the drive, in one transaction with what `storePositions` writes.
   * `storePositions` returns whether it has written anything.
   */
  async function record(
    grant: TrackingGrant,
    fixes: readonly LocationFix[],
    since: number,
    storePositions: (tx: Statements) => Promise<boolean>,
  ): Promise<{ crashIds: string[]; hasEvents: boolean }> {
    activate(grant);
    const at = follow(grant, fixes, since);
    const found = takeUnstored(grant);
    let crashIds: string[] | null = null;
    try {
      const db = await getDb();
      crashIds = await db.exclusive(async (tx) => {
        await openSegment(tx, grant, since);
        const hasWritten = await storePositions(tx);
        // Metres alone aren't written, since the phone would then write to its flash every second.
        const isDue = hasWritten || found.events.length > 0 || found.crashes.length > 0;
        return isDue && !isEmptyOutput(found) ? store.persistOutput(tx, grant, found, at) : null;
      });
    } finally {
      if (!crashIds) keepUnstored(grant, found);
    }
    segmentConsent = grant.consentId ?? null;
    return { crashIds: crashIds ?? [], hasEvents: found.events.length > 0 };
  }

  /** Keeps what a batch of positions shows, and returns the time of its last position, or now if none counts. */
  function follow(grant: TrackingGrant, fixes: readonly LocationFix[], since: number): number {
    let at = clock.now();
    const recent = fixes.filter(({ timestamp }) => timestamp >= since);
    for (const location of recent.sort((one, other) => one.timestamp - other.timestamp)) {
      const session = sessionOf(grant);
      const fix = safetyFixFromLocation(location);
      const { timestamp, accuracyM } = fix;
      if (!session || timestamp >= grant.expiresAt || timestamp > clock.now()) continue;
      if (accuracyM !== null && accuracyM >= 0 && accuracyM <= maxAccuracyM) session.newestFix = fix;
      keepUnstored(grant, session.detector.fix(fix));
      at = timestamp;
    }
    return at;
  }

  return {
    activate,
    record,
    openSegment,
    keepUnstored,
    takeUnstored,

    cancel: (filter: GrantFilter = {}) => {
      if (current && matches(filter, current.grant)) current = null;
    },

    /** Looks at one frame of the accelerometer. */
    motion: (timestamp: number, magnitudeG: number, userAccelerationG: number | null) => {
      if (current?.grant.dutyId === undefined) return;
      const { grant, detector } = current;
      const now = clock.now();
      // A grant from the future was given before the clock was set back, so its beginning says nothing.
      const isEarly = timestamp < grant.optedInAt && grant.optedInAt <= now;
      if (isEarly || Math.max(timestamp, now) >= grant.expiresAt) return;
      const found = detector.motion({ timestamp, magnitudeG, userAccelerationG });
      if (!isEmptyOutput(found)) tellOfMotion(grant, found).catch(ignore);
    },
    /** Has `listener` store what frames of the motion sensors show, since that isn't kept here. */
    onMotionFound: (listener: Hear) => void (tellOfMotion = listener),

    /**
     * Closes the trip's segment. Returns a function to be called once `tx` is committed, which asks the driver about
     * new crashes.
     */
    finish: async (tx: Statements, grant: TrackingGrant): Promise<() => void> => {
      if (grant.safetyVersion !== 1 || !(await hasSegment(tx, grant))) return () => {};
      keepUnstored(grant, sessionOf(grant)?.detector.finish() ?? NOTHING);
      const found = unstored.get(driveOf(grant)) ?? NOTHING;
      const at = Math.min(clock.now(), grant.expiresAt);
      const crashIds = await store.persistOutput(tx, grant, found, at, true);
      return () => {
        unstored.delete(driveOf(grant));
        for (const id of crashIds) void crashWatch.askAbout(id, grant.subject);
      };
    },

    /** What a crash at this moment would look like; null without a good position to place it. */
    testCrash: (grant: TrackingGrant): SafetyOutput | null => {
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

async function hasSegment(tx: Statements, { subject, tripId }: TrackingGrant): Promise<boolean> {
  const segment = await tx.first(
    "SELECT 1 FROM driver_safety_verified_summary WHERE subject = ? AND trip = ?",
    [subject, tripId],
  );
  return segment !== null;
}
