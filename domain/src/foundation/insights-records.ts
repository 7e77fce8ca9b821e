import * as z from "zod";
import { StockAgeBasisSchema, StockAgeBreakdownRowSchema } from "../catalogue/stock-age.ts";
import { count, itemNames, queryNumber } from "../fields.ts";
import { DemandBasisSchema } from "../purchasing/demand-basis.ts";
import { RecentCostSchema } from "../purchasing/item-costs.ts";
import { OnOrderSchema, ReorderPolicySchema } from "../purchasing/reorder-policy.ts";
import { StockSummarySchema } from "./catalogue-records.ts";
import { ImportRunSchema } from "./import-records.ts";
import { CURRENCY, CUSTOMER_STATUSES, ITEM_STATUSES, LOCATION_KINDS } from "./vocabularies.ts";

/** The answer of GET /v1/dashboard/summary. */
export const DashboardSummarySchema = z.object({
  itemCount: z.number(),
  customerCount: z.number(),
  supplierCount: z.number(),
  lowStockCount: z.number(),
  lastImportAt: z.string().nullable(),
  stockByLocation: StockSummarySchema.shape.byLocation,
  recentImports: z.array(ImportRunSchema),
});
export type DashboardSummary = z.infer<typeof DashboardSummarySchema>;

export const InsightsSupplierSchema = z.object({
  code: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  price: z.number(),
});

/** One suggested purchase. */
export const ReorderRowSchema = z.object({
  ...itemNames,
  available: z.number(),
  avgMonthlySales: z.number(),
  reorderMin: z.number(),
  suggestedQty: z.number(),
  bestSupplier: InsightsSupplierSchema.nullable(),
  estimatedCost: z.number().nullable(),
  /** Who set the minimum: the platform, the ERP or nobody. */
  minSource: z.enum(["tarvo", "onyx", "none"]),
  onyxReorderLevel: z.number().nullable(),
  onyxCheck: z.enum(["agree", "tarvo_only"]).nullable(),
  onyxLevelNote: z.enum(["low", "high"]).nullable(),
  recentCost: RecentCostSchema.nullish(),
  policy: ReorderPolicySchema.optional(),
  onOrder: OnOrderSchema.nullish(),
  ...DemandBasisSchema.shape,
});
export type ReorderRow = z.infer<typeof ReorderRowSchema>;

export const REORDER_PAGE_MAX = 500;

export const ReorderListQuerySchema = z.object({
  offset: queryNumber(count).default(0),
  limit: queryNumber(z.int().min(1).max(REORDER_PAGE_MAX)).default(REORDER_PAGE_MAX),
});

export const ReorderListSchema = z.object({
  items: z.array(ReorderRowSchema),
  total: count,
  nextOffset: count.nullable(),
});
export type ReorderList = z.infer<typeof ReorderListSchema>;

/** Where the platform's suggestion and the ERP's reorder level part ways. */
export const ONYX_LIMIT_REASONS = ["blocked", "onyx_only", "tarvo_only", "level_low", "level_high"] as const;

export const OnyxLimitComparisonSchema = z.object({
  withOnyxLevel: count,
  counts: z.record(z.enum(ONYX_LIMIT_REASONS), count),
  items: z.array(
    z.object({
      ...itemNames,
      status: z.enum(ITEM_STATUSES),
      reason: z.enum(ONYX_LIMIT_REASONS),
      available: z.number(),
      avgMonthlySales: z.number(),
      onyxReorderLevel: z.number(),
      tarvoSuggestedQty: count,
    }),
  ),
});

export const StagnantRowSchema = z.object({
  ageBases: z.array(StockAgeBasisSchema).optional(),
  ...itemNames,
  qty: z.number(),
  value: z.number().nullable(),
  lastSaleMonth: z.string().nullable(),
});

/** A stagnant item, with the top seller it could be offered beside. */
export const RescueRowSchema = StagnantRowSchema.extend({
  category: z.string().nullable(),
  cost: z.number().nullable(),
  price: z.number().nullable(),
  topSeller: z.object({ ...itemNames, price: z.number() }).nullable(),
});

export const StagnantListSchema = z.object({
  items: z.array(RescueRowSchema),
  breakdown: z.array(StockAgeBreakdownRowSchema).optional(),
});

export const InsightsKpisSchema = z.object({
  stockValue: z.number().nullable(),
  itemCount: z.number(),
  activeItemCount: z.number(),
  lowStockCount: z.number(),
  overstockCount: z.number(),
  stagnantValue: z.number().nullable(),
  stagnantCount: z.number(),
  salesValue3m: z.number(),
  salesTrendPct: z.number().nullable(),
  customerCount: z.number(),
  activeCustomerCount: z.number(),
  supplierCount: z.number(),
});
export type InsightsKpis = z.infer<typeof InsightsKpisSchema>;

export const SalesTrendPointSchema = z.object({
  month: z.string(),
  salesValue: z.number(),
  purchasesValue: z.number().nullable(),
  salesQty: z.number(),
});

export const LocationStockValueSchema = z.object({
  locationCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  kind: z.enum(LOCATION_KINDS),
  value: z.number().nullable(),
  itemCount: z.number(),
});

export const CategoryMixSchema = z.object({
  category: z.string(),
  stockValue: z.number().nullable(),
  salesValue12m: z.number(),
});

export const TopSellerSchema = z.object({
  ...itemNames,
  salesQty3m: z.number(),
  salesValue3m: z.number(),
  trendPct: z.number().nullable(),
});
export type TopSeller = z.infer<typeof TopSellerSchema>;

export const CustomerPointSchema = z.object({
  customerNo: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullish(),
  lat: z.number(),
  lng: z.number(),
  status: z.enum(CUSTOMER_STATUSES),
});

/** The answer of GET /v1/insights/overview. Readers `pick` what they need, so it carries no rules of its own. */
export const InsightsOverviewSchema = z.object({
  generatedAt: z.string(),
  currency: z.literal(CURRENCY),
  kpis: InsightsKpisSchema,
  salesTrend: z.array(SalesTrendPointSchema),
  stockByLocation: z.array(LocationStockValueSchema),
  categoryMix: z.array(CategoryMixSchema),
  topSellers: z.array(TopSellerSchema),
  reorder: z.array(ReorderRowSchema),
  stagnant: z.array(StagnantRowSchema),
  stockAgeBreakdown: z.array(StockAgeBreakdownRowSchema).optional(),
  customerPoints: z.array(CustomerPointSchema),
});
export type InsightsOverview = z.infer<typeof InsightsOverviewSchema>;

/** How the stock of items is spread over the locations. */
export const CoverageSchema = z.object({
  items: z
    .array(
      z.object({
        ...itemNames,
        stockValue: z.number().nullable(),
        stock: z.array(z.object({ locationCode: z.string(), qty: z.number() })),
      }),
    )
    .max(50),
});
