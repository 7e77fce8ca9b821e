import { distanceMeters } from "./geometry.ts";
import { noiseBetween } from "./gps-fix.ts";
import { DRIVING_SAFETY, type CrashRecord } from "./safety.ts";
import { dropBefore, kmh, newest, type FollowedFix, type Track, type TrackedFix } from "./safety-track.ts";

const {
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
  motionIntervalMs,
  stationaryMaxKmh,
  stationaryMs,
} = DRIVING_SAFETY;

export type DetectedCrash = Omit<CrashRecord, "clientId" | "answer" | "answeredAt">;

/** A fall in speed that becomes a crash when the vehicle then stands still. */
interface SpeedDrop {
  fix: FollowedFix;
  fromKmh: number;
  stationarySince: FollowedFix | null;
}

/** Looks for crashes: a sudden stop that lasts, or an impact while driving. */
export function createCrashWatch(track: Track) {
  /** Outlives every break of the track: a single poor fix must not hide the speed before an impact. */
  const lastSeen: TrackedFix[] = [];
  let drop: SpeedDrop | null = null;
  let lastCrashAt = -Infinity;
  let fall: { since: number; until: number } | null = null;
  let lastFreeFallAt = -Infinity;

  function see(fix: TrackedFix): void {
    dropBefore(lastSeen, fix.timestamp - impactLookbackMs);
    lastSeen.push(fix);
  }

  function follow(previous: FollowedFix | null, fix: FollowedFix, crashes: DetectedCrash[]): void {
    if (kmh(fix) > crashToKmh) drop = null;
    else drop ??= speedDrop(previous, fix);
    if (drop && !comesToRest(drop, fix)) drop = null;
    if (!drop?.stationarySince || fix.timestamp - drop.stationarySince.timestamp < stationaryMs) return;

    if (lastCrashAt < drop.fix.timestamp) {
      crashes.push(describe(drop.fix.timestamp, drop.fix, drop.fromKmh, null));
      lastCrashAt = fix.timestamp;
    }
    drop = null;
  }

  function speedDrop(previous: FollowedFix | null, fix: FollowedFix): SpeedDrop | null {
    if (!previous || kmh(previous) <= crashToKmh) return null;
    const since = Math.max(track.segmentStart, fix.timestamp - crashDropMs);
    const before = newest(track.history, (entry) => entry.timestamp >= since && kmh(entry) >= crashFromKmh);
    if (!before || before.timestamp - lastCrashAt <= impactLookbackMs) return null;
    return { fix, fromKmh: kmh(before), stationarySince: null };
  }

  function feel(timestamp: number, magnitudeG: number, crashes: DetectedCrash[]): void {
    feelFall(timestamp, magnitudeG);
    if (magnitudeG < impactG) return;
    if (timestamp - lastFreeFallAt <= freeFallLookbackMs || timestamp - lastCrashAt <= impactLookbackMs)
      return;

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
    drop = null;
  }

  /** A phone in free fall was dropped: the impact that follows is its own. */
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
    forgetDrop: () => {
      drop = null;
    },
    forgetFixes: () => {
      lastSeen.length = 0;
    },
    hasDrop: () => drop !== null,
  };
}

/** After the drop the vehicle may roll out for a moment; once it stands it must stay where it is. */
function comesToRest(drop: SpeedDrop, fix: FollowedFix): boolean {
  const since = drop.stationarySince;
  if (kmh(fix) > stationaryMaxKmh) return !since && fix.timestamp - drop.fix.timestamp < maxGapMs;
  drop.stationarySince ??= fix;
  return !since || distanceMeters(since, fix) <= noiseBetween(since, fix);
}

function describe(
  time: number,
  place: TrackedFix,
  speedBeforeKmh: number,
  peakG: number | null,
): DetectedCrash {
  return {
    recordedAt: new Date(time).toISOString(),
    lat: place.lat,
    lng: place.lng,
    speedBeforeKmh,
    peakG,
    source: peakG === null ? "gps" : "gps+motion",
  };
}
