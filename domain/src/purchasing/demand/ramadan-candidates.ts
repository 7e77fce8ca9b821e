/*
 * Tests whether the demand of groups rises or falls with Ramadan. For each group it compares a
 * calendar month with itself across years, fits one slope over all those months, and sets it
 * against slopes from shuffled weights to get a p-value. The groups are then judged together,
 * since how convincing one finding is depends on how many were tested.
 */
import { mean, round3, round4, sum } from "../../foundation/statistics.ts";
import { ramadanShare } from "./calendar.ts";
import { byKey, type CandidateGroup, type CandidateOptions, drawsOf, judged } from "./candidates.ts";
import { type CalendarCandidate } from "./profile-records.ts";
import { CANDIDATE_RULES } from "./rules.ts";
import { permutationPValue, shuffled } from "./statistics.ts";
import { comparableMonths, yearBlocks } from "./year-blocks.ts";

const SEED_OFFSET = 7919;

/** Groups whose demand changes with the part of a month that falls in Ramadan and the Eid after it. */
export function calendarCandidates(
  groups: readonly CandidateGroup[],
  end: string,
  options: CandidateOptions = {},
): CalendarCandidate[] {
  const { random, permutations } = drawsOf(options, SEED_OFFSET);
  const found = groups.flatMap(({ key, items, series }) => {
    const blocks = yearBlocks(series, end);
    if (!blocks) return [];
    // Flattened so that one place finds both a month's share and its weight.
    const months = blocks.years.flat();
    const weights = months.map(({ month }) => ramadanShare(month));
    // Without any Ramadan in the months there is nothing to measure, so the group is not tested.
    if (sum(weights) <= 0) return [];

    // Ramadan moves through the year, so each calendar month is compared with itself in other years.
    const calendarMonths = comparableMonths(blocks).map((places) => ({
      shares: centred(places.map((place) => months[place]!.share)),
      weights: centred(places.map((place) => weights[place]!)),
    }));
    const spread = sum(calendarMonths.flatMap((month) => month.weights.map((weight) => weight ** 2)));
    // The least-squares slope of centred values. For one calendar month with weights 0 and 1 and
    // shares 1 and 1.2, it is 0.1 / 0.5 = 0.2, a ratio of 1.2.
    const slope = (weightsOf: (month: { weights: number[] }) => readonly number[]) => {
      let together = 0;
      for (const month of calendarMonths) {
        const own = weightsOf(month);
        for (let year = 0; year < own.length; year += 1) together += own[year]! * month.shares[year]!;
      }
      return spread > 0 ? together / spread : 0;
    };
    const effect = slope((month) => month.weights);
    // Weights are shuffled between the years of the same calendar month, so ordinary seasons
    // cannot pass for an effect. Shuffling keeps the squares, so `spread` still holds.
    const draw = () => slope((month) => shuffled(month.weights, random));
    return {
      key,
      feature: "ramadan" as const,
      items,
      years: blocks.years.length,
      ratio: round3(Math.max(0, 1 + effect)),
      pValue: round4(permutationPValue(effect, draw, permutations)),
    };
  });
  return judged(found, ({ ratio }) => Math.abs(ratio - 1) >= CANDIDATE_RULES.minCalendarEffect, byKey);
}

/**
 * The results add up to zero. A calendar month seen in a single year becomes 0 and adds nothing to
 * the slope.
 */
function centred(values: readonly number[]): number[] {
  const centre = mean(values);
  return values.map((value) => value - centre);
}
