import * as z from "zod";
import { calendarDate, count, latitude, longitude, offsetDateTime, trimmedText, uuid } from "../fields.ts";
import { TRIP_TRACKING_MAX_MS } from "./vocabulary.ts";

/** The acceleration of 1 g. */
export const STANDARD_GRAVITY_MPS2 = 9.80665;

/** The thresholds of driving safety. Times in ms, speeds in the unit their name ends in. */
export const DRIVING_SAFETY = {
  gpsIntervalMs: 1000,
  motionIntervalMs: 50,
  maxAccuracyM: 25,
  /** Longest gap between two fixes of one stretch. */
  maxGapMs: 3000,
  /** Shortest time over which a course over ground is compared with a heading. */
  courseBaselineMs: 2000,
  trajectoryWindowMs: 4000,

  /** From this speed the vehicle counts as moving, once enough legs in one direction have confirmed it. */
  movementMinMps: 2,
  movementSteps: 3,
  movementWindowMs: 30_000,
  movementDirectness: 0.85,
  maxSpeedErrorMps: 2,
  maxSpeedErrorFraction: 0.35,

  brakingMps2: -3,
  brakingMinKmh: 15,
  brakingHoldMs: 1000,
  brakingHoldToleranceMs: 150,
  accelerationMps2: 2.5,
  turnMps2: 3,
  turnMinKmh: 20,

  speedLimitKmh: 100,
  speedingHoldMs: 30_000,
  speedingEndMs: 5000,
  speedingHysteresisKmh: 3,

  impactG: 4,
  impactMinKmh: 20,
  impactLookbackMs: 10_000,
  /** An impact shortly after a free fall is a dropped phone. */
  freeFallG: 0.3,
  freeFallMs: 150,
  freeFallLookbackMs: 1000,

  /** A crash by GPS alone: a drop from one speed to the other in this time, then a standstill. */
  crashFromKmh: 50,
  crashToKmh: 5,
  crashDropMs: 2000,
  stationaryMaxKmh: 1,
  stationaryMs: 30_000,

  /** Time the driver has to say whether help is needed. */
  answerMs: 30_000,
  eventRetentionDays: 90,
  alertRetentionDays: 365,
} as const;

/** Error code of an upload whose trip the server does not know. */
export const SAFETY_TRIP_UNKNOWN = "trip_unknown";

export const DrivingKindSchema = z.enum(["braking", "acceleration", "turn", "speeding"]);
export type DrivingKind = z.infer<typeof DrivingKindSchema>;

export const SafetySourceSchema = z.enum(["gps", "motion", "gps+motion"]);
export type SafetySource = z.infer<typeof SafetySourceSchema>;

export const SafetyAnswerSchema = z.enum(["ok", "help", "no_answer"]);
export type SafetyAnswer = z.infer<typeof SafetyAnswerSchema>;

const amount = z.number().nonnegative();

export const DrivingEventSchema = z.strictObject({
  clientId: uuid,
  kind: DrivingKindSchema,
  recordedAt: offsetDateTime,
  durationMs: z.int().min(0).max(TRIP_TRACKING_MAX_MS),
  /** Acceleration in m/s², or the highest speed in km/h of a speeding event. */
  peak: z.number(),
  speedKmh: amount,
  source: SafetySourceSchema,
  lat: latitude,
  lng: longitude,
});
export type DrivingEvent = z.infer<typeof DrivingEventSchema>;

export const CrashRecordSchema = z.strictObject({
  clientId: uuid,
  recordedAt: offsetDateTime,
  lat: latitude,
  lng: longitude,
  speedBeforeKmh: amount,
  /** Null when GPS alone showed the crash. */
  peakG: amount.nullable(),
  source: SafetySourceSchema,
  answer: SafetyAnswerSchema,
  answeredAt: offsetDateTime.optional(),
});
export type CrashRecord = z.infer<typeof CrashRecordSchema>;

/** What the phone's sensors can do; null where asking them failed. */
export const TripSafetySensorsSchema = z.strictObject({
  accelerometer: z.boolean().nullable(),
  gyroscope: z.boolean().nullable(),
  deviceMotion: z.boolean().nullable(),
  accelerometerMaxG: z.number().positive().nullable(),
  impactThresholdG: z.number().positive(),
});
export type TripSafetySensors = z.infer<typeof TripSafetySensorsSchema>;

export const SafetyDistanceSchema = z.strictObject({
  clientId: uuid,
  recordedAt: offsetDateTime,
  distanceMeters: amount,
  sensors: TripSafetySensorsSchema.optional(),
});
export type SafetyDistance = z.infer<typeof SafetyDistanceSchema>;

export const SafetyBatchSchema = z.strictObject({
  tripId: uuid,
  events: z.array(DrivingEventSchema).max(50),
  crashes: z.array(CrashRecordSchema).max(10),
  distances: z.array(SafetyDistanceSchema).max(50),
});
export type SafetyBatch = z.infer<typeof SafetyBatchSchema>;

/** The ids the server has stored; the phone sends the others again. */
export const SafetyAckSchema = z.object({ accepted: z.array(uuid) });
export type SafetyAck = z.infer<typeof SafetyAckSchema>;

/** A later or changed answer to a crash that was already sent. */
export const SafetyResponseSchema = z.strictObject({
  tripId: uuid,
  clientId: uuid,
  answer: SafetyAnswerSchema.exclude(["no_answer"]),
  revision: z.int().positive(),
  answeredAt: offsetDateTime,
});
export type SafetyResponse = z.infer<typeof SafetyResponseSchema>;

export const SafetyDriverContactSchema = z.object({ phone: z.string().nullable() });
export type SafetyDriverContact = z.infer<typeof SafetyDriverContactSchema>;

export const SafetyHandleSchema = z.strictObject({ note: trimmedText(1, 300) });
export type SafetyHandle = z.infer<typeof SafetyHandleSchema>;

/** A crash as the dispatch desk sees it. */
export const DispatchSafetyAlertSchema = CrashRecordSchema.extend({
  answeredAt: offsetDateTime.nullable(),
  id: uuid,
  tripId: uuid,
  driverCode: z.string(),
  driverName: z.string(),
  driverNameEn: z.string().nullish(),
  vehicleCode: z.string().nullable(),
  status: z.enum(["open", "resolved_by_driver", "handled"]),
  handledAt: offsetDateTime.nullable(),
  handledBy: z.string().nullable(),
  note: z.string().nullable(),
});
export type DispatchSafetyAlert = z.infer<typeof DispatchSafetyAlertSchema>;

export const DispatchSafetyAlertsSchema = z.object({ alerts: z.array(DispatchSafetyAlertSchema) });
export type DispatchSafetyAlerts = z.infer<typeof DispatchSafetyAlertsSchema>;

export const TripDrivingEventsSchema = z.object({
  events: z.array(DrivingEventSchema),
  alerts: z.array(DispatchSafetyAlertSchema),
  distanceMeters: amount,
  sensors: TripSafetySensorsSchema.nullish(),
});
export type TripDrivingEvents = z.infer<typeof TripDrivingEventsSchema>;

export const SafetyWeekQuerySchema = z.object({ from: calendarDate });
export type SafetyWeekQuery = z.infer<typeof SafetyWeekQuerySchema>;

export const DriverSafetyWeekSchema = z.object({
  driverCode: z.string(),
  driverName: z.string(),
  driverNameEn: z.string().nullish(),
  distanceMeters: amount,
  eventCount: count,
  eventsPer100Km: amount.nullable(),
  speedingMinutes: amount,
  alerts: count,
  handled: count,
  resolvedByDriver: count,
  open: count,
  incidents: z.array(DispatchSafetyAlertSchema),
});
export type DriverSafetyWeek = z.infer<typeof DriverSafetyWeekSchema>;

export const WeeklySafetySchema = z.object({ from: calendarDate, drivers: z.array(DriverSafetyWeekSchema) });
export type WeeklySafety = z.infer<typeof WeeklySafetySchema>;
