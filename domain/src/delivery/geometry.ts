/** Decimal degrees, north and east positive. */
export type Point = { lat: number; lng: number };

/** Whether a record carries a usable map position. */
export function hasPin<T extends { lat?: unknown; lng?: unknown }>(record: T): record is T & Point {
  return Number.isFinite(record.lat) && Number.isFinite(record.lng);
}

const EARTH_DIAMETER_KM = 12742.0176;
const RADIANS = Math.PI / 180;

/** Great-circle distance. */
export function haversineKm(a: Point, b: Point): number {
  const dLat = (b.lat - a.lat) * RADIANS;
  const dLng = (b.lng - a.lng) * RADIANS;
  const h =
    Math.sin(dLat / 2) ** 2 + Math.cos(a.lat * RADIANS) * Math.cos(b.lat * RADIANS) * Math.sin(dLng / 2) ** 2;
  // Rounding can lift the root of h above 1 for antipodal points.
  return EARTH_DIAMETER_KM * Math.asin(Math.min(1, Math.sqrt(h)));
}

export function distanceMeters(a: Point, b: Point): number {
  return haversineKm(a, b) * 1000;
}

/** Initial great-circle course from a to b, in degrees from 0 up to 360. */
export function course(a: Point, b: Point): number {
  const dLng = (b.lng - a.lng) * RADIANS;
  const from = a.lat * RADIANS;
  const to = b.lat * RADIANS;
  const east = Math.sin(dLng) * Math.cos(to);
  const north = Math.cos(from) * Math.sin(to) - Math.sin(from) * Math.cos(to) * Math.cos(dLng);
  return (Math.atan2(east, north) / RADIANS + 360) % 360;
}

/** The shorter way from one direction to another, in degrees from -180 up to 180; clockwise is positive. */
export function turnBetween(from: number, to: number): number {
  return ((to - from + 540) % 360) - 180;
}

/** The angle between two directions, 0 to 180 degrees. */
export function angleDifference(a: number, b: number): number {
  return Math.abs(turnBetween(a, b));
}

/** Length of the path from `origin`, when there is one, through the points in order. */
export function pathKm(origin: Point | null, points: readonly Point[]): number {
  let length = 0;
  let previous = origin;
  for (const point of points) {
    if (previous) length += haversineKm(previous, point);
    previous = point;
  }
  return length;
}
