import * as z from "zod";
import { count, uuid } from "../fields.ts";
import { haversineKm, type Point } from "./geometry.ts";
import { TRIP_STOPS_MAX } from "./vocabulary.ts";

/** The route service, or an estimate from straight lines where it gives no answer. */
export const ROUTE_SOURCES = ["google", "straight_line"] as const;
export type RouteSource = (typeof ROUTE_SOURCES)[number];

export const STRAIGHT_LINE_ROAD_FACTOR = 1.3;
export const STRAIGHT_LINE_SPEED_KMH = 30;
export const STOP_SERVICE_MINUTES = 15;
/** The hour in Riyadh. */
export const WORKDAY_START_HOUR = 7;

/** Limits of one request to the route service. */
export const GOOGLE_ROUTE_MAX_STOPS = 25;
export const GOOGLE_MATRIX_MAX_ELEMENTS = 100;

export const SuggestedOrderSchema = z.object({
  stopIds: z.array(uuid),
  currentKm: z.number(),
  suggestedKm: z.number(),
  unpinned: count,
  originPinned: z.boolean(),
  source: z.enum(ROUTE_SOURCES),
  etaMinutes: count.nullable(),
});
export type SuggestedOrder = z.infer<typeof SuggestedOrderSchema>;

export const TripEtaSchema = z.object({
  tripId: uuid,
  source: z.enum(ROUTE_SOURCES),
  departAt: z.string(),
  fromPinned: z.boolean(),
  serviceMinutes: count,
  stops: z
    .array(z.object({ stopId: uuid, arriveAt: z.string().nullable(), driveMinutes: count.nullable() }))
    .max(TRIP_STOPS_MAX),
});
export type TripEta = z.infer<typeof TripEtaSchema>;

/** Index of the first of the farthest points, -1 when there is none. */
export function farthestIndex(from: Point, points: readonly Point[]): number {
  const distances = points.map((point) => haversineKm(from, point));
  return distances.indexOf(Math.max(...distances));
}

export function straightLineSeconds(a: Point, b: Point): number {
  return ((haversineKm(a, b) * STRAIGHT_LINE_ROAD_FACTOR) / STRAIGHT_LINE_SPEED_KMH) * 3600;
}

/** Drive time to each point from the one before it; 0 to the first when there is no origin. */
export function straightLineLegs(origin: Point | null, points: readonly Point[]): number[] {
  return points.map((point, index) => {
    const previous = points[index - 1] ?? origin;
    return previous ? straightLineSeconds(previous, point) : 0;
  });
}

/** When each stop is reached, with the service at the stops before it. */
export function arrivalTimes(
  start: Date,
  legSeconds: readonly number[],
  serviceMinutes = STOP_SERVICE_MINUTES,
): Date[] {
  let time = start.getTime();
  return legSeconds.map((seconds, index) => {
    time += seconds * 1000 + (index > 0 ? serviceMinutes * 60_000 : 0);
    return new Date(time);
  });
}

/** Minutes until the last stop is reached; its own service is not counted. */
export function routeMinutes(
  legSeconds: readonly number[],
  serviceMinutes = STOP_SERVICE_MINUTES,
): number | null {
  if (legSeconds.length === 0) return null;
  const driving = legSeconds.reduce((sum, seconds) => sum + seconds, 0) / 60;
  return Math.round(driving + (legSeconds.length - 1) * serviceMinutes);
}

export function workdayStart(date: string): Date {
  return new Date(`${date}T${String(WORKDAY_START_HOUR).padStart(2, "0")}:00:00+03:00`);
}

/** The instant in UTC, taken to the nearest whole minute. */
export function isoMinute(instant: Date): string {
  return new Date(Math.round(instant.getTime() / 60_000) * 60_000).toISOString();
}
