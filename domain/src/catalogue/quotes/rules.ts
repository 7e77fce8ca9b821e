/**
 * The numbers by which the quote desk decides, limits, suggests and prices. How much each part of a match weighs is in
 * `score-entry.ts`. Those that nothing here reads are for callers outside.
 */
export const QUOTE_RULES = {
  /** Lowest score of the best candidate, and its lowest lead over the second, for a line to count as matched. */
  matchMin: 0.55,
  clearLead: 0.08,
  candidateMin: 0.3,
  candidates: 3,
  displayCandidates: 5,
  /** For callers outside, as are the next three. */
  rerankCandidates: 10,
  retrievalLead: 5,
  learnedBoost: 4,
  sellingUnitBoost: 4,
  maxLines: 100,
  /** For callers outside; a draft tells its own number of months. */
  historyMonths: 12,
  /** What two items bought together must reach to count as companions. */
  minPairInvoices: 3,
  minConfidence: 0.1,
  minLift: 1.5,
  /** Highest share of false discoveries among the companions. */
  fdr: 0.1,
  maxSuggestions: 8,
  /** For callers outside. */
  maxSubstituteLines: 5,
  /** The margin over the cost, as a share of the cost, when the caller names none. */
  minMargin: 0.1,
  rangeMinCustomers: 3,
} as const;

/** The parts of a quote line that tell whether a person must still choose. */
export interface QuoteChoiceState {
  status: "matched" | "choose" | "ambiguous" | "none" | "chosen";
  question: string | null;
  notes: readonly string[];
}

const DOUBTS: ReadonlySet<string> = new Set(["ai_unsure", "readings_differ", "unit_differs", "pack_unit"]);

/**
 * Whether a person must still choose the item of a line. A choice already made settles the line, whatever was asked or
 * doubted about it.
 */
export function quoteNeedsChoice({ status, question, notes }: QuoteChoiceState): boolean {
  if (status === "chosen") return false;
  return status !== "matched" || Boolean(question) || notes.some((note) => DOUBTS.has(note));
}
