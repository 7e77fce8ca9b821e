import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type SafetyFix } from "@tarvo/domain/delivery/safety-detector";
import { shouldRecordTripPosition } from "@tarvo/domain/delivery/trip-positions";
import { type LocationFix } from "../../device/location";
import { type TrackingGrant } from "./grant";

/** Only a position younger than this shows the watchdog that tracking lives. */
const HEARTBEAT_MAX_AGE_MS = 60_000;

export type TripFix = NonNullable<TrackingGrant["last"]>;

export function tripFixFromLocation({ timestamp, coords }: LocationFix): TripFix {
  const { latitude: lat, longitude: lng, accuracy: accuracyMeters } = coords;
  return { recordedAt: timestamp, lat, lng, accuracyMeters };
}

/**
 * The fixes to keep of a trip, in the order of time: each long enough after the one kept before it, or far enough away,
 * whatever its accuracy.
 */
export function eligibleTripFixes(
  { last, optedInAt, expiresAt }: Pick<TrackingGrant, "last" | "optedInAt" | "expiresAt">,
  fixes: readonly TripFix[],
  now: number,
): TripFix[] {
  if (now >= expiresAt) return [];
  // A position from the future doesn't count, since it was kept before the clock was set back.
  let previous = last && last.recordedAt <= now ? last : null;
  const kept: TripFix[] = [];
  for (const fix of [...fixes].sort((one, other) => one.recordedAt - other.recordedAt)) {
    const inTime = fix.recordedAt >= optedInAt && fix.recordedAt <= now;
    if (!inTime || !isOnEarth(fix.lat, fix.lng) || !shouldRecordTripPosition(previous, fix)) continue;
    const { accuracyMeters } = fix;
    previous = { ...fix, accuracyMeters: isAccuracy(accuracyMeters) ? accuracyMeters : null };
    kept.push(previous);
  }
  return kept;
}

export function safetyFixFromLocation({ timestamp, coords }: LocationFix): SafetyFix {
  const { speedAccuracy } = coords;
  return {
    timestamp,
    lat: coords.latitude,
    lng: coords.longitude,
    accuracyM: coords.accuracy,
    speedMps: coords.speed,
    headingDeg: coords.heading,
    ...(isAccuracy(speedAccuracy) && { speedAccuracyMps: speedAccuracy }),
  };
}

/** Whether a fix is good enough for a duty position and for the watchdog. */
export function isPrecise({ coords }: LocationFix): boolean {
  const { accuracy, latitude, longitude } = coords;
  return isAccuracy(accuracy) && accuracy <= DRIVING_SAFETY.maxAccuracyM && isOnEarth(latitude, longitude);
}

/** The time of the newest precise fix since `from`, if that is recent enough to show that tracking lives. */
export function heartbeatTime(fixes: readonly LocationFix[], from: number, now: number): number | null {
  const times = fixes
    .filter(isPrecise)
    .map(({ timestamp }) => timestamp)
    .filter((time) => time >= from && time <= now && time > now - HEARTBEAT_MAX_AGE_MS);
  return times.length > 0 ? Math.max(...times) : null;
}

function isAccuracy(value: number | null | undefined): value is number {
  return typeof value === "number" && Number.isFinite(value) && value >= 0;
}

function isOnEarth(lat: number, lng: number): boolean {
  return Math.abs(lat) <= 90 && Math.abs(lng) <= 180;
}
