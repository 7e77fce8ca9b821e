import { round2 } from "../foundation/display-money.ts";
import { shiftYearMonth } from "../foundation/months.ts";
import { mean, sum } from "../foundation/statistics.ts";
import { reviewAttributionCoverage } from "./contribution.ts";
import { type ReviewFlags, type ReviewTargetLevel, type ReviewTargets } from "./review-records.ts";

const MONTHS = 6;

/** Whether the data reaches far enough back to say who is a new customer in that month. */
export function hasNewCustomerHistory(firstDay: string | null, month: string): boolean {
  return firstDay !== null && firstDay <= `${shiftYearMonth(month, -MONTHS)}-01`;
}

/** Pass a contribution as the margin only if it is `comparable`, since sales without a cost make it look too low. */
export function reviewThresholdFlags(
  returnRatePct: number | null,
  marginPct: number | null,
  {
    returnLimitPct: limit,
    returnGoalPct: goal,
    minimumMarginPct: minimum,
  }: { returnLimitPct: number | null; returnGoalPct: number | null; minimumMarginPct: number | null },
): ReviewFlags {
  const returns = (rate: number) => {
    if (limit !== null && rate > limit) return "above_limit";
    if (goal === null) return null;
    return rate > goal ? "above_goal" : "within_goal";
  };
  return {
    returns: returnRatePct === null ? null : returns(returnRatePct),
    lowMargin: marginPct !== null && minimum !== null && marginPct < minimum,
  };
}

type Range = Record<"minimum" | "average" | "maximum", number | null>;

/** The lowest, mean and highest value, each in whole steps and none below 0. */
export function targetRange(values: readonly (number | null)[], step: number): Range {
  const known = values.filter((value) => value !== null);
  if (known.length === 0) return { minimum: null, average: null, maximum: null };
  const inSteps = (value: number) => Math.max(0, Math.round(value / step) * step);
  return {
    minimum: inSteps(Math.min(...known)),
    average: inSteps(mean(known)),
    maximum: inSteps(Math.max(...known)),
  };
}

/** One month of a salesman's history. */
export interface TargetMonth {
  netSales: number | null;
  visits: number | null;
  newCustomers: number | null;
  teamNetSales: number;
  attributedTeamNetSales: number;
}

/**
 * Levels to choose next month's target from, out of the last six months; `months` begins with the oldest. A newcomer's
 * figures are null until his first whole month, or they lower the targets.
 */
export function monthlyTargetLevels(months: readonly TargetMonth[]): ReviewTargets {
  const last = months.slice(-MONTHS);
  const known = (field: "netSales" | "visits" | "newCustomers") =>
    last.filter((month) => month[field] !== null);
  const salesMonths = known("netSales");
  const total = (field: "teamNetSales" | "attributedTeamNetSales") =>
    round2(sum(salesMonths.map((month) => month[field])));
  const coverage = reviewAttributionCoverage(total("attributedTeamNetSales"), total("teamNetSales"));

  const netSales = targetRange(
    last.map((month) => month.netSales),
    1000,
  );
  const visits = targetRange(
    last.map((month) => month.visits),
    1,
  );
  const newCustomers = targetRange(
    last.map((month) => month.newCustomers),
    1,
  );
  const level = (which: keyof Range): ReviewTargetLevel => ({
    netSales: netSales[which],
    visits: visits[which],
    newCustomers: newCustomers[which],
    attributedSalesOnly: true,
    attributionCoveragePct: coverage,
  });
  return {
    monthsUsed: last.length,
    salesMonthsUsed: salesMonths.length,
    visitsMonthsUsed: known("visits").length,
    newCustomerMonthsUsed: known("newCustomers").length,
    minimum: level("minimum"),
    average: level("average"),
    maximum: level("maximum"),
  };
}
