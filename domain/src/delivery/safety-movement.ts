import { course, distanceMeters } from "./geometry.ts";
import { noiseBetween, secondsBetween } from "./gps-fix.ts";
import { type Track, type TrackedFix } from "./safety-track.ts";
import { DRIVING_SAFETY } from "./safety.ts";

const { courseBaselineMs, movementDirectness, movementMinMps, movementSteps, trajectoryWindowMs } =
  DRIVING_SAFETY;

/** How many fixes prove a movement when neither a measured speed nor a single leg stands out. */
const FIXES_WITHOUT_SPEED = 7;
const LONGEST_LEG_SHARE = 0.55;
const RECKONING_TOLERANCE = 0.2;

export interface Leg {
  distance: number;
  /** The distance that the speeds at both ends predict. */
  expected: number;
  /** Whether the distance fits the measured speed, as far as the noise of the positions allows. */
  agrees: boolean;
}

export function legBetween(from: TrackedFix, to: TrackedFix): Leg {
  const seconds = secondsBetween(from, to);
  const distance = distanceMeters(from, to);
  const speed = to.measuredMps ?? distance / seconds;
  const expected = (((from.speed ?? speed) + speed) * seconds) / 2;
  const tolerance = Math.max(noiseBetween(from, to), 0.5 * expected);
  return {
    distance,
    expected,
    agrees: to.measuredMps === null || Math.abs(distance - expected) <= tolerance,
  };
}

/** Whether a measured leg is between half and one and a half times as long as its speeds say. */
export function matchesSpeed(distance: number, expected: number): boolean {
  return distance >= 0.5 * expected && distance <= 1.5 * expected;
}

/** Whether the fixes, oldest first, show a vehicle on its way and not a phone whose position wanders. */
export function confirmsMovement(fixes: readonly TrackedFix[]): boolean {
  const first = fixes[0];
  const last = fixes[fixes.length - 1];
  if (!first || !last || fixes.length <= movementSteps) return false;
  const span = distanceMeters(first, last);
  const noise = noiseBetween(first, last);
  if (span <= noise || span / secondsBetween(first, last) < movementMinMps) return false;

  const path = measurePath(fixes);
  if (path.bySpeed > 0 && !matchesSpeed(path.measured, path.bySpeed)) return false;
  const standsOut =
    path.fast || path.longestLeg > noise || (fixes.length >= FIXES_WITHOUT_SPEED && span > 2 * noise);
  return (
    standsOut && span >= movementDirectness * path.length && path.longestLeg < LONGEST_LEG_SHARE * path.length
  );
}

/** Whether speeds and headings of the last seconds lead to where the fix lies. */
export function trajectoryAgrees({ history, segmentStart }: Track, fix: TrackedFix): boolean {
  const from = Math.max(segmentStart, fix.timestamp - trajectoryWindowMs);
  let next = fix;
  let east = 0;
  let north = 0;
  for (let index = history.length - 1; index >= 0; index--) {
    const entry = history[index]!;
    if (entry.timestamp < from) return false;
    if (next.headingDeg === null || next.speed === null) return false;
    const step = ((entry.speed + next.speed) / 2) * secondsBetween(entry, next);
    const heading = (next.headingDeg * Math.PI) / 180;
    east += step * Math.sin(heading);
    north += step * Math.cos(heading);
    if (fix.timestamp - entry.timestamp >= courseBaselineMs) {
      const distance = distanceMeters(entry, fix);
      const bearing = (course(entry, fix) * Math.PI) / 180;
      const miss = Math.hypot(east - distance * Math.sin(bearing), north - distance * Math.cos(bearing));
      if (miss <= noiseBetween(entry, fix) + RECKONING_TOLERANCE * Math.hypot(east, north)) return true;
    }
    next = entry;
  }
  return false;
}

function measurePath(fixes: readonly TrackedFix[]) {
  const path = { length: 0, longestLeg: 0, measured: 0, bySpeed: 0, fast: false };
  for (let index = 1; index < fixes.length; index++) {
    const from = fixes[index - 1]!;
    const to = fixes[index]!;
    const leg = distanceMeters(from, to);
    path.length += leg;
    path.longestLeg = Math.max(path.longestLeg, leg);
    if (to.measuredMps === null) continue;
    path.measured += leg;
    path.bySpeed += ((to.measuredMps + (from.measuredMps ?? to.measuredMps)) / 2) * secondsBetween(from, to);
    path.fast ||= to.measuredMps >= movementMinMps;
  }
  return path;
}
