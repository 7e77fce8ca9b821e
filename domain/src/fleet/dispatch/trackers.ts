import * as z from "zod";
import { count, latitude, longitude, offsetDateTime, uuid } from "../../fields.ts";

/** How long a fetched feed counts as fresh, and how long the last one is kept. */
export const TRACKER_FEED_TTL_MS = 15_000;
export const TRACKER_FEED_KEEP_MS = 600_000;

/** Trackers report no accuracy; this one is assumed for them. */
export const TRACKER_NOMINAL_ACCURACY_M = 10;
/** The fewest satellites with which a position counts. */
export const TRACKER_MIN_SATELLITES = 4;
/** The oldest position that the operations wall shows. */
export const TRACKER_WALL_MAX_AGE_MS = 14 * 86_400_000;

export const TRACKER_FEED_STATUSES = ["ok", "not_configured", "unavailable"] as const;
export type TrackerFeedStatus = (typeof TRACKER_FEED_STATUSES)[number];

/** The number by which the tracking service knows a tracker. */
export const TrackerUnitIdSchema = z.int().positive();

/** A tracker's last position. */
export const TrackerFixSchema = z.strictObject({
  lat: latitude,
  lng: longitude,
  recordedAt: offsetDateTime,
  speedKmh: z.number().min(0).nullable(),
  course: z.number().min(0).max(360).nullable(),
  satellites: count.nullable(),
});
export type TrackerFix = z.infer<typeof TrackerFixSchema>;

export const FleetTrackerSchema = z.strictObject({
  unitId: TrackerUnitIdSchema,
  name: z.string(),
  fix: TrackerFixSchema.nullable(),
  online: z.boolean().nullable(),
  vehicleId: uuid.nullable(),
  /** Found by the unit id that the vehicle's record holds, or by the plate in the tracker's name. */
  linkedBy: z.enum(["link", "plate"]).nullable(),
});
export type FleetTracker = z.infer<typeof FleetTrackerSchema>;

export const FleetTrackersSchema = z.strictObject({
  status: z.enum(TRACKER_FEED_STATUSES),
  checkedAt: offsetDateTime.nullable(),
  trackers: z.array(FleetTrackerSchema),
});
export type FleetTrackers = z.infer<typeof FleetTrackersSchema>;

/** Links a vehicle to a tracker; null unlinks it. */
export const VehicleTrackerSchema = z.strictObject({ unitId: TrackerUnitIdSchema.nullable() });
export type VehicleTracker = z.infer<typeof VehicleTrackerSchema>;

/** The feed's state as the operations wall shows it; without a tracking service the wall has none. */
export const WallTrackerFeedSchema = z.strictObject({
  status: z.enum(["ok", "unavailable"]),
  checkedAt: offsetDateTime.nullable(),
});
export type WallTrackerFeed = z.infer<typeof WallTrackerFeedSchema>;
