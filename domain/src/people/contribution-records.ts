import * as z from "zod";
import { calendarDate } from "../fields.ts";

const share = z.number().nullable();

/** How far a contribution can be trusted, as shares of the sales behind it. */
export const ContributionReliabilitySchema = z.object({
  /** Whether the figures can be compared with those of other salesmen. */
  comparable: z.boolean(),
  attributionCoveragePct: share,
  recostedSharePct: share,
  uncostedSharePct: share,
  estimatedRebateSharePct: share,
  reversalSharePct: share,
  movedBillSharePct: share,
  /** Months for which a commission was expected and none was recorded. */
  unpaidMonths: z.array(z.string()),
});
export type ContributionReliability = z.infer<typeof ContributionReliabilitySchema>;

/** The key of sales that belong to no salesman. */
export const UNATTRIBUTED = "unattributed";

/** What the firm keeps of one salesman's sales in one period, in riyals. */
export const ContributionRowSchema = z.object({
  period: z.string(),
  key: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  netSales: z.number(),
  contributionPct: z.number().nullable(),
  reliability: ContributionReliabilitySchema,
  costedNetSales: z.number().optional(),
  cost: z.number().optional(),
  rebates: z.number().optional(),
  commissions: z.number().nullish(),
  outsideCommissions: z.number().optional(),
  contribution: z.number().optional(),
});
export type ContributionRow = z.infer<typeof ContributionRowSchema>;

const invoice = z.object({
  id: z.string(),
  date: calendarDate,
  number: z.string(),
  amount: z.number(),
  salesmanKey: z.string().nullable(),
  salesmanName: z.string().nullable(),
  salesmanNameEn: z.string().nullish(),
});

/** An invoice that a credit note cancelled, or moved to another one. */
export const ContributionReversalSchema = z.object({
  kind: z.enum(["reversal", "moved_bill"]),
  invoice,
  creditNote: invoice,
  replacement: invoice.nullable(),
});
export type ContributionReversal = z.infer<typeof ContributionReversalSchema>;

const rows = z.array(ContributionRowSchema);

export const SalesmanContributionSchema = z.object({
  from: calendarDate,
  to: calendarDate,
  months: rows,
  quarters: rows,
  years: rows,
  reversals: z.array(ContributionReversalSchema).optional(),
});
export type SalesmanContribution = z.infer<typeof SalesmanContributionSchema>;
