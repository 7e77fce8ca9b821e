/*
 * Turns a stream of GPS fixes and one of motion frames into driven distance, driving events and
 * crashes. Each usable fix either continues a confirmed movement or joins the candidates for a new
 * one; once these are confirmed, they are replayed as if they had counted from the start. Both
 * ways lead through `observe`, which adds distance and extends the track that event and crash
 * detection share. Whatever breaks the movement closes open events first, so that they land in the
 * output of the call that broke it. Frames bypass the movement logic.
 */
import { distanceMeters } from "./geometry.ts";
import { isLater, isUsable, type GpsFix } from "./gps-fix.ts";
import { createCrashWatch, type DetectedCrash } from "./safety-crashes.ts";
import { createDrivingEvents, type DetectedEvent } from "./safety-events.ts";
import { confirmsMovement, legBetween, matchesSpeed, trajectoryAgrees } from "./safety-movement.ts";
import { dropBefore, trackFix, type FollowedFix, type Track, type TrackedFix } from "./safety-track.ts";
import { DRIVING_SAFETY } from "./safety.ts";

export type { DetectedCrash, DetectedEvent };
export type SafetyFix = GpsFix;

const { impactLookbackMs, maxGapMs, movementMinMps, movementSteps, movementWindowMs, speedLimitKmh } =
  DRIVING_SAFETY;
/**
 * Bounds the work per fix, since `confirmMovement` may test every suffix of the candidates.
 */
const MAX_CANDIDATES = 32;

export interface SafetyMotionFrame {
  timestamp: number;
  /** Length of the acceleration with gravity: 1 at rest, 0 in free fall. */
  magnitudeG: number;
  /** The same without gravity, where the phone can tell. */
  userAccelerationG: number | null;
}

export interface SafetyOutput {
  events: DetectedEvent[];
  crashes: DetectedCrash[];
  distanceMeters: number;
}

export type DrivingSafetyDetector = ReturnType<typeof createDrivingSafetyDetector>;

/**
 * Watches one trip for harsh driving and crashes and measures the way driven. Both streams come in the order of
 * time, with whole milliseconds. Nothing counts until several fixes have confirmed a movement, and a movement
 * lasts only while speeds and positions tell the same story.
 */
export function createDrivingSafetyDetector(limitKmh: number = speedLimitKmh) {
  if (!Number.isFinite(limitKmh) || limitKmh <= 0) throw new RangeError("Invalid speed limit");

  const track: Track = { history: [], segmentStart: 0 };
  const driving = createDrivingEvents(track, limitKmh);
  const crashWatch = createCrashWatch(track);
  let lastFixAt = -Infinity;
  let lastMotionAt = -Infinity;
  let previousFix: TrackedFix | null = null;
  let lastObserved: FollowedFix | null = null;
  let candidates: TrackedFix[] = [];
  let moving = false;

  function fix(input: SafetyFix): SafetyOutput {
    const output = emptyOutput();
    if (!isNext(input.timestamp, lastFixAt)) return output;
    // Set before the quality check, so an unusable fix also moves time on and nothing older is
    // accepted after it.
    lastFixAt = input.timestamp;
    dropBefore(track.history, input.timestamp - impactLookbackMs);

    const usable = isUsable(input);
    if (!usable || (previousFix && input.timestamp - previousFix.timestamp > maxGapMs)) loseTrack(output);
    if (!usable) return output;

    // Must be read after `loseTrack`, which clears it; the fix after a gap then starts afresh as
    // the only candidate.
    const previous = previousFix;
    const current = trackFix(input, previous);
    previousFix = current;
    if (!previous) candidates = [current];
    else if (!moving || !keepMoving(previous, current, output)) lookForMovement(previous, current, output);
    crashWatch.follow(input, output.crashes);
    return output;
  }

  /** Whether the fix continues the confirmed movement; if not, the movement is over. */
  function keepMoving(previous: TrackedFix, current: TrackedFix, output: SafetyOutput): boolean {
    const { measuredMps, speedAccuracyMps } = current;
    const leg = legBetween(previous, current);
    const slow = isSlow(current);
    // A second chance for a fix whose single leg looks wrong: speeds and headings added up over
    // the last seconds may still lead to its position.
    const reckoned = measuredMps !== null && speedAccuracyMps !== null && trajectoryAgrees(track, current);
    const follows = measuredMps !== null && leg.agrees && (slow || matchesSpeed(leg.distance, leg.expected));
    if (!follows && !reckoned) {
      breakSegment(output);
      moving = false;
      // The previous fix stays as a candidate, so the search that follows in the same call can
      // already use the leg to the current one.
      candidates = [previous];
      return false;
    }
    // If speeds and headings explain the position, their distance is preferred: a leg measured as
    // 4 m where the speeds say 10 m counts as 10 m.
    const driven = reckoned ? leg.expected : leg.distance;
    observe(current, slow ? 0 : driven, output);
    // Slowing down ends the movement without breaking the segment, so an open braking event
    // survives until the next fix.
    moving = !slow;
    if (slow) candidates = [current];
    return true;
  }

  function lookForMovement(previous: TrackedFix, current: TrackedFix, output: SafetyOutput): void {
    if (isSlow(current)) {
      // An event that began while driving, such as braking, must still get its end at the stop.
      if (driving.hasOpen()) observe(current, 0, output);
      candidates = [current];
      return;
    }
    const leg = legBetween(previous, current);
    // A position that has not changed at all proves no movement, so the search starts over from
    // it.
    if (!leg.agrees || leg.distance === 0) {
      candidates = [current];
      return;
    }
    candidates.push(current);
    dropBefore(candidates, current.timestamp - movementWindowMs);
    if (candidates.length > MAX_CANDIDATES) candidates.shift();
    confirmMovement(output);
  }

  function confirmMovement(output: SafetyOutput): void {
    // Tries the longest run first, then drops the oldest fix each time, so one stray fix at the
    // beginning can't block a confirmation.
    for (let start = 0; candidates.length - start > movementSteps; start++) {
      const run = candidates.slice(start);
      if (!confirmsMovement(run)) continue;
      // Events left from the previous movement must close before the replay, or they would be
      // extended across the pause.
      breakSegment(output);
      run.forEach((entry, index) => {
        const before = run[index - 1];
        observe(entry, before ? distanceMeters(before, entry) : 0, output);
      });
      moving = true;
      candidates = [];
      return;
    }
  }

  function observe(current: TrackedFix, driven: number, output: SafetyOutput): void {
    output.distanceMeters += driven;
    crashWatch.see(current);
    if (!hasSpeed(current)) {
      breakSegment(output);
      // Keeps `trajectoryAgrees` from reckoning back across a fix without speed; the older history
      // itself stays.
      track.segmentStart = current.timestamp;
      return;
    }
    if (!lastObserved) track.segmentStart = current.timestamp;
    track.history.push(current);
    driving.follow(current, output.events);
    lastObserved = current;
  }

  function breakSegment(output: SafetyOutput): void {
    driving.closeAll(output.events);
    crashWatch.forgetGpsCrash();
    lastObserved = null;
  }

  function loseTrack(output: SafetyOutput): void {
    breakSegment(output);
    // Event and crash detection hold the `track` object, so its array may be replaced but the
    // object itself must stay the same.
    track.history = [];
    candidates = [];
    moving = false;
    previousFix = null;
  }

  function motion({ timestamp, magnitudeG, userAccelerationG }: SafetyMotionFrame): SafetyOutput {
    const output = emptyOutput();
    // A rejected frame leaves `lastMotionAt` alone, so a broken reading doesn't block a good one
    // with the same time.
    if (!isNext(timestamp, lastMotionAt) || !Number.isFinite(magnitudeG) || magnitudeG < 0) return output;
    lastMotionAt = timestamp;
    driving.feel(timestamp, userAccelerationG);
    crashWatch.feel(timestamp, magnitudeG, output.crashes);
    return output;
  }

  /** Ends the trip: open events are reported, and only newer fixes and frames are taken from here on. */
  function finish(): SafetyOutput {
    const output = emptyOutput();
    loseTrack(output);
    driving.forgetMotion();
    // Without this, a knock just after the trip would still find the last fix and count as a
    // crash.
    crashWatch.forgetFixes();
    return output;
  }

  return { fix, motion, finish };
}

function emptyOutput(): SafetyOutput {
  return { events: [], crashes: [], distanceMeters: 0 };
}

function isNext(timestamp: number, last: number): boolean {
  return Number.isInteger(timestamp) && isLater(timestamp, last);
}

function isSlow(fix: TrackedFix): boolean {
  // An unknown speed is not slow; such a fix is left to be judged by its position.
  return fix.measuredMps !== null && fix.measuredMps < movementMinMps;
}

function hasSpeed(fix: TrackedFix): fix is FollowedFix {
  return fix.speed !== null;
}
