import { distanceMeters, type Point } from "./geometry.ts";
import { DRIVING_SAFETY } from "./safety.ts";

const LATEST_TIME = 8_640_000_000_000_000;

/** One fix as the phone's receiver reports it; what it does not know is null. */
export interface GpsFix extends Point {
  timestamp: number;
  accuracyM: number | null;
  speedMps: number | null;
  speedAccuracyMps?: number | null;
  headingDeg: number | null;
}

/** A place that is known well enough to measure with. */
export interface Place extends Point {
  timestamp: number;
  accuracyM: number;
}

export function isUsable(fix: GpsFix): fix is GpsFix & Place {
  return (
    isWithin(fix.accuracyM, 0, DRIVING_SAFETY.maxAccuracyM) &&
    isWithin(fix.lat, -90, 90) &&
    isWithin(fix.lng, -180, 180)
  );
}

/** Whether a time can be a date and comes after the last one taken. */
export function isLater(timestamp: number, last: number): boolean {
  return isWithin(timestamp, 0, LATEST_TIME) && timestamp > last;
}

export function isWithin(value: number | null | undefined, least: number, most: number): value is number {
  return typeof value === "number" && value >= least && value <= most;
}

/** Degrees from 0 up to 360, which itself is refused. */
export function isDirection(degrees: number | null): degrees is number {
  return isWithin(degrees, 0, 360) && degrees < 360;
}

export function secondsBetween(from: { timestamp: number }, to: { timestamp: number }): number {
  return (to.timestamp - from.timestamp) / 1000;
}

export function speedBetween(from: Place, to: Place): number {
  return distanceMeters(from, to) / secondsBetween(from, to);
}

/** How far apart two fixes may lie while the phone rests. */
export function noiseBetween(a: Place, b: Place): number {
  return a.accuracyM + b.accuracyM;
}

/** Whether the way between two fixes is more than noise. */
export function hasMoved(from: Place, to: Place): boolean {
  return distanceMeters(from, to) > noiseBetween(from, to);
}
