import * as z from "zod";
import { afterFields, count, latitude, longitude, offsetDateTime, uuid } from "../fields.ts";

/** Drivers consent to a notice that names these times: a changed notice needs a new `DRIVER_NOTICE_VERSION`. */
export const DRIVER_DUTY = {
  /** Time without contact after which a truck's contact is overdue. */
  contactOverdueMs: 5 * 60_000,
  /** Spacing of positions while moving and once parked. */
  movingIntervalMs: 15_000,
  parkedIntervalMs: 60_000,
  /** Standstill after which a truck counts as parked. */
  parkedAfterMs: 2 * 60_000,
  movingMinKmh: 3,
  /** A duty ends this long after its last trip, and at the latest this long after its start. */
  afterTripMs: 30 * 60_000,
  maxMs: 14 * 3_600_000,
  retentionDays: 30,
} as const;

const amount = z.number().nonnegative();

/** What happened between two positions. Braking is negative, a turn to the right positive. */
export const DutyMotionSchema = z.strictObject({
  sampleCount: count,
  peakLongitudinalMps2: z.number().nullable(),
  meanLongitudinalMps2: z.number().nullable(),
  peakLateralMps2: z.number().nullable(),
  meanLateralMps2: z.number().nullable(),
  peakTotalG: amount.nullable(),
  peakRotationDps: amount.nullable(),
});
export type DutyMotion = z.infer<typeof DutyMotionSchema>;

export const DutyPositionSchema = z.strictObject({
  clientId: uuid,
  recordedAt: offsetDateTime,
  tripId: uuid.nullable(),
  lat: latitude,
  lng: longitude,
  accuracyM: amount,
  speedKmh: amount.nullable(),
  headingDeg: z.number().min(0).max(360).nullable(),
  altitudeM: z.number().nullable(),
  batteryPct: z.number().min(0).max(100).nullable(),
  charging: z.boolean().nullable(),
  motion: DutyMotionSchema,
});
export type DutyPosition = z.infer<typeof DutyPositionSchema>;

export const DutyTransitionSchema = z.strictObject({
  clientId: uuid,
  recordedAt: offsetDateTime,
  kind: z.enum(["start", "trip_start", "trip_finish", "tracking_on", "tracking_off", "end"]),
  tripId: uuid.nullable(),
});
export type DutyTransition = z.infer<typeof DutyTransitionSchema>;

export const DriverDutyBatchSchema = z
  .strictObject({
    dutyId: uuid,
    startedAt: offsetDateTime,
    transitions: z.array(DutyTransitionSchema).max(100),
    positions: z.array(DutyPositionSchema).max(100),
  })
  .refine(({ transitions, positions }) => sameIdSameRecord([...transitions, ...positions]), {
    error: "Conflicting duty record ids",
    ...afterFields,
  });
export type DriverDutyBatch = z.infer<typeof DriverDutyBatchSchema>;

/**
 * Whether records with the same id are the same. Their texts are compared, since parsed records have their keys in
 * declared order.
 */
function sameIdSameRecord(records: readonly { clientId: string }[]): boolean {
  const texts = new Map<string, string>();
  return records.every((record) => {
    const text = JSON.stringify(record);
    const earlier = texts.get(record.clientId) ?? text;
    texts.set(record.clientId, earlier);
    return earlier === text;
  });
}

/** Why the server did not store a record. */
export const DutyDispositionReasonSchema = z.enum([
  "trip_mismatch",
  "tracking_off",
  "outside_shift",
  "future",
  "cadence",
  "duplicate",
  "not_driver",
  "duty_pending",
  "invalid_transition",
]);
export type DutyDispositionReason = z.infer<typeof DutyDispositionReasonSchema>;

/** Why one record was not stored, or not yet. */
export const DutyDisposition = z.object({ clientId: uuid, reason: DutyDispositionReasonSchema });
export type DutyDisposition = z.infer<typeof DutyDisposition>;

const DutyReceiptSchema = z.object({
  accepted: z.array(uuid),
  /** The accepted records that were stored, the accepted ones that were not, and those that were not accepted. */
  recorded: z.array(uuid).optional(),
  retired: z.array(uuid).optional(),
  held: z.array(uuid).optional(),
  stored: z.object({ transitions: count, positions: count }).optional(),
  discarded: z.array(DutyDisposition).optional(),
  deferred: z.array(DutyDisposition).optional(),
  dropped: z.partialRecord(DutyDispositionReasonSchema, count).optional(),
  serverTripId: uuid.nullish(),
});

/** The receipt of a batch: the phone removes what was accepted and sends again what was held. */
export const DriverDutyAckSchema = DutyReceiptSchema.superRefine((receipt, context) => {
  const refuse = (message: string) => context.addIssue({ code: "custom", message });
  if (!settlesEachIdOnce(receipt)) refuse("Invalid duty receipt partition");
  if (!explainsEachId(receipt)) refuse("Invalid duty receipt diagnostics");
}, afterFields);
export type DriverDutyAck = z.infer<typeof DriverDutyAckSchema>;

function settlesEachIdOnce({ accepted, recorded, retired, held }: z.infer<typeof DutyReceiptSchema>) {
  if (!recorded && !retired && !held) return true;
  if (!recorded || !retired || !held) return false;
  const named = [...recorded, ...retired, ...held];
  return new Set(named).size === named.length && sameIds(accepted, [...recorded, ...retired]);
}

function explainsEachId(receipt: z.infer<typeof DutyReceiptSchema>) {
  const { recorded, retired, held, stored, discarded, deferred, dropped, serverTripId } = receipt;
  if (!stored && !discarded && !deferred && !dropped && serverTripId === undefined) return true;
  if (!recorded || !retired || !held || !stored || !discarded || !deferred || !dropped) return false;
  return (
    sameIds(idsOf(discarded), retired) &&
    sameIds(idsOf(deferred), held) &&
    stored.transitions + stored.positions <= recorded.length &&
    DutyDispositionReasonSchema.options.every(
      (reason) => discarded.filter((entry) => entry.reason === reason).length === (dropped[reason] ?? 0),
    )
  );
}

const idsOf = (entries: readonly DutyDisposition[]) => entries.map(({ clientId }) => clientId);

/** Whether `ids` holds the same ids as `others`, each only once. */
function sameIds(ids: readonly string[], others: readonly string[]): boolean {
  const distinct = new Set(ids);
  return (
    distinct.size === ids.length && ids.length === others.length && others.every((id) => distinct.has(id))
  );
}
