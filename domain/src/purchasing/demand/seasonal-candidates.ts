/*
 * Tests whether a group's share of the year depends on the calendar month. Each group's series is
 * cut into year blocks, and an F ratio over the comparable months is set against the ratios of
 * years shuffled within themselves. The seasonal index is worked out separately and supplies the
 * strength that the final judgement asks for.
 */
import { round4 } from "../../foundation/statistics.ts";
import { byKey, type CandidateGroup, type CandidateOptions, drawsOf, judged } from "./candidates.ts";
import { type SeasonalCandidate } from "./profile-records.ts";
import { CANDIDATE_RULES } from "./rules.ts";
import { peakMonths, seasonalIndex, troughMonths } from "./season.ts";
import { permutationPValue, shuffled } from "./statistics.ts";
import { comparableMonths, yearBlocks } from "./year-blocks.ts";

const FEWEST_MONTHS = 6;

/** Groups whose share of the year depends on the calendar month. */
export function seasonalCandidates(
  groups: readonly CandidateGroup[],
  end: string,
  options: CandidateOptions = {},
): SeasonalCandidate[] {
  const { random, permutations } = drawsOf(options);
  const found = groups.flatMap(({ key, items, series }) => {
    const blocks = yearBlocks(series, end);
    const months = blocks ? comparableMonths(blocks) : [];
    // Groups dropped here use no random draws and don't reach `judged`.
    if (!blocks || months.length < FEWEST_MONTHS) return [];
    const years = blocks.years.map((year) => year.map(({ share }) => share));
    // Shuffling inside each year keeps that year's shares together and breaks only their tie to
    // the calendar month.
    const draw = () => differenceOfMonths(endToEnd(years.map((shares) => shuffled(shares, random))), months);
    // The ratio is never negative, so the two-sided count is in effect one-sided. With 1999
    // permutations the smallest possible value is 1 / 2000 = 0.0005, which four decimals still
    // hold.
    const pValue = permutationPValue(differenceOfMonths(endToEnd(years), months), draw, permutations);
    // This can be null although the group was tested, for instance when a year sold too little;
    // the strength is then null and `isStrong` fails.
    const index = seasonalIndex(series, end);
    return {
      key,
      items,
      years: years.length,
      yearlyQty: Math.round(blocks.yearlyQty),
      strength: index && index.strength,
      indices: index && index.indices,
      peakMonths: index ? peakMonths(index) : [],
      troughMonths: index ? troughMonths(index) : [],
      pValue: round4(pValue),
    };
  });
  const isStrong = ({ strength }: { strength: number | null }) =>
    strength !== null && strength >= CANDIDATE_RULES.minSeasonStrength;
  return judged(found, isStrong, byKey);
}

/** Joins the years to one list. `flat` would do the same, but takes ten times as long. */
const endToEnd = (years: readonly number[][]) => ([] as number[]).concat(...years);

/** The F ratio of an analysis of variance: how far calendar months lie apart, against how far years do. */
function differenceOfMonths(shares: readonly number[], months: readonly (readonly number[])[]): number {
  let size = 0;
  let total = 0;
  let within = 0;
  const means = new Array<number>(months.length);
  for (let month = 0; month < months.length; month += 1) {
    // Positions in the joined list, one calendar month at a time. Shares 1, 3, 2, 4 with places
    // [0, 2] and [1, 3] have means 1.5 and 3.5, so `within` is 1, `between` is 4 and the result is
    // 4 / 1 / (1 / 2) = 8.
    const places = months[month]!;
    let sold = 0;
    for (const place of places) sold += shares[place]!;
    const mean = sold / places.length;
    for (const place of places) within += (shares[place]! - mean) ** 2;
    means[month] = mean;
    size += places.length;
    total += sold;
  }
  let between = 0;
  for (let month = 0; month < months.length; month += 1) {
    between += months[month]!.length * (means[month]! - total / size) ** 2;
  }
  const freedom = Math.max(1, size - months.length);
  // The tiny addend keeps the ratio finite when every year repeats the same shares and `within` is
  // 0.
  return between / Math.max(1, months.length - 1) / (within / freedom + 1e-9);
}
