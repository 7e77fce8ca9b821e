import { secondsBetween } from "./gps-fix.ts";
import { dropBefore, kmh, newest, type FollowedFix, type Track } from "./safety-track.ts";
import { followTurn, lateralMps2, provenTurnPeak, type Turn } from "./safety-turns.ts";
import { DRIVING_SAFETY, type DrivingEvent, type DrivingKind, STANDARD_GRAVITY_MPS2 } from "./safety.ts";

const {
  accelerationMps2,
  brakingHoldMs,
  brakingHoldToleranceMs,
  brakingMinKmh,
  brakingMps2,
  maxGapMs,
  speedingEndMs,
  speedingHoldMs,
  speedingHysteresisKmh,
  turnMps2,
} = DRIVING_SAFETY;

const ACCELERATION_BASELINE_MS = 1000;
/** A turn is measured from below the harsh threshold, so that its gentle ends belong to it. */
const TURN_OPENS_MPS2 = 0.7 * turnMps2;

const SHORTEST_MS: Record<DrivingKind, number> = {
  braking: brakingHoldMs - brakingHoldToleranceMs,
  acceleration: 0,
  turn: 0,
  speeding: speedingHoldMs,
};

export type DetectedEvent = Omit<DrivingEvent, "clientId">;

interface OpenEvent {
  start: FollowedFix;
  end: number;
  peak: number;
  /** The motion sensor felt at least as much. */
  confirmed: boolean;
  turn?: Turn;
}

/** What the motion sensor felt, in m/s² and whatever its direction. */
interface AccelerationSample {
  timestamp: number;
  acceleration: number;
}

/** Measures harsh driving along a track and reports each event when it closes. */
export function createDrivingEvents(track: Track, limitKmh: number) {
  const open = new Map<DrivingKind, OpenEvent>();
  const accelerations: AccelerationSample[] = [];
  let last: FollowedFix | null = null;
  let speedingBelowSince: number | null = null;

  function feel(timestamp: number, userAccelerationG: number | null): void {
    dropBefore(accelerations, timestamp - maxGapMs);
    const acceleration = (userAccelerationG ?? 0) * STANDARD_GRAVITY_MPS2;
    if (Number.isFinite(acceleration) && acceleration >= accelerationMps2)
      accelerations.push({ timestamp, acceleration });
  }

  /** Only measured speeds count: the way between two positions may be that of a reflected signal. */
  function follow(fix: FollowedFix, events: DetectedEvent[]): void {
    if (fix.measuredMps === null) return;
    if (last && fix.timestamp - last.timestamp > maxGapMs) closeAll(events);
    followSpeed(fix, events);
    if (last) followChange(last, fix, events);
    last = fix;
  }

  function followChange(previous: FollowedFix, fix: FollowedFix, events: DetectedEvent[]): void {
    const mps2 = (fix.speed - previous.speed) / secondsBetween(previous, fix);
    const lateral = lateralMps2(previous, fix);

    if (isBraking(previous, mps2)) extendFelt("braking", previous, fix, mps2);
    else close("braking", events);

    if (isAccelerating(previous, fix, mps2)) extendFelt("acceleration", previous, fix, mps2);
    else close("acceleration", events);

    if (lateral >= TURN_OPENS_MPS2) {
      const event = extendFelt("turn", previous, fix, lateral);
      event.turn = followTurn(event.turn, track, previous, fix);
    } else close("turn", events);
  }

  function followSpeed(fix: FollowedFix, events: DetectedEvent[]): void {
    const speed = kmh(fix);
    const event = open.get("speeding");
    if (speed > limitKmh) {
      speedingBelowSince = null;
      extend("speeding", fix, fix, speed);
    } else if (!event || event.end - event.start.timestamp < speedingHoldMs) {
      close("speeding", events);
    } else if (speed < limitKmh - speedingHysteresisKmh) {
      speedingBelowSince ??= fix.timestamp;
      event.end = speedingBelowSince;
      if (fix.timestamp - speedingBelowSince >= speedingEndMs) close("speeding", events);
    } else {
      speedingBelowSince = null;
      event.end = fix.timestamp;
    }
  }

  function isBraking(previous: FollowedFix, mps2: number): boolean {
    return mps2 <= brakingMps2 && (open.has("braking") || kmh(previous) >= brakingMinKmh);
  }

  /** A rise in speed counts when it exceeds what the receiver may be wrong by, or lasts for longer. */
  function isAccelerating(previous: FollowedFix, fix: FollowedFix, mps2: number): boolean {
    if (mps2 < accelerationMps2) return false;
    const speedNoise = (fix.speedAccuracyMps ?? 0) + (previous.speedAccuracyMps ?? 0);
    if (mps2 >= accelerationMps2 + speedNoise / secondsBetween(previous, fix)) return true;
    const latest = previous.timestamp - ACCELERATION_BASELINE_MS;
    const reference = newest(
      track.history,
      (entry) =>
        entry.measuredMps !== null && entry.timestamp >= track.segmentStart && entry.timestamp <= latest,
    );
    return (
      reference !== null && (fix.speed - reference.speed) / secondsBetween(reference, fix) >= accelerationMps2
    );
  }

  function extend(kind: DrivingKind, from: FollowedFix, to: FollowedFix, value: number): OpenEvent {
    const event = open.get(kind) ?? { start: from, end: 0, peak: value, confirmed: false };
    open.set(kind, event);
    event.end = to.timestamp;
    if (Math.abs(value) > Math.abs(event.peak)) event.peak = value;
    return event;
  }

  function extendFelt(kind: DrivingKind, from: FollowedFix, to: FollowedFix, mps2: number): OpenEvent {
    const event = extend(kind, from, to, mps2);
    event.confirmed ||= accelerations.some(
      (sample) =>
        sample.timestamp >= from.timestamp &&
        sample.timestamp <= to.timestamp &&
        sample.acceleration >= Math.abs(mps2),
    );
    return event;
  }

  function close(kind: DrivingKind, events: DetectedEvent[]): void {
    const event = open.get(kind);
    if (!event) return;
    open.delete(kind);
    const { start, end, turn } = event;
    const peak = turn ? provenTurnPeak(turn, track, end, event.peak) : event.peak;
    const durationMs = end - start.timestamp;
    if (peak === null || durationMs < SHORTEST_MS[kind]) return;
    events.push({
      kind,
      durationMs,
      recordedAt: new Date(start.timestamp).toISOString(),
      peak,
      speedKmh: kmh(start),
      source: event.confirmed ? "gps+motion" : "gps",
      lat: roundedDegrees(start.lat),
      lng: roundedDegrees(start.lng),
    });
  }

  function closeAll(events: DetectedEvent[]): void {
    for (const kind of [...open.keys()]) close(kind, events);
    speedingBelowSince = null;
    last = null;
  }

  function forgetMotion(): void {
    accelerations.length = 0;
  }

  return { feel, follow, closeAll, forgetMotion, hasOpen: () => open.size > 0 };
}

/** About 100 m: enough to find the stretch of road, too little to show a doorstep. */
function roundedDegrees(degrees: number): number {
  return Math.round(degrees * 1000) / 1000;
}
