/*
 * Describes monthly sales targets in three forms: as they are read, as they are asked for by
 * number of months, and as they are written, where limits apply that reading doesn't repeat.
 */
import * as z from "zod";
import { YEAR_MONTH } from "../../date-shapes.ts";
import { queryNumber } from "../../fields.ts";

const month = z.string().regex(YEAR_MONTH, "yearMonth must be YYYY-MM");

/** What a salesman is to reach in one month; null where nothing is set. */
export const SalesTargetSchema = z.object({
  yearMonth: month,
  netSalesTarget: z.number().nullable(),
  visitsTarget: z.int().nullable(),
  newCustomersTarget: z.int().nullable(),
});
export type SalesTarget = z.infer<typeof SalesTargetSchema>;

/**
 * Without a number of months the answer covers 6; the upper limit of 24 matches the longest list
 * in SalesTargetsSchema.
 */
export const SalesTargetsQuerySchema = z.object({
  months: queryNumber(z.int().min(1).max(24)).default(6),
});
export type SalesTargetsQuery = z.infer<typeof SalesTargetsQuerySchema>;

export const SalesTargetsSchema = z.object({
  employeeCode: z.string(),
  months: z.array(SalesTargetSchema).max(24),
});
export type SalesTargets = z.infer<typeof SalesTargetsSchema>;

/**
 * A target of 0 is a real value, distinct from null and from an omitted field.
 */
const target = z.int().min(0).max(10_000).nullish();

export const SalesTargetWriteSchema = z.strictObject({
  yearMonth: month,
  netSalesTarget: z.number().min(0).max(1_000_000_000).nullish(),
  visitsTarget: target,
  newCustomersTarget: target,
});
export type SalesTargetWrite = z.infer<typeof SalesTargetWriteSchema>;
