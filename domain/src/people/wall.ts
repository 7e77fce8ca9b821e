import * as z from "zod";
import { LocationCodeParamsSchema, LocationPinSchema } from "../delivery/sites.ts";
import { TripPositionSchema } from "../delivery/trip-positions.ts";
import { VEHICLE_CLASSES } from "../delivery/vocabulary.ts";
import { calendarDate, count, latitude, longitude, offsetDateTime, uuid } from "../fields.ts";
import { WallTrackerFeedSchema } from "../fleet/dispatch/trackers.ts";

const text = z.string().nullable();
const rank = z.int().min(1);
const rankingScope = z.string().optional();

/** Why somebody is the week's recognised colleague. */
export const wallRecognitionReasons = {
  team_support: { ar: "ساند زملاءه في إنجاز العمل", en: "Helped teammates finish their work" },
  customer_service: { ar: "قدّم خدمة مميزة لأحد العملاء", en: "Went the extra mile for a customer" },
  delivery_recovery: { ar: "ساعد في حل مشكلة توصيل", en: "Helped resolve a delivery problem" },
  warehouse_support: {
    ar: "ساعد في تجهيز الطلبات بالمستودع",
    en: "Helped the warehouse get orders ready",
  },
} as const;

export const WallRecognitionReasonSchema = z.enum([
  "team_support",
  "customer_service",
  "delivery_recovery",
  "warehouse_support",
]) satisfies z.ZodType<keyof typeof wallRecognitionReasons>;

export const WallWeeklyRecognitionSchema = z.strictObject({
  name: z.string().min(1),
  nameEn: z.string().optional(),
  weekStart: calendarDate,
  reason: WallRecognitionReasonSchema,
});
export type WallWeeklyRecognition = z.infer<typeof WallWeeklyRecognitionSchema>;

export const WeeklyRecognitionEditSchema = z.strictObject({
  weekStart: calendarDate,
  /** The revision that the edit changes; null when there was none yet. */
  revision: uuid.nullable(),
  selection: z.strictObject({ employeeId: uuid, reason: WallRecognitionReasonSchema }).nullable(),
});
export type WeeklyRecognitionEdit = z.infer<typeof WeeklyRecognitionEditSchema>;

export const WeeklyRecognitionDeskSchema = WeeklyRecognitionEditSchema.extend({
  employees: z.array(
    z.strictObject({ id: uuid, name: z.string(), nameEn: z.string().nullish(), code: z.string() }),
  ),
});
export type WeeklyRecognitionDesk = z.infer<typeof WeeklyRecognitionDeskSchema>;

export const WallPositionSchema = z.strictObject(TripPositionSchema.omit({ clientId: true }).shape);
export type WallPosition = z.infer<typeof WallPositionSchema>;

const asked = z.literal("1").optional();

export const OperationsWallQuerySchema = z.object({
  director: asked,
  stops: asked,
  warehouses: asked,
  pilot: z.enum(["sandbox", "off"]).optional(),
});
export type OperationsWallQuery = z.infer<typeof OperationsWallQuerySchema>;

export const WallOperatorDriversSchema = z.strictObject({
  rankingScope: z.string(),
  dispatchAvailable: z.boolean(),
  drivers: z.array(
    z.strictObject({
      tripId: uuid,
      driverName: z.string(),
      driverNameEn: z.string().nullish(),
      vehicleCode: text,
      vehicleNameEn: text,
      vehicleNameAr: text,
      positionStatus: z.enum(["fresh", "stale", "missing", "imprecise"]),
      workEmployeeId: uuid.nullable(),
    }),
  ),
});
export type WallOperatorDrivers = z.infer<typeof WallOperatorDriversSchema>;

export const OperationsWallDeliveryStopSchema = z.strictObject({
  id: uuid,
  lat: latitude,
  lng: longitude,
  stage: z.enum(["pending", "en_route", "arrived", "delivered"]),
});
export type OperationsWallDeliveryStop = z.infer<typeof OperationsWallDeliveryStopSchema>;

export const OperationsWallDeliveryStopDetailSchema = OperationsWallDeliveryStopSchema.extend({
  nextStopId: uuid.nullable(),
});
export type OperationsWallDeliveryStopDetail = z.infer<typeof OperationsWallDeliveryStopDetailSchema>;

export const OperationsWallWarehouseCodeSchema = LocationCodeParamsSchema.shape.code;

export const OperationsWallWarehouseSchema = z.strictObject({
  code: OperationsWallWarehouseCodeSchema,
  kind: z.enum(["warehouse", "branch"]),
  nameEn: z.string(),
  nameAr: z.string(),
  point: LocationPinSchema.nullable(),
  dispatchCount: count,
});
export type OperationsWallWarehouse = z.infer<typeof OperationsWallWarehouseSchema>;

export const WallFollowUpSchema = z.strictObject({
  action: z.enum(["call", "visit", "quote", "samples"]).nullable(),
  date: calendarDate.nullable(),
});
export type WallFollowUp = z.infer<typeof WallFollowUpSchema>;

const visitKind = z.enum(["sale", "hot", "cold", "visit"]);
const afterVisit = {
  followUp: WallFollowUpSchema.optional(),
  shopPhotoConfirmed: z.literal(true).optional(),
};

export const OperationsWallFieldSiteSchema = z.strictObject({
  id: uuid,
  lat: latitude,
  lng: longitude,
  source: z.enum(["shop", "visit"]),
  recordedDate: calendarDate,
  kind: visitKind.optional(),
  rating: z.int().min(1).max(5).optional(),
  ...afterVisit,
});
export type OperationsWallFieldSite = z.infer<typeof OperationsWallFieldSiteSchema>;

export const OperationsWallFieldSitesSchema = z.strictObject({
  sites: z.array(OperationsWallFieldSiteSchema),
  date: calendarDate,
  fromDate: calendarDate,
  limited: z.boolean(),
  rankingScope,
});
export type OperationsWallFieldSites = z.infer<typeof OperationsWallFieldSitesSchema>;

/** The day's work as it stands: what the office's screen shows. */
export const OperationsWallSnapshotSchema = z.strictObject({
  asOf: offsetDateTime,
  rankingScope,
  deliveryStops: z.array(OperationsWallDeliveryStopSchema).optional(),
  warehouses: z.array(OperationsWallWarehouseSchema).optional(),
  date: calendarDate,
  drivers: z.array(
    z.strictObject({
      id: uuid,
      label: z.string(),
      vehicleCode: text,
      vehicleClass: z.enum(VEHICLE_CLASSES).nullish(),
      attention: z.literal("dispatch_follow_up").optional(),
      position: WallPositionSchema.nullable(),
      source: z.enum(["sandbox", "tracker", "duty"]).optional(),
      motion: z
        .strictObject({
          speedKmh: z.number().min(0).nullable(),
          course: z.number().min(0).max(360).nullable(),
        })
        .optional(),
    }),
  ),
  trackerFeed: WallTrackerFeedSchema.optional(),
  visits: z.array(
    z.strictObject({
      id: uuid,
      ...WallPositionSchema.pick({ lat: true, lng: true, recordedAt: true }).shape,
      repCode: z.string(),
      kind: visitKind,
      ...afterVisit,
    }),
  ),
  leaderboard: z.array(
    z.strictObject({
      code: z.string(),
      name: z.string(),
      nameEn: z.string().optional(),
      visits: count,
      sales: count,
    }),
  ),
  totals: z.strictObject({ visits: count, sales: count, deliveredStops: count, plannedStops: count }),
});
export type OperationsWallSnapshot = z.infer<typeof OperationsWallSnapshotSchema>;

const rankedPerson = { rank, code: z.string(), name: z.string(), nameEn: z.string().optional() };

export const OperationsWallSalesRankingSchema = z.strictObject({
  period: z.literal("last_3_months"),
  rankingScope,
  from: calendarDate.nullable(),
  to: calendarDate.nullable(),
  dataAsOf: calendarDate.nullable(),
  provisional: z.boolean(),
  unranked: count,
  entries: z.array(z.strictObject({ ...rankedPerson, invoices: count })),
});
export type OperationsWallSalesRanking = z.infer<typeof OperationsWallSalesRankingSchema>;

export const WALL_HIGHLIGHT_METRICS = ["invoices", "customers", "visits", "deliveries"] as const;

export const OperationsWallTeamHighlightsSchema = z.strictObject({
  asOf: offsetDateTime,
  date: calendarDate,
  rankingScope,
  salesDataAsOf: calendarDate.nullable(),
  weeklyRecognition: WallWeeklyRecognitionSchema.nullish(),
  periods: z.array(
    z.strictObject({
      period: z.enum(["day", "week", "month"]),
      from: calendarDate,
      to: calendarDate,
      metrics: z.array(
        z.strictObject({
          metric: z.enum(WALL_HIGHLIGHT_METRICS),
          entries: z.array(z.strictObject({ ...rankedPerson, value: z.int().min(1) })),
        }),
      ),
    }),
  ),
});
export type OperationsWallTeamHighlights = z.infer<typeof OperationsWallTeamHighlightsSchema>;
