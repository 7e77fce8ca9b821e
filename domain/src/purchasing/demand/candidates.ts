import { compareTexts } from "../../collation.ts";
import { type QuantityRow } from "../../foundation/statistics.ts";
import { CANDIDATE_RULES } from "./rules.ts";
import { benjaminiHochberg, mulberry32 } from "./statistics.ts";

/** Items that are searched for an effect together, with what they sold. */
export interface CandidateGroup {
  key: string;
  items: number;
  series: readonly QuantityRow[];
}

export interface CandidateOptions {
  seed?: number;
  permutations?: number;
}

/** Each test has draws of its own, so that one doesn't change the findings of another. */
export function drawsOf(
  { seed = 1, permutations = CANDIDATE_RULES.permutations }: CandidateOptions,
  offset = 0,
) {
  return { random: mulberry32(seed + offset), permutations };
}

export interface Judged {
  qValue: number;
  candidate: boolean;
}

/** Marks the strong effects as candidates so that only a few of all candidates are accidents; the surest come first. */
export function judged<Found extends { pValue: number }>(
  found: readonly Found[],
  isStrong: (finding: Found) => boolean,
  tieBreak: (a: Found, b: Found) => number,
): (Found & Judged)[] {
  const qValues = benjaminiHochberg(found.map(({ pValue }) => pValue));
  return found
    .map((finding, position) => {
      const qValue = qValues[position]!;
      return { ...finding, qValue, candidate: qValue <= CANDIDATE_RULES.fdr && isStrong(finding) };
    })
    .sort((a, b) => a.qValue - b.qValue || tieBreak(a, b));
}

export const byKey = (a: { key: string }, b: { key: string }) => compareTexts(a.key, b.key);
