import { angleDifference, course, distanceMeters, turnBetween } from "./geometry.ts";
import { hasMoved, noiseBetween, secondsBetween } from "./gps-fix.ts";
import { fixBefore, kmh, newest, type FollowedFix, type Track } from "./safety-track.ts";
import { DRIVING_SAFETY } from "./safety.ts";

const { brakingHoldToleranceMs, courseBaselineMs, trajectoryWindowMs, turnMinKmh, turnMps2 } = DRIVING_SAFETY;

/** Shortest time over which a turn shows: two steps of a phone often take a little less than two seconds. */
const SHORTEST_CURVE_MS = courseBaselineMs - brakingHoldToleranceMs;
const JITTER_WINDOW_MS = 6000;
const JITTER_FACTOR = 3;
const SETTLED_DEG = 12;
const SETTLED_COURSE_DEG = 18;
const START_COURSE_DEG = 20;

type DirectedFix = FollowedFix & { headingDeg: number };

export interface Turn {
  start: DirectedFix;
  /** 1 is clockwise, -1 the other way. */
  direction: number;
  steps: number;
  oneWay: boolean;
  /** Whether the positions have bent the same way as the headings. */
  displaced: boolean;
  /** Mean speed times mean turning rate over the sharpest stretch: one wrong heading hardly moves it. */
  trajectoryPeak: number;
}

/** Lateral acceleration between two fixes; 0 where a heading is missing or the speed too low for one. */
export function lateralMps2(from: FollowedFix, to: FollowedFix): number {
  if (!hasHeading(from) || !hasHeading(to) || Math.min(kmh(from), kmh(to)) < turnMinKmh) return 0;
  const radians = (angleDifference(from.headingDeg, to.headingDeg) * Math.PI) / 180;
  return (to.speed * radians) / secondsBetween(from, to);
}

/** Takes the newest step into the open turn, or begins one with it. */
export function followTurn(open: Turn | undefined, track: Track, from: FollowedFix, to: FollowedFix) {
  if (!hasHeading(from) || !hasHeading(to)) return open;
  const direction = Math.sign(turnBetween(from.headingDeg, to.headingDeg));
  const turn = open ?? beginTurn(from, direction);
  turn.steps += 1;
  turn.oneWay &&= direction === turn.direction;
  if (turn.steps > 1) followTrajectory(turn, track, to);
  return turn;
}

/** The lateral acceleration to report, or null for a turn that was not harsh or that the track does not bear out. */
export function provenTurnPeak(turn: Turn, track: Track, end: number): number | null {
  if (!turn.oneWay || !(turn.displaced || hasSettled(turn, track, end))) return null;
  const peak = turn.steps > 1 ? turn.trajectoryPeak : singleStepPeak(turn, track, end);
  return peak < turnMps2 ? null : peak;
}

function beginTurn(start: DirectedFix, direction: number): Turn {
  return { start, direction, steps: 0, oneWay: true, displaced: false, trajectoryPeak: 0 };
}

function followTrajectory(turn: Turn, track: Track, to: DirectedFix): void {
  const since = Math.max(turn.start.timestamp, to.timestamp - trajectoryWindowMs);
  const stretch = directedFixes(track, since, to.timestamp);
  const first = stretch[0];
  if (!first || to.timestamp - first.timestamp < SHORTEST_CURVE_MS) return;
  turn.trajectoryPeak = Math.max(turn.trajectoryPeak, meanLateralMps2(stretch));
  turn.displaced ||= turnDisplacement(turn, track, to, to.headingDeg);
}

/**
 * The peak of a turn of one step, measured together with the step before, since phones may repeat a heading for a
 * second and make up for it in the next.
 */
function singleStepPeak({ start }: Turn, track: Track, end: number): number {
  const before = fixBefore(start, track);
  return before ? meanLateralMps2(directedFixes(track, before.timestamp, end)) : 0;
}

function directedFixes({ history }: Track, from: number, to: number): DirectedFix[] {
  return history.filter((fix) => fix.timestamp >= from && fix.timestamp <= to).filter(hasHeading);
}

/** Mean speed times mean turning rate. */
function meanLateralMps2(stretch: readonly DirectedFix[]): number {
  let seconds = 0;
  let turned = 0;
  let travelled = 0;
  stretch.slice(1).forEach((fix, index) => {
    const before = stretch[index]!;
    const step = secondsBetween(before, fix);
    seconds += step;
    turned += turnBetween(before.headingDeg, fix.headingDeg);
    travelled += ((before.speed + fix.speed) / 2) * step;
  });
  return ((travelled / seconds) * ((Math.abs(turned) * Math.PI) / 180)) / seconds;
}

/** Whether the vehicle went on in the new direction after the turn. */
function hasSettled(turn: Turn, track: Track, endedAt: number): boolean {
  const last = newest(track.history, () => true);
  const end = newest(track.history, (fix) => fix.timestamp === endedAt);
  if (!last || !end || last.timestamp <= endedAt || !hasHeading(last) || !hasHeading(end)) return false;
  const turned = angleDifference(turn.start.headingDeg, end.headingDeg);
  return (
    turned > JITTER_FACTOR * headingJitter(turn, track) &&
    angleDifference(last.headingDeg, end.headingDeg) < Math.min(SETTLED_DEG, turned / 3) &&
    turnDisplacement(turn, track, last, end.headingDeg) &&
    angleDifference(course(turn.start, last), end.headingDeg) < SETTLED_COURSE_DEG
  );
}

/** The median change of heading between fixes shortly before the turn. */
function headingJitter({ start }: Turn, { history, segmentStart }: Track): number {
  const since = Math.max(segmentStart, start.timestamp - JITTER_WINDOW_MS);
  const before = history.filter((fix) => fix.timestamp >= since && fix.timestamp <= start.timestamp);
  const changes = before.slice(1).flatMap((fix, index) => {
    const previous = before[index]!;
    return hasHeading(previous) && hasHeading(fix)
      ? [angleDifference(previous.headingDeg, fix.headingDeg)]
      : [];
  });
  changes.sort((a, b) => a - b);
  return changes[Math.floor(changes.length / 2)] ?? 0;
}

/**
 * Whether the positions bend from the start of the turn to `last` the way the headings say: against the heading
 * at the start, which may err, and against the course that led there.
 */
function turnDisplacement(turn: Turn, { history }: Track, last: FollowedFix, headingDeg: number): boolean {
  const { start } = turn;
  if (last.timestamp - start.timestamp < SHORTEST_CURVE_MS || !hasMoved(start, last)) return false;
  const chord = course(start, last);
  const total = angleDifference(start.headingDeg, headingDeg);
  const bendsFrom = (directionDeg: number) => {
    const bend = turnBetween(directionDeg, chord);
    return Math.sign(bend) === turn.direction && Math.abs(bend) >= total / 4;
  };
  if (!bendsFrom(start.headingDeg)) return false;

  const latest = start.timestamp - courseBaselineMs;
  const before = newest(
    history,
    (fix) => fix.measuredMps !== null && fix.timestamp <= latest && hasMoved(fix, start),
  );
  if (!before) return true;
  const approach = course(before, start);
  const error = (Math.asin(noiseBetween(before, start) / distanceMeters(before, start)) * 180) / Math.PI;
  return angleDifference(approach, start.headingDeg) <= START_COURSE_DEG + error && bendsFrom(approach);
}

function hasHeading(fix: FollowedFix): fix is DirectedFix {
  return fix.headingDeg !== null;
}
