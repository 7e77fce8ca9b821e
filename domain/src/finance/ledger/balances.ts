/*
 * Describes the balance sheet and the trial balance as schemas, from which the types are inferred.
 * Both reports share the snapshot fields and the form of a chart line, and arrange their figures
 * as sections with lines, plus totals. No total is compared with its lines here, so whoever builds
 * a report must make the sums agree.
 */
import * as z from "zod";
import { count, yearMonth } from "../../fields.ts";
import { ledgerDay, movement, named, statement } from "./report-forms.ts";

const text = z.string().nullable();

/** A heading of the chart of accounts, or an account. */
const chartLine = {
  code: z.string(),
  ...named,
  parentCode: text,
  /** The level in the chart. */
  depth: z.int().min(1),
  isAccount: z.boolean(),
};

/**
 * Without `asOf` the query is still valid, so the day has to be chosen by whoever answers it.
 */
export const BalanceSheetQuerySchema = z.object({ asOf: ledgerDay.optional() });
export type BalanceSheetQuery = z.infer<typeof BalanceSheetQuerySchema>;

export const BALANCE_SHEET_SECTIONS = ["assets", "liabilities_equity"] as const;

/**
 * `asOf` may be null whatever `available` says; the schema doesn't tie the two together.
 */
const snapshot = {
  available: z.boolean(),
  asOf: ledgerDay.nullable(),
  /** The days for which there are balances. */
  snapshots: z.array(ledgerDay),
  chartLoaded: z.boolean(),
};

/**
 * `profitCheck` can be null as a whole, and its ledger figures can be null one by one while the
 * months are given. Readers have to handle both.
 */
export const BalanceSheetSchema = z.object({
  ...snapshot,
  sections: z.array(
    z.object({
      key: z.enum(BALANCE_SHEET_SECTIONS),
      code: text,
      ...named,
      opening: z.number(),
      closing: z.number(),
      lines: z.array(z.object({ ...chartLine, ...movement })),
    }),
  ),
  totals: z.object({
    assets: z.number(),
    liabilitiesEquity: z.number(),
    unclosedResult: z.number(),
    openingAssets: z.number(),
    openingLiabilitiesEquity: z.number(),
  }),
  /** Compares the result in the balances with that of the ledger. */
  profitCheck: z
    .object({
      from: yearMonth,
      to: yearMonth,
      ledgerNetProfit: z.number().nullable(),
      difference: z.number().nullable(),
      ledgerImbalance: z.number().nullable(),
      imbalanceMonths: z.array(z.object({ month: yearMonth, amount: z.number() })),
      unexplained: z.number().nullable(),
    })
    .nullable(),
  accounts: count,
  notes: z.array(z.enum(["no_chart", "mid_month", "no_ledger", "opening_unbalanced"])),
});
export type BalanceSheet = z.infer<typeof BalanceSheetSchema>;

/**
 * The same schema object, so a change to the balance sheet's query changes this one too.
 */
export const TrialBalanceQuerySchema = BalanceSheetQuerySchema;

export const TRIAL_BALANCE_SECTIONS = ["assets", "liabilities_equity", "revenue", "expenses"] as const;

/**
 * Used for lines, sections and totals alike: a figure added here becomes required at all three
 * levels.
 */
const trialFigures = { ...movement, closingDebit: z.number(), closingCredit: z.number() };

export const TrialBalanceSchema = z.object({
  ...snapshot,
  sections: z.array(
    z.object({
      ...trialFigures,
      key: z.enum(TRIAL_BALANCE_SECTIONS),
      statement,
      code: text,
      ...named,
      lines: z.array(z.object({ ...trialFigures, ...chartLine, statement })),
    }),
  ),
  totals: z.object({ ...trialFigures, difference: z.number(), movementDifference: z.number() }),
  accounts: count,
  incomeStatementAccounts: count,
});
export type TrialBalance = z.infer<typeof TrialBalanceSchema>;
