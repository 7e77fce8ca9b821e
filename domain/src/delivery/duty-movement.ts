import { displacement, latestLegs, latestLegsAgree, representative } from "./duty-track.ts";
import { type Displacement, type LatestLegs } from "./duty-track.ts";
import { DRIVER_DUTY } from "./duty.ts";
import { angleDifference, distanceMeters } from "./geometry.ts";
import {
  isDirection,
  isLater,
  isUsable,
  isWithin,
  noiseBetween,
  type GpsFix,
  type Place,
} from "./gps-fix.ts";
import { DRIVING_SAFETY } from "./safety.ts";

const { maxGapMs, turnMinKmh } = DRIVING_SAFETY;
const { movingIntervalMs, movingMinKmh, parkedAfterMs } = DRIVER_DUTY;

const MOVING_MIN_MPS = movingMinKmh / 3.6;
const SPEED_ROUNDING_MPS = 0.001;
const MIN_DISPLACEMENT_M = 30;
const RECENT_FIXES = 7;
const CADENCE_POINTS = 5;
const RESTING_LEG_M = 0.5;

export type DutyFix = GpsFix;

export interface DutyMovementReading {
  status: "moving" | "parked" | "unknown";
  /** Time of the first fix since which the truck was not seen moving. */
  stationarySince: number | null;
  /** A speed that proves the movement, be it only on average. */
  cadenceSpeedMps: number | null;
  /** A speed that the latest fixes bear out. */
  speedMps: number | null;
  /** Course over ground, known from the speed on at which turns are measured. */
  headingDeg: number | null;
}

interface DutyTrack {
  recentFixes: Place[];
  /** Places at least one position interval apart: slow driving shows between them. */
  cadencePoints: Place[];
  cadenceMove: Displacement | null;
  lastVerifiedSpeed: { timestamp: number; speedMps: number } | null;
  stationarySince: number | null;
  /** Fixes in a row whose Doppler speed stands out of its error. */
  speedStreak: number;
}

interface Doppler {
  speedMps: number;
  /** Null from a receiver that names no error: then the positions must show the movement as well. */
  errorMps: number | null;
}

type Speeds = Pick<DutyMovementReading, "cadenceSpeedMps" | "speedMps" | "headingDeg">;

const NO_SPEED: Speeds = { cadenceSpeedMps: null, speedMps: null, headingDeg: null };

/**
 * Tells from fixes in the order of time whether a truck moves or is parked. A parked phone's wandering position
 * must not look like driving, nor slow driving like parking: speeds count only where several fixes agree on them.
 * Positions that were stored need a `largestGapMs` of two minutes, since they are up to one minute apart.
 */
export function createDutyMovement(largestGapMs: number = maxGapMs) {
  let lastAt = -Infinity;
  let track = emptyTrack();

  /** Null for a fix that is not later than the last one. */
  function fix(input: DutyFix): DutyMovementReading | null {
    const { timestamp } = input;
    if (!isLater(timestamp, lastAt)) return null;
    if (timestamp - lastAt > largestGapMs) track = emptyTrack();
    lastAt = timestamp;
    if (!isUsable(input)) {
      track = emptyTrack();
      return { status: "unknown", stationarySince: null, ...NO_SPEED };
    }
    followPlace(track, input);
    const legs = latestLegs(track.recentFixes);
    const speeds = readSpeeds(track, legs, input);
    if (speeds.cadenceSpeedMps !== null && isMoving(speeds.cadenceSpeedMps)) {
      track.stationarySince = null;
      const headingDeg = (speeds.speedMps ?? 0) * 3.6 >= turnMinKmh ? speeds.headingDeg : null;
      return { ...speeds, status: "moving", stationarySince: null, headingDeg };
    }
    track.stationarySince ??= timestamp;
    return readStandstill(track, track.stationarySince, legs, input);
  }

  return { fix };
}

function emptyTrack(): DutyTrack {
  return {
    recentFixes: [],
    cadencePoints: [],
    cadenceMove: null,
    lastVerifiedSpeed: null,
    stationarySince: null,
    speedStreak: 0,
  };
}

function followPlace(track: DutyTrack, { timestamp, lat, lng, accuracyM }: Place): void {
  const { recentFixes, cadencePoints } = track;
  keep(recentFixes, { timestamp, lat, lng, accuracyM }, RECENT_FIXES);
  const [p, q, r] = recentFixes.slice(-3);
  const lastPoint = cadencePoints[cadencePoints.length - 1];
  if (!p || !q || !r || (lastPoint && timestamp - lastPoint.timestamp < movingIntervalMs)) return;
  keep(cadencePoints, representative(p, q, r), CADENCE_POINTS);
  track.cadenceMove = displacement(cadencePoints, MIN_DISPLACEMENT_M);
}

function readSpeeds(track: DutyTrack, legs: LatestLegs | null, fix: DutyFix): Speeds {
  const doppler = strongDoppler(fix);
  track.speedStreak = doppler ? track.speedStreak + 1 : 0;
  const bare = doppler?.errorMps === null;
  const bareSpeed = bare && track.speedStreak >= 3 ? doppler.speedMps : null;
  const byPosition = speedsByPosition(track, legs, bareSpeed);

  const trusted = bare ? bareSpeed !== null && byPosition.cadenceSpeedMps !== null : track.speedStreak >= 2;
  if (!doppler || !legs || !trusted || !isVerified(doppler, legs, track.lastVerifiedSpeed)) return byPosition;
  const { speedMps } = doppler;
  track.lastVerifiedSpeed = { timestamp: fix.timestamp, speedMps };
  const headingDeg = courseOverGround(legs, fix.headingDeg) ?? byPosition.headingDeg;
  return { cadenceSpeedMps: speedMps, speedMps, headingDeg };
}

/** The receiver's speed where it stands out of its own error. */
function strongDoppler({ speedMps, speedAccuracyMps: errorMps }: DutyFix): Doppler | null {
  if (!isWithin(speedMps, MOVING_MIN_MPS, Number.MAX_VALUE)) return null;
  if (errorMps == null) return { speedMps, errorMps: null };
  return isWithin(errorMps, 0, MOVING_MIN_MPS) && speedMps > 2 * errorMps ? { speedMps, errorMps } : null;
}

/** Speeds from positions alone: over the last fixes, else over the cadence points. */
function speedsByPosition(track: DutyTrack, legs: LatestLegs | null, bareSpeed: number | null): Speeds {
  const quick = quickMove(track.recentFixes, bareSpeed === null ? MIN_DISPLACEMENT_M : 0);
  const contradicted = bareSpeed !== null && !latestLegsAgree(legs, bareSpeed);
  if (quick && !contradicted && latestLegsAgree(legs, quick.speedMps)) {
    return { cadenceSpeedMps: quick.speedMps, speedMps: quick.speedMps, headingDeg: quick.headingDeg };
  }
  const slow = track.cadenceMove;
  const holds = slow && isMoving(slow.speedMps) && latestLegsAgree(legs, slow.speedMps, slow.headingDeg);
  return holds ? { ...NO_SPEED, cadenceSpeedMps: slow.speedMps } : NO_SPEED;
}

function quickMove(fixes: readonly Place[], minimumM: number): Displacement | null {
  const [a, b, c, d, e, f, g] = fixes;
  if (!a || !b || !c || !d || !e || !f || !g) return null;
  return displacement([representative(a, b, c), representative(c, d, e), representative(e, f, g)], minimumM);
}

/** Whether the way driven bears the receiver's speed out, or at least its change since the last verified one. */
function isVerified(
  doppler: Doppler,
  legs: LatestLegs,
  lastVerified: DutyTrack["lastVerifiedSpeed"],
): boolean {
  const { speedMps, errorMps } = doppler;
  const tolerance = Math.max(0.35, 2 * (errorMps ?? 0.5));
  const legSpeed = legs.last.distance / legs.last.seconds;
  const before = lastVerified?.timestamp === legs.via.timestamp ? lastVerified.speedMps : speedMps;
  if (Math.abs(speedMps - before) <= tolerance) {
    return (
      latestLegsAgree(legs, speedMps) && Math.abs(legSpeed - speedMps) <= Math.max(tolerance, 0.2 * speedMps)
    );
  }
  const share = (legSpeed - before) / (speedMps - before);
  return share >= 0.3 && share <= 1.5 && legs.straight;
}

/** The receiver's heading only vouches for a course too short to stand out of the noise. */
function courseOverGround(
  { from, to, span, courseDeg }: LatestLegs,
  headingDeg: number | null,
): number | null {
  if (span > noiseBetween(from, to)) return courseDeg;
  const vouches = isDirection(headingDeg) && angleDifference(headingDeg, courseDeg) <= 30;
  return vouches ? courseDeg : null;
}

function readStandstill(track: DutyTrack, since: number, legs: LatestLegs | null, fix: DutyFix) {
  const resting = fix.speedMps === 0 && isWithin(fix.speedAccuracyMps, 0, MOVING_MIN_MPS) ? 0 : null;
  const reading = { ...NO_SPEED, stationarySince: since };
  if (fix.timestamp - since >= parkedAfterMs && staysPut(track.cadencePoints)) {
    return { ...reading, status: "parked" as const, cadenceSpeedMps: resting, speedMps: resting };
  }
  const still = legs !== null && Math.max(legs.first.distance, legs.last.distance) < RESTING_LEG_M;
  return { ...reading, status: "unknown" as const, speedMps: still ? resting : null };
}

function staysPut(points: readonly Place[]): boolean {
  const first = points[0];
  return (
    first !== undefined &&
    points.length >= 3 &&
    points.every((point) => distanceMeters(first, point) <= MIN_DISPLACEMENT_M)
  );
}

function isMoving(speedMps: number): boolean {
  return speedMps >= MOVING_MIN_MPS - SPEED_ROUNDING_MPS;
}

function keep<T>(items: T[], item: T, most: number): void {
  items.push(item);
  if (items.length > most) items.shift();
}
