/** What the forecast methods read and how they smooth. */
export const METHOD_RULES = {
  historyMonths: 36,
  horizonMonths: 3,
  /** The clean level is the mean of the latest `levelMonths` known months among the last `levelLookback`. */
  levelMonths: 3,
  levelLookback: 12,
  crostonAlpha: 0.1,
  tsbAlpha: 0.1,
  tsbBeta: 0.1,
  sesAlphas: [0.1, 0.2, 0.3, 0.5],
  holtAlphas: [0.2, 0.4],
  holtBeta: 0.1,
  holtPhis: [0.8, 0.9, 0.98],
  /** The fewest known months for smoothing; a damped trend needs twice as many. */
  smoothingMinMonths: 3,
  calendarShrink: 2,
  calendarMinMonths: 18,
  categoryMinPairs: 60,
  /** Not read by the engine: for the server, which stores the runs. */
  keepItemRuns: 3,
} as const;

/** How sales are cleaned, when a season counts and when a method may replace another. */
export const DEMAND_RULES = {
  baseMonths: 3,
  /** Where one-off orders and a spike are sought. */
  lookbackMonths: 12,
  /** A one-off order is at least this many typical lines. */
  bulkFactor: 5,
  /** The customer of a one-off order bought the item in at most this many months of the lookback. */
  maxRepeatMonths: 2,
  /** A one-off order is at least this share of what all customers took that month. */
  minShare: 0.25,
  /** A size that different customers' single orders reach in more months than this is the item's usual trade. */
  maxOneOffMonths: 3,
  spikeFactor: 3,
  spikeIsolation: 2,
  spikeMinSellingMonths: 6,
  seasonMinMonths: 24,
  seasonShrink: 2,
  seasonMinYearlyQty: 120,
  seasonMinDeviation: 0.1,
  backtestMonths: 6,
  promoteMargin: 0.02,
  backtestMinPairs: 30,
} as const;

export const CLASS_RULES = { months: 24, adiCutoff: 1.32, cv2Cutoff: 0.49, minSellingMonths: 3 } as const;

export const STOCK_OUT_RULES = {
  months: 24,
  minSellingMonths: 3,
  /** A shelf with less than this share of a typical month counts as empty. */
  coverFraction: 0.1,
  /** An absence that is longer, or that no sale came shortly before, is a real lack of demand. */
  maxCensoredRun: 6,
  saleWithinMonths: 3,
} as const;

export const CASH_ACCOUNT_RULES = {
  minDocuments: 30,
  docShare: 0.05,
  itemShare: 0.05,
  minDocumentsByName: 10,
} as const;

export const CANDIDATE_RULES = {
  permutations: 1999,
  /** The share of false findings among all that are accepted. */
  fdr: 0.1,
  minSeasonStrength: 0.3,
  minCalendarEffect: 0.1,
  maxLag: 3,
  maxLagGroups: 8,
  lagMonths: 36,
  minLagCorrelation: 0.3,
  minLagPairs: 18,
} as const;

/** Edges between the shares of an item's top customer; the last lets a share of exactly 1 in. */
export const CONCENTRATION_BUCKETS = [0, 0.25, 0.5, 0.8, 1.0001] as const;

/** Months of customer lines that are searched for an item's top customer. */
export const DETAIL_MONTHS = 12;
