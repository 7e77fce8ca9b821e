import { secondsBetween } from "./gps-fix.ts";
import { dropBefore, fixBefore, kmh, type FollowedFix, type Track } from "./safety-track.ts";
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
  /** Whether the motion sensor felt at least as much. */
  confirmed: boolean;
  /**
   * Whether a change of speed was harsh over two steps as well, since phones may repeat a speed and make up for it in
   * the next step.
   */
  lasting?: boolean;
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

  /** Follows measured speeds only, since the distance between two positions may come from a reflected signal. */
  function follow(fix: FollowedFix, events: DetectedEvent[]): void {
    if (fix.measuredMps === null) return;
    if (last && fix.timestamp - last.timestamp > maxGapMs) closeAll(events);
    followSpeed(fix, events);
    if (last) followChange(last, fix, events);
    last = fix;
  }

  function followChange(previous: FollowedFix, fix: FollowedFix, events: DetectedEvent[]): void {
    const mps2 = changeOfSpeed(previous, fix);
    const before = fixBefore(previous, track);
    const lastingMps2 = before ? changeOfSpeed(before, fix) : 0;
    const lateral = lateralMps2(previous, fix);

    const isBraking = mps2 <= brakingMps2 && (open.has("braking") || kmh(previous) >= brakingMinKmh);
    if (isBraking) extendFelt("braking", previous, fix, mps2).lasting ||= lastingMps2 <= brakingMps2;
    else close("braking", events);

    const isAccelerating = mps2 >= accelerationMps2;
    if (isAccelerating)
      extendFelt("acceleration", previous, fix, mps2).lasting ||= lastingMps2 >= accelerationMps2;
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
    const peak = turn ? provenTurnPeak(turn, track, end) : event.peak;
    const durationMs = end - start.timestamp;
    if (event.lasting === false || peak === null || durationMs < SHORTEST_MS[kind]) return;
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

function changeOfSpeed(from: FollowedFix, to: FollowedFix): number {
  return (to.speed - from.speed) / secondsBetween(from, to);
}

/** Degrees rounded to about 100 m, which is enough to find the stretch of road and too little to show a doorstep. */
function roundedDegrees(degrees: number): number {
  return Math.round(degrees * 1000) / 1000;
}
