import { daysInMonth, shiftYearMonth } from "../foundation/months.ts";
import { median } from "../foundation/statistics.ts";
import { type SalesPeriod } from "../sales/reports/sales-figures.ts";

export const KPI_TRACKS = ["sales", "delivery", "branch", "unmeasured"] as const;
export type KpiTrack = (typeof KPI_TRACKS)[number];

/** What a track's score is made of, and how much each part counts. */
export const SALES_KPI_WEIGHTS = { grossMargin: 100 } as const;
export const DELIVERY_KPI_WEIGHTS = { success: 40, evidence: 40, pace: 20 } as const;

export const KPI_COMPONENT_KEYS = [
  "netSales",
  "customers",
  "collections",
  "growth",
  "retention",
  "returns",
  "discounts",
  "grossMargin",
  "success",
  "evidence",
  "pace",
] as const;
export type KpiComponentKey = (typeof KPI_COMPONENT_KEYS)[number];

export type KpiBetter = "higher" | "lower";

export const KPI_DIRECTION: Readonly<Record<KpiComponentKey, KpiBetter>> = {
  grossMargin: "higher",
  netSales: "higher",
  customers: "higher",
  collections: "lower",
  growth: "higher",
  retention: "higher",
  returns: "lower",
  discounts: "lower",
  success: "higher",
  evidence: "higher",
  pace: "higher",
};

/**
 * The limits of scoring. Only `minPeers` and `minWeightShare` are applied here, the others by whoever gathers the
 * figures.
 */
export const KPI_RULES = {
  minPeers: 3,
  minInvoices: 5,
  minStops: 10,
  minTenureShare: 0.5,
  formerAfterDays: 90,
  minWeightShare: 0.5,
  retentionPrior: 5,
  stopsPrior: 5,
  amountPriorShare: 0.25,
  growthDampingShare: 0.5,
  strengthAt: 70,
  focusAt: 30,
} as const;

export const KPI_BANDS = ["leading", "on_track", "building", "support"] as const;
export type KpiBand = (typeof KPI_BANDS)[number];

export function kpiBand(score: number): KpiBand {
  if (score >= 75) return "leading";
  if (score >= 50) return "on_track";
  return score >= 25 ? "building" : "support";
}

type Figure = number | null;
const isFigure = (value: Figure | undefined): value is number => Number.isFinite(value);

/** Where each value stands among all of them, from 0 for the worst to 100 for the best; equal ones share a place. */
export function percentiles(values: readonly Figure[], direction: KpiBetter): Figure[] {
  const known = values.filter(isFigure);
  const beats = (value: number, other: number) => (direction === "higher" ? value > other : value < other);
  return values.map((value) => {
    if (!isFigure(value)) return null;
    if (known.length < 2) return 50;
    const beaten = known.filter((other) => beats(value, other)).length;
    const equal = known.filter((other) => other === value).length - 1;
    return Math.round(((beaten + equal / 2) / (known.length - 1)) * 1000) / 10;
  });
}

export interface WeightedPercentile {
  weight: number;
  percentile: Figure;
}

/** The mean of the percentiles by weight; null when too much of the weight has no percentile. */
export function compositeScore(components: readonly WeightedPercentile[]): Figure {
  let total = 0;
  let known = 0;
  let points = 0;
  for (const { weight, percentile } of components) {
    total += weight;
    if (percentile === null) continue;
    known += weight;
    points += weight * percentile;
  }
  return total > 0 && known / total >= KPI_RULES.minWeightShare ? Math.round(points / known) : null;
}

export interface ScoredPeer<Key extends string> {
  id: string;
  percentiles: Record<Key, Figure>;
  score: Figure;
  /** People with the same score share a rank, and the next one is skipped. */
  rank: Figure;
}

/**
 * Scores people of one track against each other; too few of them get no scores. Pass only whom the board ranks,
 * since people who have left or are new would take ranks from the others.
 */
export function scorePeers<Key extends string>(
  people: readonly { id: string; values: Readonly<Partial<Record<NoInfer<Key>, Figure>>> }[],
  weights: Readonly<Record<Key, number>>,
  directions: Readonly<Record<NoInfer<Key>, KpiBetter>>,
): ScoredPeer<Key>[] {
  const enough = people.length >= KPI_RULES.minPeers;
  const keys = Object.keys(weights) as Key[];
  const places = keys.map((key) => {
    const values = people.map((person) => (enough ? (person.values[key] ?? null) : null));
    return percentiles(values, directions[key]);
  });
  const scores = people.map((_, position) =>
    compositeScore(keys.map((key, i) => ({ weight: weights[key], percentile: places[i]![position]! }))),
  );
  return people.map(({ id }, position) => {
    const score = scores[position]!;
    const own = keys.map((key, i) => [key, places[i]![position]!] as const);
    return {
      id,
      percentiles: Object.fromEntries(own) as Record<Key, Figure>,
      score,
      rank: score === null ? null : 1 + scores.filter((other) => other !== null && other > score).length,
    };
  });
}

export function peerMedian(values: readonly Figure[]): Figure {
  const known = values.filter(isFigure);
  return known.length === 0 ? null : median(known);
}

/** A rate drawn towards `prior`, the more so the smaller its base: two of two isn't yet a hundred per cent. */
export function shrinkRate(count: number, base: number, prior: number, priorWeight: number): Figure {
  const weight = Math.max(0, priorWeight);
  return base + weight > 0 ? (count + weight * prior) / (base + weight) : null;
}

/** Growth as a fraction; `damping` keeps a tiny earlier amount from making it enormous. */
export function dampedGrowth(current: number, previous: number, damping: number): Figure {
  const from = previous + Math.max(0, damping);
  return from > 0 ? (current - previous) / from : null;
}

const MONTHS_BACK: Partial<Record<SalesPeriod, number>> = {
  last_3_months: 3,
  last_6_months: 6,
  last_12_months: 12,
  year_to_date: 12,
};

/** The days with which a period's days are compared. */
export function previousWindow(period: SalesPeriod, from: string, to: string): { from: string; to: string } {
  const back = -(MONTHS_BACK[period] ?? 1);
  return { from: shiftMonthsKeepDay(from, back), to: shiftMonthsKeepDay(to, back, true) };
}

/** The same day `months` away, or the last day of a shorter month. With `keepMonthEnd` the end of a month stays one. */
function shiftMonthsKeepDay(day: string, months: number, keepMonthEnd = false): string {
  const target = shiftYearMonth(day.slice(0, 7), months);
  const dayOfMonth = Number(day.slice(8));
  const last = daysInMonth(target);
  const isMonthEnd = keepMonthEnd && dayOfMonth === daysInMonth(day.slice(0, 7));
  return `${target}-${String(isMonthEnd ? last : Math.min(dayOfMonth, last)).padStart(2, "0")}`;
}

/** How many days a window has, its first and last included. */
export function windowDays(from: string, to: string): number {
  return Math.round((Date.parse(to) - Date.parse(from)) / 86_400_000) + 1;
}
