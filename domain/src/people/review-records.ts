/*
 * Defines the data of the monthly review, from the query for a month to the full answer with team
 * figures and people. Small schemas for figures, flags, target levels and questions are combined
 * into a person, and people into the review. The exported types are inferred from the schemas, so
 * a change to a schema changes its type as well.
 */
import * as z from "zod";
import { afterFields, count } from "../fields.ts";
import { SalesTargetSchema } from "../sales/rep/targets.ts";
import { SalesReturnAttributionSchema } from "../sales/reports/sales-figures.ts";
import { ContributionRowSchema } from "./contribution-records.ts";

/**
 * Taken from the sales target, so a month accepted here has the form that a saved target needs.
 */
const month = SalesTargetSchema.shape.yearMonth;

export const MonthlyReviewQuerySchema = z.object({ month });
export type MonthlyReviewQuery = z.infer<typeof MonthlyReviewQuerySchema>;

/**
 * Null means that the threshold isn't set. Otherwise at most two decimals are taken: 2.25 passes
 * and 2.255 doesn't.
 */
const percent = z.number().min(0).max(100).multipleOf(0.01).nullable();

/** The limits for returns and margin beyond which the review asks about them. */
export const ReviewThresholdsSchema = z
  .strictObject({ returnLimitPct: percent, returnGoalPct: percent, minimumMarginPct: percent })
  .refine(
    ({ returnLimitPct: limit, returnGoalPct: goal }) => limit === null || goal === null || goal <= limit,
    {
      ...afterFields,
      path: ["returnGoalPct"],
      message: "The return goal must be at or below the limit",
    },
  );
export type ReviewThresholds = z.infer<typeof ReviewThresholdsSchema>;

/**
 * The figures that a single person and the whole team have in common; both extend this schema.
 */
export const ReviewFiguresSchema = z.object({
  netSales: z.number(),
  invoices: count,
  goodsReturns: count,
  goodsReturnRatePct: z.number().nullable(),
  reversals: count,
  /** The margin on sales whose cost is known. */
  marginPct: z.number().nullable(),
  uncostedSales: z.number(),
  uncostedSharePct: z.number().nullable(),
  attributionCoveragePct: z.number().nullable(),
});
export type ReviewFigures = z.infer<typeof ReviewFiguresSchema>;

/**
 * `returns` is null without a return rate, and also when no goal is set and the rate isn't above a
 * limit.
 */
const flags = z.object({
  returns: z.enum(["above_limit", "above_goal", "within_goal"]).nullable(),
  lowMargin: z.boolean(),
});
export type ReviewFlags = z.infer<typeof flags>;

/**
 * A figure is null when no month in the history had a value for it, which differs from a target of
 * 0.
 */
export const ReviewTargetLevelSchema = z.object({
  netSales: z.number().nullable(),
  visits: count.nullable(),
  newCustomers: count.nullable(),
  attributedSalesOnly: z.literal(true),
  attributionCoveragePct: z.number().nullable(),
});
export type ReviewTargetLevel = z.infer<typeof ReviewTargetLevelSchema>;

/**
 * The upper bound matches the six months that `monthlyTargetLevels` looks back over; a longer
 * window there needs a higher bound here.
 */
const monthsUsed = z.int().min(0).max(6);

/**
 * `monthsUsed` counts the months looked at, the others those with a known figure. Six months with
 * visits unknown in two give 6 and 4.
 */
const targets = z.object({
  monthsUsed,
  salesMonthsUsed: monthsUsed,
  visitsMonthsUsed: monthsUsed,
  newCustomerMonthsUsed: monthsUsed,
  minimum: ReviewTargetLevelSchema,
  average: ReviewTargetLevelSchema,
  maximum: ReviewTargetLevelSchema,
});
export type ReviewTargets = z.infer<typeof targets>;

export const ReviewQuestionSchema = z.object({ key: z.string(), ar: z.string(), en: z.string() });
export type ReviewQuestion = z.infer<typeof ReviewQuestionSchema>;

/**
 * The contribution may be null but must be present, unlike in the checklist's input, where leaving
 * it out has a meaning of its own.
 */
const person = ReviewFiguresSchema.extend({
  contribution: ContributionRowSchema.nullable(),
  key: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  employeeCode: z.string().nullable(),
  activeCustomers: count,
  newCustomers: count.nullable(),
  visits: count.nullable(),
  activeVisitDays: count.nullable(),
  flags,
  targets,
  /** The target that is already saved for the next month. */
  savedTarget: SalesTargetSchema.nullable(),
  checklist: z.array(ReviewQuestionSchema),
});
export type ReviewPerson = z.infer<typeof person>;

/** What a manager talks over with every salesman once a month. */
export const MonthlyReviewSchema = z.object({
  month,
  /** The month that the targets are for. */
  nextMonth: month,
  thresholds: ReviewThresholdsSchema,
  unattributedContribution: ContributionRowSchema.nullable(),
  team: ReviewFiguresSchema.extend({
    completedTrips: count,
    lowAttributionCoverage: z.boolean(),
    returnAttribution: SalesReturnAttributionSchema,
  }),
  people: z.array(person),
});
export type MonthlyReview = z.infer<typeof MonthlyReviewSchema>;
