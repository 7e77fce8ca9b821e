import * as z from "zod";
import { afterFields, offsetDateTime, uuid } from "../fields.ts";

/** Why position sharing was interrupted. */
export const DiagnosticReasonSchema = z.enum([
  "service_stopped",
  "approximate_location",
  "foreground_notice_missing",
  "rebooted",
  "location_stale",
  "permission_lost",
  "location_disabled",
  "notification_denied",
  "background_restricted",
  "unknown",
]);
export type DiagnosticReason = z.infer<typeof DiagnosticReasonSchema>;

/** The phone keeps unsent reports, error codes and transitions this long. */
export const DIAGNOSTIC_RETENTION_DAYS = 7;

/** Families of phones, then the single models that are told apart. */
export const DIAGNOSTIC_MODELS = [
  "samsung_galaxy",
  "xiaomi_redmi",
  "xiaomi",
  "oppo",
  "realme",
  "vivo",
  "huawei",
  "honor",
  "motorola",
  "pixel",
  "iphone",
  "other",
  "moto_g05",
  "galaxy_a14",
  "galaxy_a15",
  "galaxy_a16",
  "galaxy_a32",
  "redmi_note_13",
  "redmi_13c",
  "oppo_a78",
  "realme_c55",
  "honor_x8b",
  "pixel_8",
  "iphone_se_3",
] as const;
export type DiagnosticModel = (typeof DIAGNOSTIC_MODELS)[number];

/** The interruption reasons and what goes wrong in the phone's own machinery. */
export const DIAGNOSTIC_ERRORS = [
  "service_stopped",
  "approximate_location",
  "foreground_notice_missing",
  "rebooted",
  "watchdog_failed",
  "location_stale",
  "permission_lost",
  "location_disabled",
  "background_restricted",
  "notification_denied",
  "restart_failed",
  "upload_failed",
  "duty_positions_discarded",
  "sensor_unavailable",
  "power_save_location",
  "unknown",
] as const;
export type DiagnosticError = (typeof DIAGNOSTIC_ERRORS)[number];

export const DIAGNOSTIC_TRANSITIONS = [
  "duty_started",
  "trip_started",
  "tracking_started",
  "tracking_stopped",
  "tracking_resumed",
  "trip_ended",
  "duty_ended",
] as const;
export type DiagnosticTransition = (typeof DIAGNOSTIC_TRANSITIONS)[number];

const version = z
  .string()
  .max(20)
  .regex(/^\d{1,3}(?:\.\d{1,3}){0,3}$/);
const tally = z.int().min(0).max(1_000_000);

export const DriverDiagnosticSchema = z
  .strictObject({
    reportId: uuid,
    dutyId: uuid.nullable(),
    tripId: uuid.nullable(),
    occurredAt: offsetDateTime,
    kind: z.enum(["manual", "crash", "tracking_interrupted"]),
    reason: DiagnosticReasonSchema.nullable(),
    os: z.enum(["android", "ios"]),
    osVersion: version,
    appVersion: version,
    appBuild: z.int().min(1).max(2_147_483_647).optional(),
    model: z.enum(DIAGNOSTIC_MODELS),
    /** Today's duty positions: sent, newly stored, recorded, retired and held. */
    fleet: z
      .strictObject({ sent: tally, stored: tally, recorded: tally, retired: tally, held: tally })
      .optional(),
    transitions: z.array(z.enum(DIAGNOSTIC_TRANSITIONS)).max(20),
    errors: z.array(z.enum(DIAGNOSTIC_ERRORS)).max(50),
  })
  .refine(
    ({ kind, reason, dutyId, tripId }) =>
      (reason !== null) === (kind === "tracking_interrupted") && (kind === "manual" || !!(dutyId || tripId)),
    { error: "Invalid diagnostic context", ...afterFields },
  );
export type DriverDiagnostic = z.infer<typeof DriverDiagnosticSchema>;
