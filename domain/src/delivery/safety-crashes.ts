import { hasMoved } from "./gps-fix.ts";
import { dropBefore, kmh, newest, type FollowedFix, type Track, type TrackedFix } from "./safety-track.ts";
import { DRIVING_SAFETY, type CrashRecord } from "./safety.ts";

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
interface GpsCrashCandidate {
  fix: FollowedFix;
  fromKmh: number;
  stationarySince: FollowedFix | null;
}

/** Looks for crashes: a sudden stop that lasts, or an impact while driving. */
export function createCrashWatch(track: Track) {
  /** Outlives every break of the track: a single poor fix must not hide the speed before an impact. */
  const lastSeen: TrackedFix[] = [];
  let gpsCrash: GpsCrashCandidate | null = null;
  let lastCrashAt = -Infinity;
  let fall: { since: number; until: number } | null = null;
  let lastFreeFallAt = -Infinity;

  function see(fix: TrackedFix): void {
    dropBefore(lastSeen, fix.timestamp - impactLookbackMs);
    lastSeen.push(fix);
  }

  function follow(previous: FollowedFix | null, fix: FollowedFix, crashes: DetectedCrash[]): void {
    if (kmh(fix) > crashToKmh) gpsCrash = null;
    else gpsCrash ??= speedDrop(previous, fix);
    if (gpsCrash && !comesToRest(gpsCrash, fix)) gpsCrash = null;
    const since = gpsCrash?.stationarySince?.timestamp ?? Infinity;
    if (!gpsCrash || fix.timestamp - since < stationaryMs) return;

    if (lastCrashAt < gpsCrash.fix.timestamp) {
      crashes.push(describe(gpsCrash.fix.timestamp, gpsCrash.fix, gpsCrash.fromKmh, null));
      lastCrashAt = fix.timestamp;
    }
    gpsCrash = null;
  }

  function speedDrop(previous: FollowedFix | null, fix: FollowedFix): GpsCrashCandidate | null {
    if (!previous || kmh(previous) <= crashToKmh) return null;
    const since = Math.max(track.segmentStart, fix.timestamp - crashDropMs);
    const before = newest(track.history, (entry) => entry.timestamp >= since && kmh(entry) >= crashFromKmh);
    if (!before || before.timestamp - lastCrashAt <= impactLookbackMs) return null;
    return { fix, fromKmh: kmh(before), stationarySince: null };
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
    forgetGpsCrash: () => {
      gpsCrash = null;
    },
    forgetFixes: () => {
      lastSeen.length = 0;
    },
    hasGpsCrash: () => gpsCrash !== null,
  };
}

/** After the drop the vehicle may roll out for a moment; once it stands it must stay where it is. */
function comesToRest(gpsCrash: GpsCrashCandidate, fix: FollowedFix): boolean {
  const since = gpsCrash.stationarySince;
  if (kmh(fix) > stationaryMaxKmh) return !since && fix.timestamp - gpsCrash.fix.timestamp < maxGapMs;
  gpsCrash.stationarySince ??= fix;
  return !since || !hasMoved(since, fix);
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
