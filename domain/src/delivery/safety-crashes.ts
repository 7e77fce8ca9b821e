import { distanceMeters } from "./geometry.ts";
import { hasMoved, isWithin, noiseBetween, secondsBetween, type GpsFix, type Place } from "./gps-fix.ts";
import { dropBefore, kmh, newest, type Track, type TrackedFix } from "./safety-track.ts";
import { DRIVING_SAFETY, type CrashRecord } from "./safety.ts";

const {
  brakingHoldToleranceMs,
  crashDropMs,
  crashFromKmh,
  crashToKmh,
  freeFallG,
  freeFallLookbackMs,
  freeFallMs,
  impactG,
  impactLookbackMs,
  impactMinKmh,
  maxGapMs,
  maxSpeedErrorMps,
  motionIntervalMs,
  movementMinMps,
  stationaryMaxKmh,
  stationaryMs,
} = DRIVING_SAFETY;

export type DetectedCrash = Omit<CrashRecord, "clientId" | "answer" | "answeredAt">;

/** A fall in speed that becomes a crash when the vehicle then stands still. */
interface GpsCrashCandidate {
  fix: Place;
  fromKmh: number;
  stationarySince: Place | null;
}

/** Looks for crashes: a sudden stop that lasts, or an impact while driving. */
export function createCrashWatch(track: Track) {
  /** The latest fixes, kept when the track breaks, since a single poor fix must not hide the speed before an impact. */
  const lastSeen: TrackedFix[] = [];
  let gpsCrash: GpsCrashCandidate | null = null;
  let wasSlow = false;
  let lastCrashAt = -Infinity;
  let fall: { since: number; until: number } | null = null;
  let lastFreeFallAt = -Infinity;

  function see(fix: TrackedFix): void {
    dropBefore(lastSeen, fix.timestamp - impactLookbackMs);
    lastSeen.push(fix);
  }

  function follow(fix: GpsFix & Place, crashes: DetectedCrash[]): void {
    const pace = slowPace(fix);
    if (!pace) gpsCrash = null;
    else if (!wasSlow) gpsCrash = speedDrop(fix);
    wasSlow = pace !== null;
    if (gpsCrash && !comesToRest(gpsCrash, fix, pace === "stands")) gpsCrash = null;
    const since = gpsCrash?.stationarySince?.timestamp ?? Infinity;
    if (!gpsCrash || fix.timestamp - since < stationaryMs) return;

    if (lastCrashAt < gpsCrash.fix.timestamp) {
      crashes.push(describe(gpsCrash.fix.timestamp, gpsCrash.fix, gpsCrash.fromKmh, null));
      lastCrashAt = fix.timestamp;
    }
    gpsCrash = null;
  }

  function speedDrop(fix: Place): GpsCrashCandidate | null {
    const since = fix.timestamp - crashDropMs - brakingHoldToleranceMs;
    const before = newest(
      track.history,
      (entry) => entry.measuredMps !== null && entry.timestamp >= since && kmh(entry) >= crashFromKmh,
    );
    if (!before || before.timestamp - lastCrashAt <= impactLookbackMs) return null;
    // In a tunnel a phone goes on at its last speed, then jumps to where the truck really is. So a fix farther away
    // than that speed allows shows no sudden stop.
    const reach = before.speed * secondsBetween(before, fix) + noiseBetween(before, fix);
    return distanceMeters(before, fix) > reach ? null : { fix, fromKmh: kmh(before), stationarySince: null };
  }

  function feel(timestamp: number, magnitudeG: number, crashes: DetectedCrash[]): void {
    feelFall(timestamp, magnitudeG);
    const dropped = timestamp - lastFreeFallAt <= freeFallLookbackMs;
    if (magnitudeG < impactG || dropped || timestamp - lastCrashAt <= impactLookbackMs) return;

    const since = timestamp - impactLookbackMs;
    const isRecent = (fix: TrackedFix) => fix.timestamp <= timestamp && fix.timestamp >= since;
    const place = newest(lastSeen, isRecent);
    const driving = newest(
      lastSeen,
      (fix) => isRecent(fix) && kmh(fix) >= impactMinKmh && fix.timestamp > lastCrashAt,
    );
    if (!place || !driving) return;
    crashes.push(describe(timestamp, place, kmh(driving), magnitudeG));
    lastCrashAt = timestamp;
    gpsCrash = null;
  }

  /** Notes a free fall of the phone: somebody dropped it, so the impact that follows is not the vehicle's. */
  function feelFall(timestamp: number, magnitudeG: number): void {
    if (magnitudeG >= freeFallG) {
      fall = null;
      return;
    }
    const since = fall && timestamp - fall.until <= 2 * motionIntervalMs ? fall.since : timestamp;
    fall = { since, until: timestamp };
    if (timestamp - fall.since >= freeFallMs) lastFreeFallAt = timestamp;
  }

  return {
    see,
    follow,
    feel,
    forgetGpsCrash: () => {
      gpsCrash = null;
    },
    forgetFixes: () => {
      lastSeen.length = 0;
    },
  };
}

/**
 * Whether a fix shows a vehicle that stands or rolls slowly; null for any other. A larger speed error is allowed than
 * for harsh driving, since many phones report one at rest; whether the vehicle creeps on is told by its positions.
 */
function slowPace({ speedMps, speedAccuracyMps }: GpsFix): "stands" | "rolls" | null {
  const error = speedAccuracyMps ?? 0;
  if (!isWithin(speedMps, 0, movementMinMps) || !isWithin(error, 0, maxSpeedErrorMps)) return null;
  if ((speedMps - error) * 3.6 <= stationaryMaxKmh) return "stands";
  return speedMps * 3.6 <= crashToKmh ? "rolls" : null;
}

/**
 * Whether the vehicle comes to rest after a drop in speed. It may roll out for a moment, but once it stands, it must
 * stay where it is.
 */
function comesToRest(gpsCrash: GpsCrashCandidate, fix: Place, stands: boolean): boolean {
  const since = gpsCrash.stationarySince;
  if (!stands) return !since && fix.timestamp - gpsCrash.fix.timestamp < maxGapMs;
  gpsCrash.stationarySince ??= fix;
  return !since || !hasMoved(since, fix);
}

function describe(time: number, place: Place, speedBeforeKmh: number, peakG: number | null): DetectedCrash {
  return {
    recordedAt: new Date(time).toISOString(),
    lat: place.lat,
    lng: place.lng,
    speedBeforeKmh,
    peakG,
    source: peakG === null ? "gps" : "gps+motion",
  };
}
