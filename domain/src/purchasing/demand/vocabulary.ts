import { memberOf } from "../../member-of.ts";

/** Kinds of data file whose import makes a new forecast worthwhile. */
export const DEMAND_IMPORT_TYPES = [
  "item_movement",
  "sales_invoices",
  "sales_returns",
  "stock_aging",
  "purchase_invoices",
  "purchase_returns",
  "stock_transfers",
] as const;
export type DemandImportType = (typeof DEMAND_IMPORT_TYPES)[number];

export const isDemandImport = memberOf(DEMAND_IMPORT_TYPES);

export const DEMAND_RUN_STATUSES = ["queued", "running", "completed", "failed", "skipped"] as const;
export const DEMAND_RUN_TRIGGERS = ["import", "manual", "scheduled"] as const;

/** How an item sells; lists of classes keep this order. */
export const DEMAND_CLASSES = ["smooth", "erratic", "intermittent", "lumpy", "sparse", "none"] as const;
export type DemandClass = (typeof DEMAND_CLASSES)[number];
