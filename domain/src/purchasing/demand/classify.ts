import { monthsEnding } from "../../foundation/months.ts";
import { mean, quantities, round3, variance, type QuantityRow } from "../../foundation/statistics.ts";
import { CLASS_RULES } from "./rules.ts";
import { type DemandClass } from "./vocabulary.ts";

export interface ClassStats {
  class: DemandClass;
  sellingMonths: number;
  /** Months from the first sale to the end of the window. */
  span: number;
  /** Average demand interval: months for each one that sold. */
  adi: number | null;
  /** How much the selling months differ: the squared coefficient of variation. */
  cv2: number | null;
  meanSize: number;
}

/** How a series sells in the months up to `end`; excluded months are left out, not counted as without a sale. */
export function classifyDemand(
  series: readonly QuantityRow[],
  end: string,
  months: number = CLASS_RULES.months,
  excluded?: ReadonlySet<string>,
): ClassStats {
  const window = monthsEnding(end, months).filter((month) => !excluded?.has(month));
  return classStats(quantities(series, window));
}

/** The same as `classifyDemand`, from the quantities of the window alone, oldest first. */
export function classStats(window: readonly number[]): ClassStats {
  const selling = window.filter((qty) => qty > 0);
  if (selling.length === 0) {
    return { class: "none", sellingMonths: 0, span: 0, adi: null, cv2: null, meanSize: 0 };
  }
  const span = window.length - window.findIndex((qty) => qty > 0);
  const adi = span / selling.length;
  const meanSize = mean(selling);
  const cv2 = selling.length > 1 ? variance(selling) / meanSize ** 2 : null;
  return {
    class: selling.length < CLASS_RULES.minSellingMonths ? "sparse" : classOf(adi, cv2 ?? 0),
    sellingMonths: selling.length,
    span,
    adi: round3(adi),
    cv2: cv2 === null ? null : round3(cv2),
    meanSize: round3(meanSize),
  };
}

function classOf(adi: number, cv2: number): DemandClass {
  const varies = cv2 >= CLASS_RULES.cv2Cutoff;
  if (adi >= CLASS_RULES.adiCutoff) return varies ? "lumpy" : "intermittent";
  return varies ? "erratic" : "smooth";
}
