/*
 * Checks what the phone reports about adaptive recording and derives the types from the same
 * schemas. One schema covers the request now in force, the other a trace of fix counts with its
 * events. Both build on shared number rules for times, counts and intervals, and the trace and its
 * events must pass the same sum check.
 */
import { z } from "zod";

/**
 * What the location service tells about adaptive recording: during a duty the phone itself records often on the road
 * and seldom while parked, and keeps a short trace of these changes.
 */
const instant = z.int().min(1).max(8_640_000_000_000_000);
const count = z.int().min(0);
const interval = z.int().min(1).max(3_600_000);

/**
 * Fields with `catch(null)` turn null when their value doesn't fit, so a `fastIntervalMs` of 0
 * costs only that field. A bad `mode`, `reason` or `wakeArmed` rejects the whole request.
 */
export const DutyRequestSchema = z.object({
  mode: z.enum(["unknown", "fast", "parked"]),
  changedAt: instant.nullable(),
  reason: z.enum(["registering", "registered", "stationary", "motion_wake", "gps_wake", "request_failed"]),
  fastReason: z
    .enum([
      "collecting_evidence",
      "inaccurate_fix",
      "fix_gap",
      "movement",
      "wake_unavailable",
      "wake_not_armed",
      "request_pending",
      "request_failed",
    ])
    .nullable(),
  wakeArmed: z.boolean(),
  wake: z.enum(["significant_motion", "motion_detect", "gps_only"]).nullable().catch(null),
  lastFixAt: instant.nullable().catch(null),
  fastIntervalMs: interval.nullable().catch(null),
  parkedIntervalMs: interval.nullable().catch(null),
});

/** "inactive": no adaptive request runs; "unavailable": the phone can't tell. */
export type NativeDutyRequest =
  { kind: "inactive" } | { kind: "unavailable" } | ({ kind: "request" } & z.infer<typeof DutyRequestSchema>);

const fixCounts = {
  fixes: count,
  within25: count,
  over25: count,
  unknownAccuracy: count,
  lastFixAt: instant.nullable(),
};
/**
 * A fix without a known accuracy has its own count, so the sum is exact: 10 fixes pass as 7 + 2 +
 * 1, but not as 7 + 2 + 0.
 */
const addsUp = ({
  fixes,
  within25,
  over25,
  unknownAccuracy,
}: Record<"fixes" | "within25" | "over25" | "unknownAccuracy", number>) =>
  fixes === within25 + over25 + unknownAccuracy;

/**
 * One event whose counts don't add up rejects the whole trace, and so does a 33rd event; the list
 * isn't cut short.
 */
export const GpsTraceSchema = z
  .object({
    ...fixCounts,
    events: z
      .array(
        z
          .object({
            ...fixCounts,
            at: instant,
            request: count,
            action: z.enum(["register", "remove"]),
            outcome: z.enum(["requested", "applied", "failed"]),
            mode: z.enum(["fast", "parked", "none"]),
            reason: z.enum([
              "registered",
              "stationary",
              "motion_wake",
              "gps_wake",
              "request_failed",
              "options_changed",
              "unregistered",
            ]),
          })
          .refine(addsUp),
      )
      .max(32),
  })
  .refine(addsUp);
export type GpsTrace = z.infer<typeof GpsTraceSchema>;
