import * as z from "zod";
import { calendarDate, latitude, longitude, offsetDateTime, uuid } from "../fields.ts";
import { distanceMeters, type Point } from "./geometry.ts";
import { TRIP_POSITION_DISTANCE_METERS, TRIP_POSITION_INTERVAL_MS } from "./vocabulary.ts";

export const TripPositionSchema = z.object({
  clientId: uuid,
  recordedAt: offsetDateTime,
  lat: latitude,
  lng: longitude,
  accuracyMeters: z.number().nonnegative().nullable(),
});
export type TripPosition = z.infer<typeof TripPositionSchema>;

export const TRIP_POSITION_BATCH_MAX = 50;

export const TripPositionBatchSchema = z.object({
  tripId: uuid,
  positions: z
    .array(
      TripPositionSchema.extend({
        /** Whether the driver shows the trip on the office's operations screen as well. */
        officeWall: z.boolean().optional(),
      }),
    )
    .min(1)
    .max(TRIP_POSITION_BATCH_MAX),
});
export type TripPositionBatch = z.infer<typeof TripPositionBatchSchema>;

/** The ids the server took, and those among them that it did not keep. */
export const TripPositionAcceptanceSchema = z.object({
  accepted: z.array(uuid).max(TRIP_POSITION_BATCH_MAX),
  discarded: z.array(uuid).max(TRIP_POSITION_BATCH_MAX),
});
export type TripPositionAcceptance = z.infer<typeof TripPositionAcceptanceSchema>;

export const DispatchTripPositionsQuerySchema = z.object({ date: calendarDate });
export type DispatchTripPositionsQuery = z.infer<typeof DispatchTripPositionsQuerySchema>;

export const DispatchTripPositionSchema = TripPositionSchema.omit({ clientId: true }).extend({
  tripId: uuid,
  vehicleCode: z.string().nullable(),
});
export type DispatchTripPosition = z.infer<typeof DispatchTripPositionSchema>;

export const DispatchTripPositionsSchema = z.object({ positions: z.array(DispatchTripPositionSchema) });
export type DispatchTripPositions = z.infer<typeof DispatchTripPositionsSchema>;

type TimedPoint = Point & { recordedAt: number };

/** Whether a fix is late enough or far enough from the last recorded one. Times are in epoch ms. */
export function shouldRecordTripPosition(previous: TimedPoint | null, next: TimedPoint): boolean {
  if (!previous) return true;
  const elapsed = next.recordedAt - previous.recordedAt;
  if (elapsed <= 0) return false;
  return (
    elapsed >= TRIP_POSITION_INTERVAL_MS || distanceMeters(previous, next) >= TRIP_POSITION_DISTANCE_METERS
  );
}
