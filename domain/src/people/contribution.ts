import { round2, wholeHalalas } from "../foundation/display-money.ts";
import { rebateBreakdown, type RebateTerm } from "../foundation/rebates.ts";
import { type ContributionRow, UNATTRIBUTED } from "./contribution-records.ts";

/** A salesman's sales of one month, in riyals without VAT. */
export interface ContributionSales {
  net: number;
  grossInvoiced: number;
  invoiced: number;
  /** Invoiced, but cancelled by a credit note. */
  reversed: number;
  /** Invoiced, but moved to another invoice. */
  moved: number;
  costedInvoices: number;
  costedNet: number;
  cost: number;
  recostedInvoices: number;
  /** Invoices whose rebate is still an estimate. */
  estimatedInvoices: number;
  rebates: number;
}

export const emptyContributionSales = (): ContributionSales => ({
  net: 0,
  grossInvoiced: 0,
  invoiced: 0,
  reversed: 0,
  moved: 0,
  costedInvoices: 0,
  costedNet: 0,
  cost: 0,
  recostedInvoices: 0,
  estimatedInvoices: 0,
  rebates: 0,
});

export interface ContributionMonth {
  month: string;
  sales: ContributionSales;
  teamNet: number;
  /** The part of `teamNet` that belongs to any salesman. */
  attributedNet: number;
  /** Null when none was recorded. */
  commissions: number | null;
  expectCommission: boolean;
  outsideCommissions: number;
}

/** How much of the team's sales belongs to salesmen, in per cent; null where the sums make no sense. */
export function reviewAttributionCoverage(attributed: number, team: number): number | null {
  return team > 0 && attributed >= 0 && attributed <= team ? round2((attributed / team) * 100) : null;
}

const mostlyAttributed = (attributed: number, team: number) =>
  wholeHalalas(attributed) * 10 >= wholeHalalas(team) * 9;

/** What was kept of a salesman's sales over some months; `override` replaces the sums of the team's sales. */
export function contributionPeriod(
  key: string,
  name: string | null,
  period: string,
  months: readonly ContributionMonth[],
  override?: { net: number; attributed: number },
): ContributionRow {
  const sales = emptyContributionSales();
  const team = { net: 0, attributed: 0 };
  let commissions: number | null = null;
  let outsideCommissions = 0;
  const unpaidMonths: string[] = [];
  for (const month of months) {
    for (const field of Object.keys(sales) as (keyof ContributionSales)[]) {
      // Rounded at each step, since sales that cancel out would leave a tiny remainder to divide by.
      sales[field] = round2(sales[field] + round2(month.sales[field]));
    }
    team.net += month.teamNet;
    team.attributed += month.attributedNet;
    if (month.commissions !== null) commissions = (commissions ?? 0) + month.commissions;
    else if (month.expectCommission) unpaidMonths.push(month.month);
    outsideCommissions += month.outsideCommissions;
  }
  const { net: teamNet, attributed } = override ?? team;
  const coverage = reviewAttributionCoverage(round2(attributed), round2(teamNet));
  const contribution = round2(
    sales.costedNet - sales.cost + sales.rebates - (commissions ?? 0) - outsideCommissions,
  );
  const share = (part: number, whole: number) => (whole > 0 ? round2((part / whole) * 100) : null);

  return {
    period,
    key,
    name,
    netSales: round2(sales.net),
    contributionPct: sales.costedNet > 0 ? share(contribution, sales.net) : null,
    reliability: {
      comparable:
        key !== UNATTRIBUTED &&
        coverage !== null &&
        mostlyAttributed(attributed, teamNet) &&
        months.length > 0 &&
        months.every(comparableMonth),
      attributionCoveragePct: coverage,
      recostedSharePct: share(sales.recostedInvoices, sales.invoiced),
      uncostedSharePct: share(round2(sales.invoiced - sales.costedInvoices), sales.invoiced),
      estimatedRebateSharePct: share(sales.estimatedInvoices, sales.invoiced),
      reversalSharePct: share(sales.reversed, sales.grossInvoiced),
      movedBillSharePct: share(sales.moved, sales.grossInvoiced),
      unpaidMonths,
    },
    costedNetSales: round2(sales.costedNet),
    cost: round2(sales.cost),
    rebates: round2(sales.rebates),
    commissions: commissions === null ? null : round2(commissions),
    outsideCommissions: round2(outsideCommissions),
    contribution,
  };
}

/**
 * Whether a salesman's month can be compared: nearly all of the team's sales must belong to some salesman, and nearly
 * all of his own invoices must have a settled cost.
 */
export function comparableMonth({ sales, teamNet, attributedNet }: ContributionMonth): boolean {
  const { invoiced, costedInvoices, estimatedInvoices } = sales;
  const unsettled = invoiced - costedInvoices + estimatedInvoices;
  const rounding = Number.EPSILON * (invoiced + costedInvoices + estimatedInvoices) * 10;
  return (
    teamNet > 0 &&
    wholeHalalas(attributedNet) <= wholeHalalas(teamNet) &&
    mostlyAttributed(attributedNet, teamNet) &&
    sales.net > 0 &&
    sales.costedNet > 0 &&
    invoiced > 0 &&
    unsettled * 10 <= invoiced + rounding
  );
}

/** What commissions cost for one employee in one month. */
export interface CommissionCover {
  /** Null when no commission of the employee's own is recorded. */
  staff: number | null;
  outside: number;
}

/** The covers by "employee/month". Outside commissions are charged to the employee they are linked to, if wanted. */
export function coveredCommissions(
  rows: readonly {
    employeeId: string | null;
    group: "staff" | "outside";
    month: string;
    commissions: number;
    incentives: number;
  }[],
  includeOutside: boolean,
): Map<string, CommissionCover> {
  const covers = new Map<string, CommissionCover>();
  for (const { employeeId, group, month, commissions, incentives } of rows) {
    if (employeeId === null || (group === "outside" && !includeOutside)) continue;
    const key = `${employeeId}/${month}`;
    const cover = covers.get(key) ?? { staff: null, outside: 0 };
    const amount = commissions + incentives;
    if (group === "staff") cover.staff = round2((cover.staff ?? 0) + amount);
    else cover.outside = round2(cover.outside + amount);
    covers.set(key, cover);
  }
  return covers;
}

/** A rebate that the books already hold for a supplier. */
export interface BookedRebate {
  annualBooked: boolean;
  /** The rebate as a fraction. */
  rate: number;
}

export type ContributionRebateTerm = Omit<RebateTerm, "position"> & {
  cadence: "invoice" | "quarterly" | "annual";
};

/** The rebate on a sale of that day, as a fraction, and whether some of it is only expected. */
export function contributionRebate(
  day: string,
  terms: readonly ContributionRebateTerm[],
  booked: BookedRebate | null | undefined,
  excludeInvoiceTerms: boolean,
): { rate: number; estimated: boolean } {
  const expected = terms.filter(({ cadence }) =>
    booked ? cadence === "annual" && !booked.annualBooked : cadence !== "invoice" || !excludeInvoiceTerms,
  );
  const inOrder = expected.map((term, position) => ({ ...term, position }));
  const { netFactor } = rebateBreakdown(inOrder, day);
  return { rate: 1 - (1 - (booked?.rate ?? 0)) * netFactor, estimated: netFactor < 1 };
}

export function purchaseBasedCost(a: number, b: number, c: number, d: number): number {
  return (a * d) / (b * c);
}
