import { compareTexts } from "../../collation.ts";
import { monthsEnding } from "../../foundation/months.ts";
import { mean, quantities, round3, round4, sum } from "../../foundation/statistics.ts";
import { type CandidateGroup, type CandidateOptions, drawsOf, judged } from "./candidates.ts";
import { type LagCandidate } from "./profile-records.ts";
import { CANDIDATE_RULES } from "./rules.ts";
import { pearson, permutationPValue, shuffled } from "./statistics.ts";

const { lagMonths, maxLag, maxLagGroups, minLagCorrelation, minLagPairs } = CANDIDATE_RULES;
const SEED_OFFSET = 104_729;
const LAGS = Array.from({ length: maxLag }, (_, position) => position + 1);

interface Lead {
  lag: number;
  correlation: number;
  pairs: number;
}

/** Pairs of groups where a change of one foretells a change of the other, one to three months later. */
export function lagCandidates(
  groups: readonly CandidateGroup[],
  end: string,
  options: CandidateOptions = {},
): LagCandidate[] {
  const { random, permutations } = drawsOf(options, SEED_OFFSET);
  const changing = largestGroups(groups, end).flatMap(({ key, sold }) => {
    const changes = changesOf(sold);
    return changes ? [{ key, changes }] : [];
  });
  const found = changing.flatMap((from) =>
    changing.flatMap((to) => {
      if (from === to) return [];
      const followers = LAGS.map((lag) => to.changes.slice(lag));
      const lead = strongestLead(from.changes, followers);
      if (lead.pairs === 0) return [];
      const draw = () => strongestLead(shuffled(from.changes, random), followers).correlation;
      return {
        from: from.key,
        to: to.key,
        lag: lead.lag,
        correlation: round3(lead.correlation),
        pairs: lead.pairs,
        pValue: round4(permutationPValue(lead.correlation, draw, permutations)),
      };
    }),
  );
  return judged(
    found,
    ({ correlation }) => Math.abs(correlation) >= minLagCorrelation,
    (a, b) =>
      Math.abs(b.correlation) - Math.abs(a.correlation) ||
      compareTexts(a.from, b.from) ||
      compareTexts(a.to, b.to) ||
      a.lag - b.lag,
  );
}

/** The groups that sell most, with their sales since the first month in which any group has some. */
function largestGroups(groups: readonly CandidateGroup[], end: string) {
  const window = monthsEnding(end, lagMonths);
  const selling = new Set(
    groups.flatMap(({ series }) => series.filter(({ qty }) => qty !== 0).map(({ month }) => month)),
  );
  const first = window.findIndex((month) => selling.has(month));
  const months = first < 0 ? [] : window.slice(first);
  return groups
    .map(({ key, series }) => ({ key, sold: quantities(series, months).map((qty) => Math.max(0, qty)) }))
    .map((group) => ({ ...group, total: sum(group.sold) }))
    .sort((a, b) => b.total - a.total || compareTexts(a.key, b.key))
    .slice(0, maxLagGroups);
}

/**
 * How far each month is from what the month before suggested, in logarithms; null without sales or with too few months.
 */
function changesOf(sold: readonly number[]): number[] | null {
  const level = mean(sold);
  if (level <= 0 || sold.length < 3) return null;
  const logs = sold.map((qty) => Math.log(Math.max(qty, 0.05 * level)));
  const before = logs.slice(0, -1);
  const after = logs.slice(1);
  const meanBefore = mean(before);
  const meanAfter = mean(after);
  const spread = sum(before.map((value) => (value - meanBefore) ** 2));
  const together = sum(before.map((value, month) => (value - meanBefore) * (after[month]! - meanAfter)));
  const slope = spread === 0 ? 0 : Math.min(0.95, Math.max(-0.95, together / spread));
  const intercept = meanAfter - slope * meanBefore;
  return after.map((value, month) => value - intercept - slope * before[month]!);
}

/**
 * The lag at which the changes of two groups go together most. `followers` are the other group's changes from one month
 * later on, from two months later on, and so on.
 */
function strongestLead(changes: readonly number[], followers: readonly (readonly number[])[]): Lead {
  let best: Lead = { lag: 1, correlation: 0, pairs: 0 };
  followers.forEach((later, position) => {
    if (later.length < minLagPairs) return;
    const correlation = pearson(changes, later);
    if (Math.abs(correlation) > Math.abs(best.correlation)) {
      best = { lag: position + 1, correlation, pairs: later.length };
    }
  });
  return best;
}
