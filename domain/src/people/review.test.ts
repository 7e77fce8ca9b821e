import { complaints } from "../testing/complaints.ts";
import { type ContributionRow } from "./contribution-records.ts";
import {
  monthlyReviewChecklist,
  type ReviewChecklistContext,
  type ReviewChecklistPerson,
} from "./review-checklist.ts";
import { MonthlyReviewQuerySchema, ReviewThresholdsSchema } from "./review-records.ts";
import {
  hasNewCustomerHistory,
  monthlyTargetLevels,
  reviewThresholdFlags,
  targetRange,
} from "./review-targets.ts";

const thresholds = { returnLimitPct: 5, returnGoalPct: 3, minimumMarginPct: 20 };

test.each([
  [6, thresholds, "above_limit"],
  [4, thresholds, "above_goal"],
  [3, thresholds, "within_goal"],
  [2, { ...thresholds, returnGoalPct: null }, null],
  [6, { ...thresholds, returnLimitPct: null }, "above_goal"],
  [null, thresholds, null],
])("a return rate of %s against %j is %s", (rate, limits, returns) => {
  expect(reviewThresholdFlags(rate, 20, limits)).toEqual({ returns, lowMargin: false });
});

test.each([
  [{ returnGoalPct: 6 }, ["returnGoalPct: The return goal must be at or below the limit"]],
  [{ returnGoalPct: 1.15 }, []],
  [{ returnGoalPct: 1.155 }, ["returnGoalPct: Invalid number: must be a multiple of 0.01"]],
])("thresholds with %j", (change, expected) => {
  expect(complaints(ReviewThresholdsSchema, { ...thresholds, ...change })).toEqual(expected);
});

test("months", () => {
  expect(complaints(MonthlyReviewQuerySchema, { month: "2026-13" })).toEqual([
    "month: yearMonth must be YYYY-MM",
  ]);
  expect([
    hasNewCustomerHistory("2025-01-01", "2025-07"),
    hasNewCustomerHistory("2025-01-02", "2025-07"),
  ]).toEqual([true, false]);
});

test("target levels come from the last six months", () => {
  expect(targetRange([12_400, 18_600, null], 1000)).toEqual({
    minimum: 12_000,
    average: 16_000,
    maximum: 19_000,
  });
  expect(targetRange([-3000, 1000], 1000).minimum).toBe(0);
  const past = {
    netSales: 10_000,
    visits: 40,
    newCustomers: null,
    teamNetSales: 1000,
    attributedTeamNetSales: 950,
  };
  const levels = monthlyTargetLevels([
    { ...past, visits: 999 },
    ...Array(5).fill(past),
    { ...past, netSales: null },
  ]);
  expect(levels).toMatchObject({
    monthsUsed: 6,
    salesMonthsUsed: 5,
    visitsMonthsUsed: 6,
    newCustomerMonthsUsed: 0,
    maximum: { netSales: 10_000, visits: 40, newCustomers: null, attributionCoveragePct: 95 },
  });
});

const calm: ReviewChecklistPerson = {
  netSales: 52_000.5,
  invoices: 30,
  goodsReturns: 2,
  goodsReturnRatePct: null,
  marginPct: 30,
  uncostedSales: 0,
  activeCustomers: 12,
  newCustomers: null,
  visits: 32,
  activeVisitDays: 16,
};
const nothing: ReviewChecklistContext = {
  teamMedianReturnRatePct: null,
  previousNetSales: null,
  priorYearNetSales: null,
  overdueCustomers: null,
  overdueAsOf: null,
};
const row = (reliability: object, contributionPct: number | null = 10) =>
  ({ contributionPct, reliability }) as ContributionRow;
const closing = ["went_well", "blockers", "support"];

test.each<[string, Partial<ReviewChecklistPerson>, Partial<ReviewChecklistContext>, string[]]>([
  ["a calm month", {}, {}, []],
  ["returns above the median", { goodsReturnRatePct: 2.5 }, { teamMedianReturnRatePct: 2 }, ["returns"]],
  ["a low margin", { marginPct: 19 }, {}, ["margin"]],
  ["few visits", { visits: 30 }, {}, ["visits"]],
  ["no new customers", { newCustomers: 0 }, {}, ["new_customers"]],
  ["falling sales", {}, { previousNetSales: 60_000, priorYearNetSales: 1 }, ["previous_month"]],
  ["unknown costs", { uncostedSales: 5 }, {}, ["uncosted"]],
  ["no contribution row", { uncostedSales: 5, marginPct: 1, contribution: null }, {}, []],
  [
    "a row that isn't comparable",
    { contribution: row({ comparable: false, uncostedSharePct: 4 }) },
    {},
    ["uncosted"],
  ],
  ["a low contribution", { contribution: row({ comparable: true, uncostedSharePct: 0 }) }, {}, ["margin"]],
])("%s raises its questions", (_, person, context, keys) => {
  const asked = monthlyReviewChecklist({ ...calm, ...person }, { ...nothing, ...context }, thresholds);
  expect(asked.map(({ key }) => key)).toEqual([...keys, ...closing]);
});

test("questions name the figures as each language writes them", () => {
  const asked = monthlyReviewChecklist(
    { ...calm, goodsReturnRatePct: 2.5, visits: 30 },
    { ...nothing, teamMedianReturnRatePct: 2, overdueCustomers: 3 },
    thresholds,
  );
  const texts = Object.fromEntries(asked.map(({ key, ar, en }) => [key, [ar, en]]));
  expect(texts.returns).toEqual([
    "سجّلنا 2 مرتجع بضاعة بنسبة 2.5٪، مقابل النسبة الوسطى بين المندوبين 2٪. أي عملاء رجّعوا البضاعة، وما الأسباب اللي ذكروها؟",
    "We recorded 2 goods returns at 2.5%, against a team median of 2%. Which customers returned goods and what reasons did they give?",
  ]);
  expect(texts.visits![1]).toContain("averaging 1.88 per day");
  expect(texts.balances_due![1]).toMatch(/^The balance report shows 3 of your customers/);
  expect(texts.support![0]).toContain("52,000.5 ر.س");
});
