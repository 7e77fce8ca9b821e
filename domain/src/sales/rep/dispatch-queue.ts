/*
 * Checks what dispatchers exchange about delivery requests: the queue, the truck suggested for a
 * request, planning it onto a trip, rejecting it, and the figures on how fairly requests were
 * served. The queue's requests extend the salesman's delivery request with a customer of their own
 * shape. A suggestion names a truck and perhaps a trip, and the schema that assigns it takes the
 * same two fields back. Where one request passes an earlier one, a reason can go along, and the
 * fairness figures list such reasons.
 */
import * as z from "zod";
import { DispatchOverrideSchema } from "../../delivery/overrides.ts";
import { calendarDate, codeText, count, offsetDateTime, trimmedText, uuid } from "../../fields.ts";
import { DeliveryRequestSchema, REQUEST_STATUS_FILTERS } from "./delivery-requests.ts";
import { named } from "./record-fields.ts";

/**
 * `extend` replaces the whole `customer` object and doesn't merge the two. Contact fields of the
 * base, such as `receivers`, are therefore dropped in parsing unless they are listed here again.
 */
export const DispatchRequestSchema = DeliveryRequestSchema.extend({
  customer: z.object({
    customerNo: z.string(),
    ...named,
    mobile: z.string().nullable(),
    city: z.string().nullable(),
    district: z.string().nullable(),
    districtEn: z.string().nullish(),
  }),
});
export type DispatchRequest = z.infer<typeof DispatchRequestSchema>;

export const DispatchRequestsQuerySchema = z.object({
  status: z.enum(REQUEST_STATUS_FILTERS).default("open"),
  date: calendarDate.optional(),
});
export type DispatchRequestsQuery = z.infer<typeof DispatchRequestsQuerySchema>;

/**
 * Allows 200 requests, twice as many as a salesman's page, and carries no paging fields.
 */
export const DispatchRequestsSchema = z.object({ requests: z.array(DispatchRequestSchema).max(200) });
export type DispatchRequests = z.infer<typeof DispatchRequestsSchema>;

export const TruckSuggestionInputSchema = z.strictObject({ date: calendarDate });
export type TruckSuggestionInput = z.infer<typeof TruckSuggestionInputSchema>;

/**
 * A plain set of fields and no schema, so that it can be spread into both the suggestion's target
 * and its assignment. `tripId` may be null but not left out, so a truck without a trip has to be
 * stated.
 */
const truck = { truckCode: codeText, tripId: uuid.nullable() };
export const SuggestedTruckTargetSchema = z.object(truck);
export type SuggestedTruckTarget = z.infer<typeof SuggestedTruckTargetSchema>;

/**
 * `source` is required even when `target` is null, so an answer without a truck still tells where
 * it came from.
 */
export const TruckSuggestionSchema = z.object({
  /** Null when nothing fits. */
  target: SuggestedTruckTargetSchema.nullable(),
  source: z.enum(["rules", "model"]),
});
export type TruckSuggestion = z.infer<typeof TruckSuggestionSchema>;

/**
 * Shared by the jump reasons, where it is made optional, and by the rejection, where it is
 * required.
 */
const reason = trimmedText(1, 300);

/**
 * Strict, so a suggestion can't be sent back whole: its `source` would be an unknown key. The date
 * must be given again.
 */
export const AssignSuggestedTruckSchema = z.strictObject({
  ...truck,
  /** Why the request goes ahead of earlier ones. */
  jumpReason: reason.optional(),
  date: calendarDate,
});
export type AssignSuggestedTruck = z.infer<typeof AssignSuggestedTruckSchema>;

/** Plans a request onto a trip. */
export const RequestPlanSchema = z.strictObject({
  tripId: uuid,
  jumpReason: reason.optional(),
  siteId: uuid.optional(),
  receiverContactId: uuid.optional(),
  /** The stop's place on the trip. */
  position: z.int().min(1).optional(),
});
export type RequestPlan = z.infer<typeof RequestPlanSchema>;

/**
 * A rejection without a reason fails, as does one with further keys.
 */
export const RequestRejectSchema = z.strictObject({ reason });
export type RequestReject = z.infer<typeof RequestRejectSchema>;

/** How every salesman's requests were served, and which went ahead of others. */
export const DeliveryFairnessSchema = z.object({
  jumpTotal: count,
  overrideTotal: count,
  overrides: z.array(DispatchOverrideSchema),
  weeks: z.array(
    z.object({
      week: calendarDate,
      salesman: z.string(),
      salesmanEn: z.string().nullable(),
      requested: z.number(),
      dispatched: z.number(),
      delivered: z.number(),
      dispatchHours: z.number().nullable(),
      deliveryHours: z.number().nullable(),
      jumps: z.number(),
    }),
  ),
  jumps: z.array(
    z.object({
      number: z.string(),
      /** The number of the earlier request that had to wait. */
      earlier: z.string(),
      reason: z.string(),
      actor: z.string(),
      at: offsetDateTime,
    }),
  ),
});
export type DeliveryFairness = z.infer<typeof DeliveryFairnessSchema>;
