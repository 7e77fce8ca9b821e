import { round3, sum } from "../../foundation/statistics.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { forecastSigma } from "../order-up-to.ts";
import { type MethodCell } from "./backtest-pairs.ts";
import { activeAt, categoryContexts, type CategoryContext, EMPTY_CATEGORY } from "./category-context.ts";
import { choiceFor, type MethodChoice } from "./choice.ts";
import { type DemandDriver } from "./drivers.ts";
import { cleanLevel, type PreparedHistory, stockOutInBase } from "./history.ts";
import { type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { forecastWithFallback, methodById, type MethodForecast, nextMonthForecasts } from "./methods.ts";
import { prepareHistory } from "./prepare-history.ts";
import { METHOD_RULES } from "./rules.ts";
import { rawLevel } from "./seasonal-methods.ts";
import { type DemandClass } from "./vocabulary.ts";

export type EstimateScope = "category" | "class" | "fallback";

const CONFIDENCE = ["low", "medium", "high"] as const;

export interface ItemEstimate {
  itemCode: string;
  category: string;
  demandClass: DemandClass;
  adi: number | null;
  cv2: number | null;
  sellingMonths: number;
  /** The average of the last three months, before any cleaning. */
  rawMonthly: number;
  /** The average of the latest clean months. */
  regularMonthly: number | null;
  method: DemandMethod;
  scope: EstimateScope;
  /** The forecast for the first month of the horizon. */
  estimate: number;
  horizon: number[];
  /** What every method that suits the item expects for the next month. */
  forecasts: Partial<Record<DemandMethod, number>>;
  drivers: DemandDriver[];
  censoredMonths: string[];
  /** How much was taken out as one-off orders, and how much was cut from a spike. */
  excludedQty: number;
  cappedQty: number;
  confidence: (typeof CONFIDENCE)[number];
  /** The standard deviation of a month's demand around the estimate. */
  sigma: number | null;
}

const FROM_MONTHS = { high: 12, medium: 6 };
const HIGHEST_WAPE = 0.8;

/** Forecasts each item from its months up to `end`, the last whole one: a running month would look like low demand. */
export function estimateItems(
  items: readonly DemandItemHistory[],
  end: string,
  choice: MethodChoice,
  cells: readonly MethodCell[],
  options: CustomerOptions = {},
): ItemEstimate[] {
  const histories = items.map((item) => prepareHistory(item, end, options));
  return estimateContexts(histories, end, choice, cells);
}

/** The next three months of each item, by the method that did best for its kind. */
export function estimateContexts(
  histories: readonly PreparedHistory[],
  end: string,
  choice: MethodChoice,
  cells: readonly MethodCell[],
): ItemEstimate[] {
  const categories = categoryContexts(histories.filter(activeAt), end);
  const cellOf = cellFinder(cells);
  return histories.map((history) => {
    const { category, cleaning, currentLongGap, demandClass, stats } = history;
    const context = categories.get(category) ?? EMPTY_CATEGORY;
    const { method, scope, forecast } = chosenForecast(history, context, choice);
    const wape = cellOf(demandClass, scope, category, method)?.wape ?? null;
    const horizon = currentLongGap.length > 0 ? forecast.values.map(() => 0) : forecast.values;
    const estimate = horizon[0]!;
    const regular = cleanLevel(history);
    const drivers: DemandDriver[] = [...forecast.drivers];
    if (currentLongGap.length > 0) drivers.push({ kind: "long_gap", months: currentLongGap });
    drivers.push({ kind: "method", method, demandClass, scope, wape });
    return {
      itemCode: history.itemCode,
      category,
      demandClass,
      adi: stats.adi,
      cv2: stats.cv2,
      sellingMonths: stats.sellingMonths,
      rawMonthly: round3(Math.max(0, rawLevel(history))),
      regularMonthly: regular && round3(regular.level),
      method,
      scope,
      estimate,
      horizon,
      forecasts: nextMonthForecasts(history, context),
      drivers,
      censoredMonths: history.censored,
      excludedQty: round3(
        sum(cleaning.map((driver) => (driver.kind === "one_off_order" ? driver.excess : 0))),
      ),
      cappedQty: round3(
        sum(cleaning.map((driver) => (driver.kind === "spike_month" ? driver.qty - driver.cap : 0))),
      ),
      confidence: confidenceIn(stats.sellingMonths, wape),
      sigma: forecastSigma(wape, estimate),
    };
  });
}

interface ChosenForecast {
  method: DemandMethod;
  scope: EstimateScope;
  forecast: MethodForecast;
}

function chosenForecast(
  history: PreparedHistory,
  context: CategoryContext,
  choice: MethodChoice,
): ChosenForecast {
  const chosen = choiceFor(choice, history.demandClass, history.category);
  const horizon = METHOD_RULES.horizonMonths;
  if (chosen.method === "avg3" && stockOutInBase(history)) {
    // A plain average would take the empty shelf for a lack of demand.
    const forecast = methodById("clean")!.forecast(history, context, horizon);
    if (forecast) return { method: "clean", scope: chosen.scope, forecast };
  }
  const { method, forecast } = forecastWithFallback(chosen.method, history, context, horizon);
  return { method, scope: method === chosen.method ? chosen.scope : "fallback", forecast };
}

/**
 * Returns a function that finds the score of a method where it was chosen. A fallback was not chosen, so it has none.
 */
function cellFinder(cells: readonly MethodCell[]) {
  const keyOf = (...parts: (string | null)[]) => parts.join(" ");
  const known = new Map(
    cells.map((cell) => [keyOf(cell.scope, cell.method, cell.demandClass, cell.category), cell]),
  );
  return (demandClass: DemandClass, scope: EstimateScope, category: string, method: DemandMethod) =>
    known.get(keyOf(scope, method, demandClass, scope === "category" ? category : null));
}

function confidenceIn(sellingMonths: number, wape: number | null): ItemEstimate["confidence"] {
  const grade = sellingMonths >= FROM_MONTHS.high ? 2 : sellingMonths >= FROM_MONTHS.medium ? 1 : 0;
  const isDoubtful = wape === null || wape > HIGHEST_WAPE;
  return CONFIDENCE[Math.max(0, isDoubtful ? grade - 1 : grade)]!;
}
