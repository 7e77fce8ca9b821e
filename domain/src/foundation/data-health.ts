import * as z from "zod";
import { calendarDate, count, looseMonth, utcDateTime } from "../fields.ts";
import { IMPORT_TYPES } from "./vocabularies.ts";

export const DataFreshnessToneSchema = z.enum(["fresh", "ageing", "stale"]);
export const DataDueSchema = z.enum(["never", "overdue", "today", "ok"]);

export const DataCoverageSchema = z.object({
  numerator: count,
  denominator: count,
  ratio: z.number().min(0).max(1).nullable(),
  /** Why there is no ratio. */
  reason: z.literal("empty_base").nullable(),
});

export const DATA_COVERAGE_KEYS = [
  "itemCost",
  "itemPrice",
  "itemReorderMin",
  "itemCategory",
  "itemStock",
  "customerCoordinates",
  "customerMobile",
  "visitEmployee",
  "visitCustomer",
  "supplierPriceItem",
  "itemGroup",
  "itemOnyxLimit",
  "salesCustomer",
  "salesSalesman",
  "salesLocation",
  "salesCost",
  "glClassified",
] as const;

export const DATA_HEALTH_CHECKS = [
  "unmapped_warehouses",
  "employees_single_branch",
  "unknown_salesmen",
  "sales_vat_derived",
  "item_details_without_catalog",
  "unclassified_accounts",
  "stock_aging_mismatch",
  "onyx_docs_at_switched_location",
  "onyx_stock_at_switched_location",
] as const;

const dataset = z.object({
  type: z.enum(IMPORT_TYPES),
  neverImported: z.boolean(),
  source: z.enum(["import", "demo_generator", "app", "missing"]),
  lastCompleted: z
    .object({
      date: utcDateTime,
      fileName: z.string().nullable(),
      rows: count,
      errors: count,
      status: z.enum(["completed", "completed_with_errors"]),
    })
    .nullable(),
  ageDays: z.number().min(0).nullable(),
  tone: DataFreshnessToneSchema.nullable(),
  cadenceDays: z.int().positive(),
  dueOn: calendarDate.nullable(),
  due: DataDueSchema,
});

/** An insight, and the exports that feed it. */
const unlock = z.object({
  insight: z.enum([
    "movement",
    "customer_contacts",
    "customer_map",
    "supplier_directory",
    "visit_performance",
    "supplier_comparison",
    "branch_stock",
    "invoice_history",
    "reorder_cost",
    "sales_value",
    "reorder_min",
    "item_categories",
    "return_rates",
    "profit_and_loss",
  ]),
  status: z.enum(["available", "degraded", "unavailable"]),
  exports: z.array(z.enum([...IMPORT_TYPES, "stock_balance", "customer_geocoding"])),
  importType: z.enum(IMPORT_TYPES).nullable(),
});

/** How fresh and complete the company's imported data is, and what it makes possible. */
export const DataHealthSchema = z.object({
  generatedAt: utcDateTime,
  scope: z.literal("company"),
  timezone: z.literal("Asia/Riyadh"),
  trustScore: z.number().min(0).max(1).nullable(),
  datasets: z.array(dataset),
  months: z.array(z.object({ month: looseMonth, present: z.boolean(), partial: z.boolean() })).length(24),
  coverage: z.record(z.enum(DATA_COVERAGE_KEYS), DataCoverageSchema),
  costMissing: count,
  locations: z.array(
    z.object({
      code: z.string(),
      nameAr: z.string(),
      nameEn: z.string().nullable(),
      coverage: DataCoverageSchema,
    }),
  ),
  stock: z.object({ rows: count, source: z.enum(["missing", "demo_generator", "untracked", "import"]) }),
  unlocks: z.array(unlock),
  checks: z.array(
    z.object({
      key: z.enum(DATA_HEALTH_CHECKS),
      status: z.enum(["ok", "warning", "info"]),
      count,
      sample: z.array(z.string()).max(5),
    }),
  ),
});
export type DataHealth = z.infer<typeof DataHealthSchema>;
