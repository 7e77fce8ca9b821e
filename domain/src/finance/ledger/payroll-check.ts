import { monthDiff } from "../../foundation/months.ts";
import { median } from "../../foundation/statistics.ts";

export const PAYROLL_POSTINGS = ["normal", "short", "heavy"] as const;
export type PayrollPosting = (typeof PAYROLL_POSTINGS)[number];

export interface PayrollPair {
  shortMonth: string;
  heavyMonth: string;
  averageMonthlyCost: number;
}

const MONTHS_TO_COMPARE = 4;

/** Finds months whose wages were posted in a neighbouring one. Costs are in riyals, null without a posting. */
export function assessPayrollPosting<Month extends { month: string; cost: number | null }>(
  months: readonly Month[],
): {
  months: (Month & { posting: PayrollPosting })[];
  typicalMonthlyCost: number | null;
  pairs: PayrollPair[];
} {
  const halalas = (month: Month) => (month.cost === null ? null : Math.round(month.cost * 100));
  const known = months.map(halalas).filter((cost) => cost !== null);
  const typical = median(known.filter((cost) => cost > 0));
  const postingOf = (month: Month): PayrollPosting => {
    const cost = halalas(month);
    if (cost === null || typical <= 0 || known.length < MONTHS_TO_COMPARE) return "normal";
    if (cost > 1.5 * typical) return "heavy";
    return cost < 0.5 * typical ? "short" : "normal";
  };
  const assessed = months.map((month) => ({ ...month, posting: postingOf(month) }));

  const pairs: PayrollPair[] = [];
  const inOrder = [...assessed].sort((a, b) => (a.month < b.month ? -1 : a.month > b.month ? 1 : 0));
  for (let i = 1; i < inOrder.length; i += 1) {
    const both = [inOrder[i - 1]!, inOrder[i]!] as const;
    const short = both.find(({ posting }) => posting === "short");
    const heavy = both.find(({ posting }) => posting === "heavy");
    if (!short || !heavy || monthDiff(both[0].month, both[1].month) !== 1) continue;
    const sum = halalas(short)! + halalas(heavy)!;
    if (Math.abs(sum - 2 * typical) > 0.5 * typical) continue;
    pairs.push({
      shortMonth: short.month,
      heavyMonth: heavy.month,
      averageMonthlyCost: Math.round(sum / 2) / 100,
    });
    // The next pair begins after this one, since a month belongs to one pair at most.
    i += 1;
  }
  return { months: assessed, typicalMonthlyCost: typical > 0 ? typical / 100 : null, pairs };
}
