import * as z from "zod";
import { count, yearMonth } from "../../fields.ts";
import { PNL_CATEGORIES, type PnlCategory } from "./pnl-categories.ts";
import { monthRange, MonthRangeQuerySchema } from "./report-forms.ts";

/** The categories that have a line in the statement. */
export const PNL_LINE_CATEGORIES = PNL_CATEGORIES.slice(0, -2) as readonly Exclude<
  PnlCategory,
  "balance_sheet" | "unclassified"
>[];

export const PnlQuerySchema = MonthRangeQuerySchema;
export type PnlQuery = z.infer<typeof PnlQuerySchema>;

const amount = z.number().nullable();
const source = z.enum(["ledger", "invoices", "none"]);

const figures = {
  lines: z.record(z.enum(PNL_LINE_CATEGORIES), z.number()),
  revenue: z.number(),
  netSales: z.number(),
  cogs: amount,
  /** Where the cost of sales comes from. */
  cogsBasis: z.enum(["ledger", "invoice_cost", "estimated"]).nullable(),
  grossProfit: amount,
  grossMarginPct: amount,
  opex: amount,
  operatingProfit: amount,
  otherIncome: amount,
  zakatTax: amount,
  netProfit: amount,
  unclassified: z.number(),
  /** The net sales by the sales invoices, for comparison. */
  invoiceNetSales: amount,
};

export const PnlSchema = z.object({
  available: z.boolean(),
  source,
  ...monthRange,
  dataAsOf: yearMonth.nullable(),
  months: z.array(z.object({ month: yearMonth, source, ...figures })),
  totals: z.object(figures),
  unclassifiedAccounts: count,
  notes: z.array(z.enum(["no_ledger", "cogs_estimated", "cogs_missing", "unclassified_accounts", "no_data"])),
});
export type Pnl = z.infer<typeof PnlSchema>;
