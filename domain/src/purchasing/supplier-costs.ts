import * as z from "zod";
import { count, looseDate } from "../fields.ts";
import { billSupplierFields } from "./item-costs.ts";

export const SUPPLIER_COST_FLAGS = ["cheapest_recent", "list_above_actual", "cost_rise"] as const;
export type SupplierCostFlag = (typeof SUPPLIER_COST_FLAGS)[number];

/** A supplier's last cost counts as risen when it is this share above the previous one. */
export const COST_RISE_THRESHOLD = 0.1;

/** What one supplier charged for an item, by its purchase bills. */
export const SupplierCostRowSchema = z.object({
  ...billSupplierFields,
  unit: z.string().nullable(),
  /** Whether the costs are for the catalogue's own unit. */
  catalogUnit: z.boolean(),
  lastCost: z.number(),
  lastDate: looseDate,
  previousCost: z.number().nullable(),
  previousDate: looseDate.nullable(),
  changePct: z.number().nullable(),
  recent: z.boolean(),
  minCost12m: z.number().nullable(),
  avgCost12m: z.number().nullable(),
  bills12m: count,
  qty12m: z.number(),
  listPrice: z.number().nullable(),
  flags: z.array(z.enum(SUPPLIER_COST_FLAGS)),
});
export type SupplierCostRow = z.infer<typeof SupplierCostRowSchema>;

export const ItemSupplierCostsSchema = z.object({
  /** Whether there are purchase bills to compare. */
  available: z.boolean(),
  itemCode: z.string(),
  unit: z.string().nullable(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  suppliers: z.array(SupplierCostRowSchema).max(50),
  onyxLastPurchase: z.array(z.object({ unit: z.string(), price: z.number() })).max(10),
});
export type ItemSupplierCosts = z.infer<typeof ItemSupplierCostsSchema>;

const billItemFields = {
  itemCode: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  inCatalog: z.boolean(),
  unit: z.string().nullable(),
};

const itemOfSupplierFields = {
  ...billItemFields,
  supplierCode: billSupplierFields.supplierCode,
  linked: billSupplierFields.linked,
};

/** What stands out in the purchase bills of all items. */
export const SupplierCostAlertsSchema = z.object({
  available: z.boolean(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  counts: z.object({
    items: count,
    multiSupplierItems: count,
    comparableItems: count,
    listAboveActual: count,
    costRises: count,
  }),
  /** Items that one supplier sells cheaper than another. */
  spreads: z
    .array(
      z.object({
        ...billItemFields,
        suppliers: z.int().min(2),
        cheapest: z.object({ ...billSupplierFields, lastCost: z.number(), lastDate: looseDate }),
        highestCost: z.number(),
        spreadPct: z.number(),
        gapValueExcl: z.number(),
      }),
    )
    .max(20),
  costRises: z
    .array(
      z.object({
        ...itemOfSupplierFields,
        previousCost: z.number(),
        lastCost: z.number(),
        changePct: z.number(),
        lastDate: looseDate,
      }),
    )
    .max(20),
  listAboveActual: z
    .array(
      z.object({
        ...itemOfSupplierFields,
        listPrice: z.number(),
        lastCost: z.number(),
        diffPct: z.number(),
        lastDate: looseDate,
      }),
    )
    .max(20),
});
export type SupplierCostAlerts = z.infer<typeof SupplierCostAlertsSchema>;
