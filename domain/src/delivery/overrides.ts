import * as z from "zod";
import { calendarDate, codeText, count, queryNumber, trimmedText, utcDateTime, uuid } from "../fields.ts";

/** A change to a planned trip that someone entitled has to approve. */
export const DispatchChangeSchema = z.discriminatedUnion("type", [
  z.strictObject({ type: z.literal("move_stop"), stopId: uuid, targetTripId: uuid }),
  z.strictObject({ type: z.literal("move_day"), stopId: uuid, date: calendarDate }),
  z.strictObject({ type: z.literal("swap_truck"), targetTripId: uuid.optional() }),
  z.strictObject({ type: z.literal("swap_driver"), targetTripId: uuid.optional() }),
  z.strictObject({ type: z.literal("queue_jump"), stopId: uuid, requestId: uuid }),
  z.strictObject({ type: z.literal("remove_stop"), stopId: uuid }),
]);
export type DispatchChange = z.infer<typeof DispatchChangeSchema>;

export const DispatchOverrideWriteSchema = z.strictObject({
  clientId: uuid,
  tripId: uuid,
  change: DispatchChangeSchema,
  reason: trimmedText(1, 500),
});
export type DispatchOverrideWrite = z.infer<typeof DispatchOverrideWriteSchema>;

export const DispatchOverrideSchema = z.object({
  id: uuid,
  tripId: uuid,
  branchCode: z.string(),
  date: calendarDate,
  change: DispatchChangeSchema,
  reason: z.string(),
  requestedBy: z.string(),
  /** Whether the user who reads this record may decide on the change. */
  canApprove: z.boolean(),
  requestedAt: utcDateTime,
  status: z.enum(["pending", "applied", "rejected"]),
  decidedBy: z.string().nullable(),
  decidedAt: utcDateTime.nullable(),
  reference: z.string(),
});
export type DispatchOverride = z.infer<typeof DispatchOverrideSchema>;

export const DispatchOverrideListSchema = z.object({
  overrides: z.array(DispatchOverrideSchema),
  total: count,
});
export type DispatchOverrideList = z.infer<typeof DispatchOverrideListSchema>;

export const DispatchOverrideQuerySchema = z.object({
  branchCode: codeText.optional(),
  date: calendarDate.optional(),
  weeks: queryNumber(z.int().min(1).max(12)).optional(),
});
export type DispatchOverrideQuery = z.infer<typeof DispatchOverrideQuerySchema>;

const kind = z.enum(["missing", "extra"]);

/** A difference between the loading sheet and the truck; open while it has no resolution. */
export const LoadIssueSchema = z.object({
  id: uuid,
  kind,
  item: z.string(),
  reportedAt: utcDateTime,
  resolution: z.string().nullable(),
});
export type LoadIssue = z.infer<typeof LoadIssueSchema>;

export const LoadIssueWriteSchema = z.strictObject({ clientId: uuid, kind, item: trimmedText(1, 300) });
export type LoadIssueWrite = z.infer<typeof LoadIssueWriteSchema>;
