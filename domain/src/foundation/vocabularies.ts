import { type VehicleClass } from "../delivery/vocabulary.ts";
import { memberOf } from "../member-of.ts";

export const VAT_RATE = 0.15;
export const CURRENCY = "SAR";

export const LOCALES = ["ar", "en"] as const;
export type Locale = (typeof LOCALES)[number];
export const DEFAULT_LOCALE: Locale = "ar";

export const LOCATION_KINDS = ["branch", "warehouse", "truck"] as const;
export type LocationKind = (typeof LOCATION_KINDS)[number];

export type SeedLocation = {
  code: string;
  kind: LocationKind;
  nameAr: string;
  nameEn: string;
  vehicleClass?: VehicleClass;
  /** How many loads a truck carries. */
  capacityLoads?: number;
};

export const SEED_LOCATIONS: readonly Readonly<SeedLocation>[] = [
  { code: "BR-HM1", kind: "branch", nameAr: "فرع الحرمل 1", nameEn: "Harmal Branch 1" },
  { code: "BR-HM2", kind: "branch", nameAr: "فرع الحرمل 2", nameEn: "Harmal Branch 2" },
  { code: "BR-SV1", kind: "branch", nameAr: "فرع سلفان", nameEn: "Selvan Branch" },
  { code: "WH-MAIN", kind: "warehouse", nameAr: "المستودع الرئيسي", nameEn: "Main Warehouse" },
  {
    code: "TRK-01",
    kind: "truck",
    nameAr: "شاحنة 1",
    nameEn: "Truck 1",
    vehicleClass: "truck_6m",
    capacityLoads: 3,
  },
  {
    code: "TRK-02",
    kind: "truck",
    nameAr: "شاحنة 2",
    nameEn: "Truck 2",
    vehicleClass: "truck_small",
    capacityLoads: 2,
  },
];

export const ITEM_STATUSES = ["active", "inactive", "discontinued"] as const;
export const CUSTOMER_STATUSES = ["active", "suspended"] as const;
export const EMPLOYEE_STATUSES = ["active", "inactive"] as const;

export const SALES_DOC_TYPES = ["quotation", "order", "invoice", "credit_note"] as const;
export const PURCHASE_DOC_TYPES = ["purchase_order", "purchase_invoice", "return"] as const;
export const STOCK_MOVEMENT_TYPES = [
  "purchase",
  "sale",
  "transfer_in",
  "transfer_out",
  "adjustment",
  "count",
  "opening",
] as const;
export const STOCK_REQUEST_KINDS = ["transfer", "adjustment", "purchase"] as const;

/** Where a record's data came from. */
export const DATA_SOURCES = ["onyx_export", "salla", "manual", "import", "app"] as const;

/** Every kind of data file and the days expected between two imports of it. */
export const IMPORT_CADENCE_DAYS = {
  item_movement: 1,
  customer_master: 7,
  supplier_index: 30,
  visit_log: 7,
  supplier_price_list: 30,
  employees: 30,
  item_prices: 30,
  item_details: 30,
  item_limits: 30,
  sales_invoices: 1,
  sales_returns: 7,
  gl_movements: 30,
  party_aging: 7,
  cash_vouchers: 7,
  purchase_invoices: 7,
  purchase_returns: 7,
  supplier_item_costs: 30,
  stock_transfers: 7,
  gl_chart: 90,
  gl_balances: 30,
  gl_entries: 30,
  party_balances: 7,
  customer_debts: 7,
  sales_reps: 30,
  vat_documents: 7,
  sales_quotes: 7,
  sales_quote_lines: 30,
  sales_orders: 30,
  sales_deliveries: 7,
  sales_return_requests: 30,
  sales_return_receipts: 7,
  salla_products: 30,
  transfer_requests: 7,
  adjustment_requests: 30,
  purchase_requests: 30,
  supplier_sell_through: 30,
  regions: 90,
  cash_customers: 30,
  stock_aging: 30,
  purchase_order_lines: 30,
  supplier_barcodes: 90,
  supplier_ledger: 30,
} as const;

export type ImportType = keyof typeof IMPORT_CADENCE_DAYS;
export const IMPORT_TYPES = Object.keys(IMPORT_CADENCE_DAYS) as readonly ImportType[];

export const FINANCE_IMPORT_TYPES: readonly ImportType[] = [
  "gl_movements",
  "party_aging",
  "cash_vouchers",
  "gl_chart",
  "gl_balances",
  "gl_entries",
  "supplier_ledger",
  "party_balances",
  "customer_debts",
  "vat_documents",
];
export const OWNER_IMPORT_TYPES: readonly ImportType[] = ["employees", "sales_reps"];
export const MEDIA_IMPORT_TYPES: readonly ImportType[] = ["salla_products"];

export const IMPORT_RUN_STATUSES = [
  "uploaded",
  "parsing",
  "validating",
  "upserting",
  "completed",
  "completed_with_errors",
  "failed",
] as const;

export const EVENT_SOURCE = "kelto.platform";
export const IMPORT_COMPLETED_EVENT = "import.completed";

export const ASSISTANT_POWERS = ["fast", "medium", "high", "ultra"] as const;
export const ASSISTANT_RUN_STATUSES = ["queued", "running", "completed", "failed"] as const;

/** Problems of the platform's own account with the AI model. */
export const AI_ACCOUNT_PROBLEMS = ["out_of_credit", "spend_limit"] as const;
export const isAiAccountProblem = memberOf(AI_ACCOUNT_PROBLEMS);

export const ASSISTANT_ERROR_CODES = [
  "not_configured",
  "refused",
  "timeout",
  "rate_limited",
  ...AI_ACCOUNT_PROBLEMS,
  "failed",
] as const;
