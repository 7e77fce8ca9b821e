import * as z from "zod";
import { count, utcDateTime } from "../../fields.ts";

/** Where a customer's pin came from. */
export const CUSTOMER_PIN_SOURCES = ["site", "google", "no_match", "salesman"] as const;

/** Why a run that gives customers their pins has stopped. */
export const CUSTOMER_PIN_STOPS = [
  "done",
  "time",
  "maps_unavailable",
  "maps_refused",
  "maps_errors",
  "failed",
] as const;

export const CustomerPinsRunSchema = z.object({
  startedAt: utcDateTime,
  /** Null while the run goes on. */
  finishedAt: utcDateTime.nullable(),
  fromSites: count,
  geocoded: count,
  noMatch: count,
  errors: count,
  stoppedBy: z.enum(CUSTOMER_PIN_STOPS).nullable(),
});
export type CustomerPinsRun = z.infer<typeof CustomerPinsRunSchema>;

export const CustomerPinsStatusSchema = z.object({
  customers: count,
  pinned: count,
  fromSites: count,
  fromGoogle: count,
  pending: count,
  noMatch: count,
  noShortAddress: count,
  mapsConfigured: z.boolean(),
  running: z.boolean(),
  lastRun: CustomerPinsRunSchema.nullable(),
});
export type CustomerPinsStatus = z.infer<typeof CustomerPinsStatusSchema>;
