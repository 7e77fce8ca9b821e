import * as z from "zod";
import { calendarDate, codeText, trimmedText, uuid } from "../fields.ts";
import { EmployeeRefSchema, TripDetailSchema, TripSummarySchema, TruckRefSchema } from "./trips.ts";
import {
  EXCEPTION_LIST_MAX,
  STOP_BATCH_MAX,
  STOP_SIZES,
  STOP_STATUSES,
  TRIP_STATUSES,
  TRIP_STOPS_MAX,
} from "./vocabulary.ts";

const text = z.string().nullable();
const optionalText = z.string().nullish();
const note = trimmedText(0, 500).nullish();
/** Why a stop is planned ahead of its turn in the queue. */
const jumpReason = trimmedText(1, 300).optional();

export const invoiceNumber = trimmedText(1, 40);

export const StopSizeSchema = z.literal(STOP_SIZES);

export const TripCreateSchema = z.strictObject({
  date: calendarDate,
  truckCode: codeText,
  driverCode: codeText.optional(),
  originCode: codeText.optional(),
  notes: note,
});
export type TripCreate = z.infer<typeof TripCreateSchema>;

export const TripUpdateSchema = z.strictObject({
  truckCode: codeText.optional(),
  driverCode: codeText.optional(),
  originCode: codeText.optional(),
  notes: note,
  status: z.literal("cancelled").optional(),
});
export type TripUpdate = z.infer<typeof TripUpdateSchema>;

export const StopCreateSchema = z.strictObject({
  jumpReason,
  siteId: uuid,
  receiverContactId: uuid.nullish(),
  invoiceNumbers: z.array(invoiceNumber).max(30).default([]),
  deliveryNote: note,
  size: StopSizeSchema.optional(),
});
export type StopCreate = z.infer<typeof StopCreateSchema>;

export const StopUpdateSchema = z.strictObject({
  siteId: uuid.optional(),
  receiverContactId: uuid.nullish(),
  invoiceNumbers: z.array(invoiceNumber).max(30).optional(),
  deliveryNote: note,
  size: StopSizeSchema.optional(),
  status: z.literal("skipped").optional(),
});
export type StopUpdate = z.infer<typeof StopUpdateSchema>;

export const StopBatchCreateSchema = z.strictObject({
  stops: z.array(StopCreateSchema).min(1).max(STOP_BATCH_MAX),
  jumpReason,
});
export type StopBatchCreate = z.infer<typeof StopBatchCreateSchema>;

export const StopReplanSchema = z.strictObject({
  stopIds: z.array(uuid).min(1).max(STOP_BATCH_MAX),
  jumpReason,
});
export type StopReplan = z.infer<typeof StopReplanSchema>;

/** A trip's stops in their new delivery order. */
export const SequenceSchema = z.strictObject({ stopIds: z.array(uuid).min(1).max(TRIP_STOPS_MAX) });
export type Sequence = z.infer<typeof SequenceSchema>;

export const StopMoveSchema = z.strictObject({ tripId: uuid, position: z.int().min(1).optional() });
export type StopMove = z.infer<typeof StopMoveSchema>;

/** Both trips as they stand after the move. */
export const StopMoveResultSchema = z.object({ from: TripDetailSchema, to: TripDetailSchema });
export type StopMoveResult = z.infer<typeof StopMoveResultSchema>;

export const ReplanStopSchema = z.object({
  id: uuid,
  tripId: uuid,
  date: calendarDate,
  sequence: z.int(),
  size: z.number(),
  status: z.enum(STOP_STATUSES),
  tripStatus: z.enum(TRIP_STATUSES),
  failureReason: text,
  failureNote: text,
  customerNo: text,
  customerName: text,
  customerNameEn: optionalText,
  district: optionalText,
  districtEn: optionalText,
  site: z
    .object({
      id: uuid,
      label: z.string(),
      nameEn: optionalText,
      projectName: text,
      projectNameEn: optionalText,
    })
    .nullable(),
  invoiceNumbers: z.array(z.string()).max(30),
  truck: TruckRefSchema.nullable(),
  driver: EmployeeRefSchema.nullable(),
});
export type ReplanStop = z.infer<typeof ReplanStopSchema>;

export const UnfinishedTripSchema = TripSummarySchema.pick({
  id: true,
  date: true,
  status: true,
  publishedAt: true,
  truck: true,
  driver: true,
}).extend({
  /** Number of stops still to be served. */
  open: z.int(),
});
export type UnfinishedTrip = z.infer<typeof UnfinishedTripSchema>;

/** Stops to replan and trips left unfinished; the totals count what the lists leave out as well. */
export const DispatchExceptionsSchema = z.object({
  date: calendarDate,
  since: calendarDate,
  replan: z.array(ReplanStopSchema).max(EXCEPTION_LIST_MAX),
  replanTotal: z.int(),
  queueKeys: z.array(z.string()).optional(),
  unfinished: z.array(UnfinishedTripSchema).max(EXCEPTION_LIST_MAX),
  unfinishedTotal: z.int(),
});
export type DispatchExceptions = z.infer<typeof DispatchExceptionsSchema>;
