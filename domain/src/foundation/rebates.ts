import { divRoundHalfUp } from "./decimal.ts";
import { round2 } from "./display-money.ts";
import { halalasToNumber, toHalalas } from "./money.ts";

export const MAX_REBATE_PERCENT = 50;

export type RebateTerm = {
  percent: number;
  /** Terms apply one after another, lowest position first. */
  position: number;
  effectiveFrom: string;
  /** The last day, or null for open-ended. */
  effectiveTo: string | null;
};

export type RebateBreakdown<Term = RebateTerm> = {
  /** The share of the cost left after every term. */
  netFactor: number;
  /** The share of the full cost that each term takes off. */
  portions: { term: Term; factor: number }[];
};

export function rebateBreakdown<Term extends RebateTerm>(
  terms: readonly Term[],
  date: string,
): RebateBreakdown<Term> {
  const active = terms
    .filter((term) => term.effectiveFrom <= date && (term.effectiveTo === null || date <= term.effectiveTo))
    .sort((a, b) => a.position - b.position);

  let netFactor = 1;
  const portions = active.map((term) => {
    const rate = checkedPercent(term.percent) / 100;
    const factor = netFactor * rate;
    netFactor *= 1 - rate;
    return { term, factor };
  });
  return { netFactor, portions };
}

/** The cost counts in whole halalas, 0.035 as 0.04; the terms compound exactly and are rounded once, at the end. */
export function costAfterRebates(
  cost: number | null,
  breakdown: RebateBreakdown<Pick<RebateTerm, "percent">>,
): number | null {
  if (cost === null || breakdown.portions.length === 0) return cost;
  let halalas = toHalalas(cost.toFixed(2));
  let divisor = 1n;
  for (const { term } of breakdown.portions) {
    halalas *= 10_000n - BigInt(Math.round(term.percent * 100));
    divisor *= 10_000n;
  }
  return halalasToNumber(divRoundHalfUp(halalas, divisor));
}

function checkedPercent(percent: number): number {
  if (percent > 0 && percent <= MAX_REBATE_PERCENT && round2(percent) === percent) return percent;
  throw new RangeError("Rebate percentage must be 0.01–50.00 with at most two decimals");
}
