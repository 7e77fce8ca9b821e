/*
 * Turns an item's history into monthly forecasts by a choice of methods. A method supplies an
 * outlook, which is either null or a lazy pair of functions for the expected quantity and the
 * drivers; the registry wraps it into a forecast over a horizon. Both lookups are built from the
 * registry once, at load. Callers either ask for one method with a fallback, or for next month's
 * figure by each method that suits the item's class.
 */
import { round3 } from "../../foundation/statistics.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { type CategoryContext } from "./category-context.ts";
import { type DemandDriver } from "./drivers.ts";
import { cleanLevel, type CleanHistory } from "./history.ts";
import { cleaningDrivers, type Outlook, type OutlookOf } from "./outlook.ts";
import { METHOD_RULES } from "./rules.ts";
import { calendar, full, rawLevel, seasonal } from "./seasonal-methods.ts";
import { croston, holtDamped, sba, ses, tsb } from "./smoothing.ts";
import { DEMAND_CLASSES, type DemandClass } from "./vocabulary.ts";

export interface MethodForecast {
  /** What is expected for each month of the horizon. */
  values: number[];
  drivers: DemandDriver[];
}

export interface ForecastMethod {
  id: DemandMethod;
  /** A rank that grows with what the method takes into account. */
  complexity: number;
  /**
   * The classes `methodsFor` offers the method to; `methodById` finds it whatever the class.
   */
  classes: readonly DemandClass[];
  /**
   * Kept beside `forecast` so that a caller can read one month without building drivers.
   */
  outlook: OutlookOf;
  /** Null when the history does not support the method. */
  forecast: (history: CleanHistory, category: CategoryContext, horizon: number) => MethodForecast | null;
}

/** The average of the last three months, before any cleaning; this method always has an answer. */
const avg3 = (history: CleanHistory): Outlook => {
  // Returns can make this negative: 5, -20 and 3 give -4, which `valueAhead` later raises to 0.
  const level = rawLevel(history);
  return { ahead: () => level, drivers: () => [] };
};

const clean: OutlookOf = (history) => {
  const known = cleanLevel(history);
  if (!known) return null;
  return {
    ahead: () => known.level,
    // Stock-outs older than the months behind the level are not told, since they had no part in
    // it.
    drivers: () => cleaningDrivers(history, METHOD_RULES.levelLookback),
  };
};

/**
 * A class in neither list, such as "none", is left with `avg3` and `clean`.
 */
const STEADY: readonly DemandClass[] = ["smooth", "erratic"];
const WITH_GAPS: readonly DemandClass[] = ["intermittent", "lumpy"];
const SELLING = [...STEADY, ...WITH_GAPS];

/**
 * The order must match `DEMAND_METHODS`, and `methodsFor` passes it on. The constants used here
 * must be defined above, while `method` can stand below because function declarations are hoisted.
 */
export const METHOD_REGISTRY: readonly ForecastMethod[] = [
  method("avg3", 0, DEMAND_CLASSES, avg3),
  method("clean", 1, DEMAND_CLASSES, clean),
  method("seasonal", 2, SELLING, seasonal),
  method("full", 3, SELLING, full),
  method("ses", 4, STEADY, ses),
  method("croston", 4, WITH_GAPS, croston),
  method("sba", 5, WITH_GAPS, sba),
  method("tsb", 5, WITH_GAPS, tsb),
  method("calendar", 6, SELLING, calendar),
  method("holt_damped", 7, STEADY, holtDamped),
];

function method(
  id: DemandMethod,
  complexity: number,
  classes: readonly DemandClass[],
  outlook: OutlookOf,
): ForecastMethod {
  const forecast: ForecastMethod["forecast"] = (history, category, horizon) => {
    const expected = outlook(history, category);
    // A null outlook passes straight through as the refusal.
    return expected && forecastFrom(expected, horizon);
  };
  return { id, complexity, classes, outlook, forecast };
}

function forecastFrom(outlook: Outlook, horizon: number): MethodForecast {
  // Positions start at 0 but months ahead at 1, so a horizon of 3 asks for months 1, 2 and 3.
  const values = Array.from({ length: horizon }, (_, month) => valueAhead(outlook, month + 1));
  return { values, drivers: outlook.drivers() };
}

/**
 * Demand cannot be below zero, so a negative outlook becomes 0 before rounding to three decimals.
 */
const valueAhead = (outlook: Outlook, month: number) => round3(Math.max(0, outlook.ahead(month)));

const byId = new Map<string, ForecastMethod>(METHOD_REGISTRY.map((entry) => [entry.id, entry]));
const byClass = new Map(
  DEMAND_CLASSES.map((name) => [name, METHOD_REGISTRY.filter(({ classes }) => classes.includes(name))]),
);

export function methodById(id: string): ForecastMethod | null {
  return byId.get(id) ?? null;
}

export function methodsFor(demandClass: DemandClass): readonly ForecastMethod[] {
  return byClass.get(demandClass) ?? [];
}

/** The method's own forecast, else that of the clean level, else the plain average. */
export function forecastWithFallback(
  id: string,
  history: CleanHistory,
  category: CategoryContext,
  horizon: number,
): { method: DemandMethod; forecast: MethodForecast } {
  // An unknown id gives null and is skipped, just like a method that declines. The returned
  // `method` names the one that answered, not the one asked for.
  for (const candidate of [methodById(id), methodById("clean")]) {
    const forecast = candidate?.forecast(history, category, horizon);
    if (candidate && forecast) return { method: candidate.id, forecast };
  }
  return { method: "avg3", forecast: forecastFrom(avg3(history), horizon) };
}

/** The next month by every method that suits the item, each with its fallback. */
export function nextMonthForecasts(
  history: CleanHistory,
  category: CategoryContext,
): Partial<Record<DemandMethod, number>> {
  // For a history with 5 as its one known month and zeros before it in `raw`, the average is 1.667
  // and the clean level 5. A method that declines then gets 5.
  const average = valueAhead(avg3(history), 1);
  const level = clean(history, category);
  const fallback = level ? valueAhead(level, 1) : average;
  const forecasts: Partial<Record<DemandMethod, number>> = { avg3: average, clean: fallback };
  for (const { id, outlook } of methodsFor(history.demandClass)) {
    // `avg3` and `clean` are already filled in above.
    if (id in forecasts) continue;
    const expected = outlook(history, category);
    forecasts[id] = expected ? valueAhead(expected, 1) : fallback;
  }
  return forecasts;
}
