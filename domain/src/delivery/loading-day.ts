import * as z from "zod";
import { calendarDate, utcDateTime, uuid } from "../fields.ts";
import { LoadIssueSchema } from "./overrides.ts";
import { manifestVersion, TruckRefSchema } from "./trips.ts";

const revision = z.int().nonnegative();

export const LoadingProgressSchema = z.object({
  revision,
  startedAt: utcDateTime.nullable(),
  finishedAt: utcDateTime.nullable(),
});
export type LoadingProgress = z.infer<typeof LoadingProgressSchema>;

/** A loader's action, with the manifest and the progress it was based on. */
export const LoadingActionSchema = z.strictObject({
  action: z.enum(["start", "finish", "undoStart", "undoFinish"]),
  manifestVersion,
  revision,
});
export type LoadingAction = z.infer<typeof LoadingActionSchema>;

const LoadingStopSchema = z.object({
  id: uuid,
  sequence: z.int().min(1),
  destination: z.string().nullable(),
  destinationEn: z.string().nullish(),
  deliveryAt: utcDateTime.nullable(),
  invoiceNumbers: z.array(z.string()),
  requiresCorrection: z.boolean(),
  alreadyLoaded: z.boolean().optional(),
  missingInvoiceNumbers: z.array(z.string()),
  products: z.array(
    z.object({
      itemCode: z.string(),
      nameAr: z.string(),
      nameEn: z.string().nullable(),
      qty: z.number().positive(),
      unit: z.string().nullable(),
    }),
  ),
});
export type LoadingStop = z.infer<typeof LoadingStopSchema>;

export const LoadingTruckSchema = LoadingProgressSchema.extend({
  tripId: uuid,
  /** Whether the loader must confirm the loading. */
  requiresLoader: z.boolean().optional(),
  issues: z.array(LoadIssueSchema).optional(),
  truck: TruckRefSchema,
  manifestVersion,
  expectedStartAt: utcDateTime,
  expectedMinutes: z.int().positive(),
  stops: z.array(LoadingStopSchema),
});
export type LoadingTruck = z.infer<typeof LoadingTruckSchema>;

export const LoadingDaySchema = z.object({ date: calendarDate, trucks: z.array(LoadingTruckSchema) });
export type LoadingDay = z.infer<typeof LoadingDaySchema>;
