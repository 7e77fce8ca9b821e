import * as z from "zod";
import { calendarDate, itemNames, utcDateTime, yearMonth } from "../fields.ts";
import { ITEM_STATUSES, LOCATION_KINDS } from "../foundation/vocabularies.ts";
import { DemandBasisSchema } from "./demand-basis.ts";
import { itemRebateFields } from "./item-costs.ts";
import { ItemHealthSchema } from "./item-health.ts";
import { OnOrderSchema, ReorderPolicySchema } from "./reorder-policy.ts";

export const ItemInsightsParamsSchema = z.object({ itemCode: z.string().min(1).max(32) });
export type ItemInsightsParams = z.infer<typeof ItemInsightsParamsSchema>;

const item = z.object({
  ...itemNames,
  category: z.string().nullable(),
  unit: z.string().nullable(),
  price: z.number(),
  cost: z.number().nullable(),
  ...itemRebateFields,
  marginPct: z.number().nullable(),
  status: z.enum(ITEM_STATUSES),
  reorderMin: z.number().nullable(),
  onyxReorderLevel: z.number().nullish(),
  barcode: z.string().nullish(),
});

const stock = z.object({
  total: z.number(),
  available: z.number(),
  /** The stock of each warehouse by its age in days, as the ERP reports it. */
  aging: z
    .array(
      z.object({
        warehouse: z.string(),
        nameAr: z.string().nullable(),
        nameEn: z.string().nullable(),
        asOf: calendarDate,
        reportedQty: z.number(),
        age0To30: z.number(),
        age31To60: z.number(),
        age61To90: z.number(),
        age91To120: z.number(),
        ageOver120: z.number(),
      }),
    )
    .optional(),
  byLocation: z.array(
    z.object({
      locationCode: z.string(),
      nameAr: z.string(),
      nameEn: z.string(),
      kind: z.enum(LOCATION_KINDS),
      qty: z.number(),
      /** The location's share of the total stock, from 0 to 1. */
      share: z.number().min(0).max(1),
    }),
  ),
});

const sales = z.object({
  anchorMonth: yearMonth,
  months: z
    .array(
      z.object({
        month: yearMonth,
        salesQty: z.number(),
        purchasesQty: z.number(),
        salesValue: z.number(),
      }),
    )
    .length(24),
  avgMonthly3: z.number(),
  avgMonthly6: z.number(),
  avgMonthly12: z.number(),
  trendPct: z.number().nullable(),
  sameMonthLastYearQty: z.number().nullable(),
  lastSaleMonth: yearMonth.nullable(),
});

const health = z.object({
  daysOfCover: z.number().nullable(),
  flags: z.array(ItemHealthSchema),
  abcClass: z.enum(["A", "B", "C"]).nullable(),
  reorderLimit: z
    .object({ value: z.number().nullable(), source: z.enum(["tarvo", "onyx", "none"]) })
    .optional(),
  overstockDays: z.int().positive().optional(),
});

const reorder = z.object({
  suggestedQty: z.int().positive(),
  /** Why to order: the stock is below the reorder minimum, or not enough for the expected sales. */
  reason: z.enum(["below_min", "sales_cover"]),
  bestSupplier: z
    .object({ code: z.string(), nameAr: z.string(), nameEn: z.string().nullable(), price: z.number() })
    .nullable(),
  estimatedCost: z.number().nullable(),
  policy: ReorderPolicySchema.optional(),
  onOrder: OnOrderSchema.nullish(),
  ...DemandBasisSchema.shape,
});

/** One item on one page: facts, stock, sales, health, what to order and from whom. */
export const ItemInsightsSchema = z.object({
  item,
  stock,
  sales,
  health,
  /** Null when nothing is to be ordered. */
  reorder: reorder.nullable(),
  supplierPrices: z
    .array(
      z.object({
        supplierCode: z.string(),
        nameAr: z.string(),
        nameEn: z.string().nullable(),
        priceSar: z.number(),
        priceListName: z.string().nullable(),
        updatedAt: utcDateTime,
      }),
    )
    .max(20),
  similar: z
    .array(
      z.object({
        ...itemNames,
        /** The quantity sold in the last three months. */
        salesQty3m: z.number(),
        available: z.number(),
      }),
    )
    .max(5),
  generatedAt: utcDateTime,
});
export type ItemInsights = z.infer<typeof ItemInsightsSchema>;
