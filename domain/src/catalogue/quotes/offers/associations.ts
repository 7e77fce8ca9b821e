import { compareTexts } from "../../../collation.ts";
import { rounded } from "../../../foundation/statistics.ts";
import { benjaminiHochberg } from "../../../purchasing/demand/statistics.ts";
import { QUOTE_RULES } from "../rules.ts";

/** How often two items were on invoices, alone and together. */
export interface BoughtPair {
  /** The other item. */
  y: string;
  invoices: number;
  invoicesX: number;
  invoicesY: number;
  both: number;
}

export interface Association {
  /** The share of the first item's invoices that hold the other. */
  confidence: number;
  /** How many times more often than the other item sells anyway. */
  lift: number;
  pValue: number;
  qValue: number;
}

/** The pairs that customers buy together more often than chance would have it, best first. */
export function associations<Pair extends BoughtPair>(pairs: readonly Pair[]): (Pair & Association)[] {
  const sold = pairs
    .filter(({ invoices, invoicesX, invoicesY }) => invoices > 0 && invoicesX > 0 && invoicesY > 0)
    .map((pair) => {
      const { invoices, invoicesX, invoicesY, both } = pair;
      const confidence = both / invoicesX;
      return {
        pair,
        confidence,
        lift: confidence / (invoicesY / invoices),
        pValue: poissonUpperTail(both, (invoicesX * invoicesY) / invoices),
      };
    });
  const qValues = benjaminiHochberg(sold.map(({ pValue }) => pValue));
  return sold
    .map(({ pair, ...measures }, at) => ({ ...pair, ...measures, qValue: qValues[at]! }))
    .filter(
      ({ both, confidence, lift, qValue }) =>
        both >= QUOTE_RULES.minPairInvoices &&
        confidence >= QUOTE_RULES.minConfidence &&
        lift >= QUOTE_RULES.minLift &&
        qValue <= QUOTE_RULES.fdr,
    )
    .map((pair) => ({ ...pair, confidence: rounded(pair.confidence, 3), lift: rounded(pair.lift, 3) }))
    .sort((a, b) => b.confidence - a.confidence || b.lift - a.lift || compareTexts(a.y, b.y));
}

const MOST_TERMS = 100_000;
const NEGLIGIBLE = 1e-12;

/** The probability that a Poisson count with the given mean reaches `count`. */
export function poissonUpperTail(count: number, mean: number): number {
  if (count <= 0) return 1;
  if (!(mean > 0)) return 0;
  let logTerm = -mean + count * Math.log(mean);
  for (let factor = 2; factor <= count; factor++) logTerm -= Math.log(factor);
  let sum = 0;
  for (let terms = 0; terms < MOST_TERMS; terms++) {
    const reached = count + terms;
    const term = Math.exp(logTerm);
    sum += term;
    if (reached > mean && term <= NEGLIGIBLE * sum) break;
    logTerm += Math.log(mean) - Math.log(reached + 1);
  }
  return Math.min(1, sum);
}
