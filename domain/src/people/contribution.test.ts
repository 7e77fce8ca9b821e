/*
 * Tests how a salesman's months are summed into a period, when such figures count as comparable,
 * and how commissions and rebates are worked out. One sound month serves as the base, and the
 * cases change single values of it to reach a limit. Most limits are tried from both sides, with a
 * value just on them and one just below.
 */
import {
  comparableMonth,
  type ContributionMonth,
  contributionPeriod,
  contributionRebate,
  type ContributionRebateTerm,
  coveredCommissions,
  emptyContributionSales,
  purchaseBasedCost,
  reviewAttributionCoverage,
} from "./contribution.ts";

/**
 * Of 1000 invoiced, 950 have a cost, which leaves the 5 percent without cost that the first test
 * expects.
 */
const sales = {
  ...emptyContributionSales(),
  net: 1000,
  invoiced: 1000,
  grossInvoiced: 1000,
  costedInvoices: 950,
  costedNet: 950,
  cost: 700,
  rebates: 20,
};
const month: ContributionMonth = {
  month: "2026-01",
  sales,
  teamNet: 100_000,
  attributedNet: 95_000,
  commissions: 50,
  expectCommission: true,
  outsideCommissions: 10,
};

test("a period is what is kept after cost, rebates and commissions", () => {
  // A null commission adds nothing to the sum of 50, but the month is listed as unpaid because one
  // was expected.
  const unpaid = { ...month, month: "2026-02", commissions: null };
  expect(contributionPeriod("employee:1", "Fahad", "2026-Q1", [month, unpaid])).toEqual({
    period: "2026-Q1",
    key: "employee:1",
    name: "Fahad",
    netSales: 2000,
    costedNetSales: 1900,
    cost: 1400,
    rebates: 40,
    commissions: 50,
    outsideCommissions: 20,
    contribution: 470,
    contributionPct: 23.5,
    reliability: {
      comparable: true,
      attributionCoveragePct: 95,
      recostedSharePct: 0,
      uncostedSharePct: 5,
      estimatedRebateSharePct: 0,
      reversalSharePct: 0,
      movedBillSharePct: 0,
      unpaidMonths: ["2026-02"],
    },
  });
});

test("sales that cancel out have no percentage", () => {
  // In floating point these add up to a tiny remainder instead of 0. Unless the sum is rounded
  // before the division, the percentage would be enormous.
  const months = [0.1, 0.2, -0.3].map((net) => ({ ...month, sales: { ...sales, net } }));
  expect(contributionPeriod("a", null, "", months)).toMatchObject({ netSales: 0, contributionPct: null });
});

test("some rows are never comparable", () => {
  const comparable = (
    key: string,
    months: ContributionMonth[],
    override?: { net: number; attributed: number },
  ) => contributionPeriod(key, null, "", months, override).reliability.comparable;
  // Sales of no salesman and a period without months are refused; the last case shows that the
  // month itself is fine.
  expect([comparable("unattributed", [month]), comparable("a", []), comparable("a", [month])]).toEqual([
    false,
    false,
    true,
  ]);
  // The override takes the place of the month's own 95 percent, and 89.99 of 100 is too little.
  expect(comparable("a", [month], { net: 100, attributed: 89.99 })).toBe(false);
});

// Coverage of exactly 90 percent is enough, for attribution as for costs. In the third case the
// sum comes out slightly above 0.6, and this noise must not count as more than the whole.
test.each([
  [{ attributedNet: 90_000 }, {}, true],
  [{ attributedNet: 89_999.99 }, {}, false],
  [{ teamNet: 0.6, attributedNet: 0.1 + 0.2 + 0.3 }, {}, true],
  [{}, { costedInvoices: 900 }, true],
  [{}, { costedInvoices: 899.99 }, false],
  [{}, { estimatedInvoices: 60 }, false],
  [{}, { costedNet: 0 }, false],
])("a month with %j and sales with %j is comparable: %s", (change, sold, comparable) => {
  expect(comparableMonth({ ...month, ...change, sales: { ...sales, ...sold } })).toBe(comparable);
});

test("coverage makes no sense beyond the team's sales", () => {
  // None of 100 is a true 0, while more than the whole, a total of zero and a negative share give
  // null.
  const coverage = [reviewAttributionCoverage(0, 100), reviewAttributionCoverage(101, 100)];
  expect([...coverage, reviewAttributionCoverage(50, 0), reviewAttributionCoverage(-1, 100)]).toEqual([
    0,
    null,
    null,
    null,
  ]);
  expect(purchaseBasedCost(120, 10, 12, 30)).toBe(30);
});

test("outside commissions are charged to an employee only if wanted", () => {
  const row = { employeeId: "e", month: "2026-01", incentives: 0 };
  const rows = [
    { ...row, group: "staff", commissions: 1000, incentives: 200 },
    { ...row, group: "outside", commissions: 500 },
    { ...row, group: "outside", commissions: 70, month: "2026-02" },
    { ...row, group: "staff", commissions: 9, employeeId: null },
  ] as const;
  // Incentives count as staff commission, so 1000 and 200 make 1200. February has only an outside
  // row, so its staff value is null and not 0. The row without an employee is dropped.
  expect([...coveredCommissions(rows, true)]).toEqual([
    ["e/2026-01", { staff: 1200, outside: 500 }],
    ["e/2026-02", { staff: null, outside: 70 }],
  ]);
  // Outside rows now create no entry, so February disappears and January's outside amount is 0.
  expect([...coveredCommissions(rows, false)]).toEqual([["e/2026-01", { staff: 1200, outside: 0 }]]);
});

const term = (cadence: "invoice" | "annual", percent: number): ContributionRebateTerm => ({
  cadence,
  percent,
  effectiveFrom: "2026-01-01",
  effectiveTo: null,
});
const terms = [term("invoice", 2), term("annual", 3)];

// The annual 3 percent applies to what the booked 2 percent leaves: 0.02 + 0.98 × 0.03 = 0.0494.
// Once the annual rebate is booked, the booked rate stands alone and nothing is estimated. In the
// last case only the annual term is left.
test.each([
  ["what is booked and an annual term", { annualBooked: false, rate: 0.02 }, false, 0.0494, true],
  ["an annual rebate in the books", { annualBooked: true, rate: 0.02 }, false, 0.02, false],
  ["no booking and no invoice terms", null, true, 0.03, true],
])("a sale's rebate with %s", (_, booked, excludeInvoiceTerms, rate, estimated) => {
  const rebate = contributionRebate("2026-03-01", terms, booked, excludeInvoiceTerms);
  expect(rebate).toEqual({ rate: expect.closeTo(rate, 10), estimated });
});
