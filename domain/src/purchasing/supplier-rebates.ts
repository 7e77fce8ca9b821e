/*
 * Describes a supplier's rebate terms as they are entered, as they are stored and as they are
 * listed with their effect on cost. Input and stored term grow from one strict object, so a field
 * added there reaches both, and an unknown key is refused.
 */
import * as z from "zod";
import { afterFields, calendarDate, trimmedText, utcDateTime, uuid } from "../fields.ts";
import { MAX_REBATE_PERCENT } from "../foundation/rebates.ts";

const rebateTerm = z.strictObject({
  label: trimmedText(1, 80),
  percent: z.number().positive().max(MAX_REBATE_PERCENT).multipleOf(0.01),
  cadence: z.enum(["invoice", "quarterly", "annual"]),
  /** Terms apply one after another, lowest position first. */
  position: z.int().min(1).max(2_147_483_647),
  effectiveFrom: calendarDate,
  /** Null for terms without an end. */
  effectiveTo: calendarDate.nullable(),
  note: trimmedText(0, 500),
});

/**
 * The order of dates is checked on top of the plain object, so `SupplierRebateTermSchema`, which
 * extends that object, doesn't repeat it. A term may start and end on the same day.
 */
export const SupplierRebateInputSchema = rebateTerm.refine(
  ({ effectiveFrom, effectiveTo }) => effectiveTo === null || effectiveFrom <= effectiveTo,
  { path: ["effectiveTo"], message: "End date must be on or after start date", ...afterFields },
);
export type SupplierRebateInput = z.infer<typeof SupplierRebateInputSchema>;

export const SupplierRebateTermSchema = rebateTerm.extend({
  nameEn: z.string().nullish(),
  id: uuid,
  setBy: z.string(),
  setAt: utcDateTime,
});
export type SupplierRebateTerm = z.infer<typeof SupplierRebateTermSchema>;

export const SupplierRebatesSchema = z.strictObject({
  asOf: calendarDate,
  terms: z.array(SupplierRebateTermSchema),
  /** The share of the cost left after the terms in force. */
  netFactor: z.number(),
  quarterEstimate: z.number(),
  yearEstimate: z.number(),
});
export type SupplierRebates = z.infer<typeof SupplierRebatesSchema>;
