/*
 * Carries three salesmen through a quarter's ranking and one of them through his monthly review.
 * Peer scores go into a team board; a ledger entry, a supplier rebate and his sales give his
 * contribution; and that, with his returns, decides the questions and flags of the review. At the
 * end the board is cut down for a wall that many can see. The arrangement accounts have to be
 * configured before the ledger entry is classified.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import {
  arrangementIdentity,
  classifyArrangement,
  configureArrangementAccounts,
} from "@tarvo/domain/finance";
import {
  contributionPeriod,
  contributionRebate,
  coveredCommissions,
  emptyContributionSales,
  kpiBand,
  KPI_DIRECTION,
  MonthlyReviewSchema,
  monthlyReviewChecklist,
  monthlyTargetLevels,
  OperationsWallSalesRankingSchema,
  previousWindow,
  projectOperationsWallSalesRanking,
  reviewThresholdFlags,
  SALES_KPI_WEIGHTS,
  scorePeers,
  TeamKpisSchema,
} from "@tarvo/domain/people";
import { SalesTargetSchema } from "@tarvo/domain/sales";

const employee = (last: number) => `5f0e5a52-7a0c-4c55-9d5f-${String(last).padStart(12, "0")}`;
/**
 * Sales and margin put the three in different orders: the first outsells the third but has the
 * lowest margin. Later steps find each one's score by position, so this order must stay.
 */
const people = [
  { id: employee(1), name: "فهد العتيبي", nameEn: "Fahad Al-Otaibi", net: 90_000, marginPct: 14 },
  { id: employee(2), name: "عبد الرحمن محمد", nameEn: "Abdul Rahman Mohammed", net: 120_000, marginPct: 24 },
  { id: employee(3), name: "خالد", nameEn: null, net: 60_000, marginPct: 19 },
];
const period = { from: "2026-01-01", to: "2026-03-31" };
const month = "2026-03";

test("a salesman's month is scored, weighed, talked over and shown on the wall", () => {
  // Gross margin is the only value given, so it alone ranks them: 24, 19 and 14 percent give ranks
  // 1, 2 and 3.
  const scores = scorePeers(
    people.map(({ id, marginPct }) => ({ id, values: { grossMargin: marginPct } })),
    SALES_KPI_WEIGHTS,
    KPI_DIRECTION,
  );
  const before = previousWindow("last_3_months", period.from, period.to);
  const window = { ...period, previousFrom: before.from, previousTo: before.to };
  // The average follows from the net over 40 invoices, 2,250 for 90,000, so the figures agree with
  // each other.
  const figures = (net: number, marginPct: number) => ({
    invoices: 40,
    invoicedExcl: net,
    returnsExcl: 0,
    netExcl: net,
    returnRatePct: 6,
    discountExcl: 0,
    discountRatePct: 0,
    activeCustomers: 20,
    avgInvoiceExcl: net / 40,
    itemsSold: 300,
    marginPct,
    costCoverage: 1,
    creditSharePct: 40,
  });
  const board = TeamKpisSchema.parse({
    generatedAt: "2026-04-01T08:00:00Z",
    period: "last_3_months",
    viewer: "all",
    employeeLinked: true,
    sales: { ...window, available: true, dataAsOf: "2026-03-31", previousAvailable: false },
    activity: window,
    team: { sales: null, delivery: null },
    people: people.map(({ id, name, nameEn, net, marginPct }, i) => ({
      key: `employee:${id}`,
      employeeCode: `E10${i}`,
      onyxCodes: [],
      name,
      nameEn,
      role: "salesman",
      branchCode: "BR-HM1",
      track: "sales",
      status: "current",
      formerReason: null,
      unlinked: false,
      ranking: {
        score: scores[i]!.score,
        band: kpiBand(scores[i]!.score!),
        rank: scores[i]!.rank,
        of: 3,
        notRanked: null,
      },
      components: [],
      sales: {
        current: figures(net, marginPct),
        previous: null,
        growthPct: null,
        monthlyNetExcl: net / 3,
        tenureShare: 1,
        collections: null,
        visits: null,
        lastInvoiceDate: null,
        trend: [],
        customers: { won: 1, lost: 0, retained: 19, retentionPct: 100, topCustomerSharePct: 30 },
      },
      delivery: null,
      branch: null,
    })),
  });
  // The board keeps the order of its input and doesn't sort by rank, so the first salesman comes
  // first here with rank 3.
  assert.deepEqual(
    board.people.map(({ ranking }) => [ranking.rank, ranking.band]),
    [
      [3, "support"],
      [1, "leading"],
      [2, "on_track"],
    ],
  );

  // His commission stands in the ledger, in words.
  configureArrangementAccounts({
    earnedDiscountAccount: "410000001",
    customerDiscountAccount: "410000002",
    commissionAccount: "520000001",
    incentiveAccount: "520000002",
    donationsAccount: "520000003",
    extraArrangementAccount: "520000004",
  });
  const entry = {
    docType: "1",
    postingSeq: "771",
    docNo: null,
    accountCode: "520000001",
    accountName: "عمولات",
    description: "عمولة مبيعات شهر مارس / فهد العتيبي",
    entryDate: "2026-03-31",
    debit: "1500",
    credit: "0",
  };
  // The account codes aren't passed in, so this relies on the configuration above. The entry's
  // account is the commission account there, and the payee is read from the text after the slash.
  const arrangement = classifyArrangement(entry);
  assert.deepEqual([arrangement.kind, arrangement.payee], ["staff_commission", "فهد العتيبي"]);
  // The result is looked up below by employee id and month, joined with a slash. A period that
  // didn't start in March would leave that lookup without an entry, and reading `staff` from it
  // would throw.
  const covers = coveredCommissions(
    [
      {
        employeeId: people[0]!.id,
        group: "staff",
        month: arrangement.periodStart!.slice(0, 7),
        commissions: Number(arrangementIdentity(entry).debit),
        incentives: 0,
      },
    ],
    false,
  );

  const rebate = contributionRebate(
    "2026-03-15",
    [{ percent: 3, cadence: "annual", effectiveFrom: "2026-01-01", effectiveTo: null }],
    null,
    true,
  );
  // The costed net equals the whole net, so no part of the month's sales lacks a cost.
  const [costedNet, cost] = [30_000, 25_500];
  // The rebate is 3% of the cost, not of the sales: 25,500 × 0.03 = 765. The team's 90,000 with
  // 88,000 attributed gives the 97.78% coverage used for the review.
  const contribution = contributionPeriod(board.people[0]!.key, people[0]!.name, month, [
    {
      month,
      sales: {
        ...emptyContributionSales(),
        net: 30_000,
        grossInvoiced: 30_000,
        invoiced: 30_000,
        costedInvoices: 30_000,
        costedNet,
        cost,
        rebates: cost * rebate.rate,
      },
      teamNet: 90_000,
      attributedNet: 88_000,
      expectCommission: true,
      commissions: covers.get(`${people[0]!.id}/${month}`)!.staff,
      outsideCommissions: 0,
    },
  ]);
  // Sales less cost are 4,500; the rebate adds 765 and the commission takes 1,500, which leaves
  // 3,765, or 12.55% of 30,000.
  assert.equal(contribution.contribution, 4500 + 765 - 1500);
  // A margin that isn't comparable may be far from the true one, so nobody is questioned about it.
  const marginPct = contribution.reliability.comparable ? contribution.contributionPct : null;

  const thresholds = { returnLimitPct: 5, returnGoalPct: 3, minimumMarginPct: 15 };
  // Set to cross two thresholds: returns of 6% are over the limit of 5, and a margin of 14% is
  // under the minimum of 15.
  const person = {
    netSales: 30_000,
    invoices: 14,
    goodsReturns: 3,
    goodsReturnRatePct: 6,
    reversals: 0,
    marginPct: 14,
    uncostedSales: 0,
    uncostedSharePct: 0,
    attributionCoveragePct: 97.78,
    contribution,
    activeCustomers: 20,
    newCustomers: 1,
    visits: 60,
    activeVisitDays: 20,
  };
  // Sales rose from 28,000 to 30,000, and the null figures are unknown, so neither may raise a
  // question. Returns and margin do; the last three keys ask about the month in general.
  const questions = monthlyReviewChecklist(
    person,
    {
      teamMedianReturnRatePct: 2,
      previousNetSales: 28_000,
      priorYearNetSales: null,
      overdueCustomers: null,
      overdueAsOf: null,
    },
    thresholds,
  );
  assert.deepEqual(
    questions.map(({ key }) => key),
    ["returns", "margin", "went_well", "blockers", "support"],
  );
  // Uses two months, the earlier one with the same 28,000 that the checklist got as previous
  // sales.
  const targets = monthlyTargetLevels(
    [28_000, 30_000].map((netSales) => ({
      netSales,
      visits: 60,
      newCustomers: null,
      teamNetSales: 90_000,
      attributedTeamNetSales: 88_000,
    })),
  );
  const savedTarget = SalesTargetSchema.parse({
    yearMonth: "2026-04",
    netSalesTarget: targets.average.netSales,
    visitsTarget: 60,
    newCustomersTarget: null,
  });
  // The next month is read from the saved target, so the review and its target can't name
  // different months.
  const review = MonthlyReviewSchema.parse({
    month,
    nextMonth: savedTarget.yearMonth,
    thresholds,
    unattributedContribution: null,
    team: {
      ...person,
      completedTrips: 80,
      lowAttributionCoverage: false,
      returnAttribution: {
        complete: true,
        totalDocuments: 9,
        unassignedDocuments: 0,
        totalExcl: 900,
        unassignedExcl: 0,
        scopeUncertain: false,
      },
    },
    people: [
      {
        ...person,
        key: board.people[0]!.key,
        name: people[0]!.name,
        employeeCode: "E100",
        targets,
        savedTarget,
        flags: reviewThresholdFlags(person.goodsReturnRatePct, marginPct, thresholds),
        checklist: questions,
      },
    ],
  });
  // The margin flag rests on the contribution's 12.55%, not on the gross 14%. With a margin that
  // isn't comparable, null would be passed instead.
  assert.deepEqual(review.people[0]!.flags, { returns: "above_limit", lowMargin: true });

  const wall = OperationsWallSalesRankingSchema.parse(projectOperationsWallSalesRanking(board));
  // Here the order is by rank, unlike on the board. Names are cut to the first name, but a
  // compound one keeps both its words, and a missing English name is left undefined.
  assert.deepEqual(
    wall.entries.map(({ name, nameEn }) => [name, nameEn]),
    [
      ["عبد الرحمن", "Abdul Rahman"],
      ["خالد", undefined],
      ["فهد", "Fahad"],
    ],
  );
  // The top seller's net would appear in JSON as 120000 without a separator, so the pattern
  // catches the figure under whatever key it might slip through.
  assert.doesNotMatch(JSON.stringify(wall), /120000|marginPct/);
});
