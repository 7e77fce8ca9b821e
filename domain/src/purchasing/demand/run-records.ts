/*
 * Zod schemas for demand runs and for the answers built from them, with each static type inferred
 * from its schema so that the two change together. The run record is the common base: the profile
 * response extends it for `latest` and reuses it for `active` and `runs`.
 */
import * as z from "zod";
import { count, utcDateTime, uuid } from "../../fields.ts";
import { ITEM_STATUSES } from "../../foundation/vocabularies.ts";
import { DemandProfileSchema } from "./profile-records.ts";
import { DEMAND_RUN_STATUSES, DEMAND_RUN_TRIGGERS } from "./vocabulary.ts";

/**
 * A `nullable` field must be present even when it is null, whereas `errorCode` may be left out but
 * can't be null.
 */
export const DemandRunSchema = z.object({
  id: uuid,
  status: z.enum(DEMAND_RUN_STATUSES),
  trigger: z.enum(DEMAND_RUN_TRIGGERS),
  /** The import that set the run off. */
  importRunId: uuid.nullable(),
  requestedBy: z.string().nullable(),
  createdAt: utcDateTime,
  startedAt: utcDateTime.nullable(),
  finishedAt: utcDateTime.nullable(),
  durationMs: count.nullable(),
  engineVersion: z.string().nullable(),
  error: z.string().nullable(),
  errorCode: z.enum(["not_started", "timed_out", "failed"]).optional(),
  stats: z.record(z.string(), z.number()),
  rerunRequested: z.boolean(),
});
export type DemandRun = z.infer<typeof DemandRunSchema>;

export const DemandItemRefSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  category: z.string().nullable(),
  unit: z.string().nullable(),
  status: z.enum(ITEM_STATUSES),
});
export type DemandItemRef = z.infer<typeof DemandItemRefSchema>;

/**
 * `latest` is either null or a run with both its profile and its items; a run without a profile
 * fits only `active` or `runs`. A list of 21 runs fails the parse, so cut it to 20 beforehand.
 */
export const DemandProfileResponseSchema = z.object({
  latest: DemandRunSchema.extend({
    profile: DemandProfileSchema,
    /** The items that the profile names. */
    items: z.array(DemandItemRefSchema),
  }).nullable(),
  active: DemandRunSchema.nullable(),
  runs: z.array(DemandRunSchema).max(20),
});
export type DemandProfileResponse = z.infer<typeof DemandProfileResponseSchema>;

export const DemandRunStartSchema = z.object({ run: DemandRunSchema, started: z.boolean() });
export type DemandRunStart = z.infer<typeof DemandRunStartSchema>;
