export const OPEX_CATEGORIES = [
  "salaries",
  "rent",
  "vehicles",
  "utilities",
  "maintenance",
  "marketing",
  "government_fees",
  "insurance",
  "depreciation",
  "bank_charges",
  "admin_other",
] as const;

/** All categories, in the order of the profit-and-loss statement; the last two have no place in it. */
export const PNL_CATEGORIES = [
  "revenue",
  "sales_returns",
  "sales_discounts",
  "other_income",
  "cogs",
  ...OPEX_CATEGORIES,
  "zakat_tax",
  "balance_sheet",
  "unclassified",
] as const;
export type PnlCategory = (typeof PNL_CATEGORIES)[number];

export const INCOME_CATEGORIES: readonly PnlCategory[] = ["revenue", "other_income"];
export const CONTRA_REVENUE_CATEGORIES: readonly PnlCategory[] = ["sales_returns", "sales_discounts"];
