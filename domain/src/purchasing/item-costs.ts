import * as z from "zod";
import { looseDate } from "../fields.ts";

/** What an item costs after its supplier's rebates; item records carry these fields at their own level. */
export const itemRebateFields = {
  netCost: z.number().nullish(),
  rebatePct: z.number().optional(),
  rebateSupplierKnown: z.boolean().optional(),
};

/** A supplier as a purchase bill names it; `linked` when the platform knows that supplier. */
export const billSupplierFields = {
  supplierCode: z.string().nullable(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  linked: z.boolean(),
};

/** What an item cost when it was last bought. */
export const RecentCostSchema = z.object({
  ...billSupplierFields,
  unit: z.string().nullable(),
  /** Whether the cost is for the catalogue's own unit. */
  catalogUnit: z.boolean(),
  lastCost: z.number(),
  lastDate: looseDate,
  /** How many suppliers have a cost for the item. */
  suppliers: z.int().min(1),
});
export type RecentCost = z.infer<typeof RecentCostSchema>;
