/*
 * Pins how the estimate of a single item follows from its months, the chosen methods and the
 * backtest scores. Each test builds a flat history, swaps in a choice and some score cells, and
 * reads the result of estimateItems. The scores matter twice, for sigma and for confidence, and
 * they are found only where scope, method, class and category match the forecast that was used.
 * The histories are so plain that expected figures can be worked out by hand.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { type MethodCell } from "./backtest-pairs.ts";
import { chooseMethods, type MethodChoice } from "./choice.ts";
import { estimateItems } from "./estimates.ts";
import { type DemandItemHistory, type MovementMonth } from "./input.ts";
import { type DemandClass } from "./vocabulary.ts";

const END = "2026-06";

/** An item that buys and sells 10 in each of the latest months, unless `changes` says otherwise. */
function item(months: number, changes: Record<string, Partial<MovementMonth>> = {}): DemandItemHistory {
  // Stock starts at 0 and what comes in goes out, so each month ends with an empty shelf. That is
  // why a month without purchases can become a stock-out.
  const rows = monthsEnding(END, months).map((month) => ({
    month,
    opening: 0,
    purchases: 10,
    sales: 10,
    ...changes[month],
  }));
  return { itemCode: "1", category: "A", months: rows, customerMonths: [], typicalLine: null };
}
/**
 * Purchases must be 0 too: with 10 bought and none sold, the shelf would hold 10 and the month
 * would not be out of stock.
 */
const empty = (...months: string[]) =>
  Object.fromEntries(months.map((month) => [month, { purchases: 0, sales: 0 }]));

const chosen = (demandClass: DemandClass, method: DemandMethod): MethodChoice => {
  const choice = chooseMethods([]);
  return { ...choice, byClass: { ...choice.byClass, [demandClass]: method } };
};
/**
 * The defaults match the lookup for a smooth item judged by its class, where the category has to
 * be null. Of the other figures the estimate reads only `wape`.
 */
const cell = (method: DemandMethod, wape: number, more: Partial<MethodCell> = {}): MethodCell => ({
  method,
  wape,
  scope: "class",
  demandClass: "smooth",
  category: null,
  bias: 0,
  wapeRaw: 0,
  pairs: 99,
  mase: null,
  masePairs: 0,
  ...more,
});
const estimate = (of: DemandItemHistory, choice: MethodChoice, cells: MethodCell[]) =>
  estimateItems([of], END, choice, cells)[0]!;

test("an empty shelf doesn't drag the plain average down", () => {
  // The plain average would be (10 + 0 + 10) / 3 = 6.667, so `clean` takes over within the same
  // scope. Sigma shows whose score counts: 0.4 on an estimate of 10 gives 5, while the 0.1 of
  // `avg3` would give 1.25.
  const cells = [cell("avg3", 0.1), cell("clean", 0.4)];
  const result = estimate(item(24, empty("2026-05")), chooseMethods([]), cells);
  expect(result).toMatchObject({ method: "clean", scope: "class", horizon: [10, 10, 10], rawMonthly: 6.667 });
  expect(result).toMatchObject({ sigma: 5, confidence: "high", censoredMonths: ["2026-05"] });
  expect(result.drivers).toEqual([
    { kind: "stock_out", months: ["2026-05"] },
    { kind: "method", method: "clean", demandClass: "smooth", scope: "class", wape: 0.4 },
  ]);
  expect(Object.keys(result.forecasts)).toContain("holt_damped");
});

test("a fallback has no score, so it says little of its error", () => {
  // Both methods have a class score, yet neither may be used, since the scope of the result is
  // "fallback". Without a score the 24 selling months drop one grade, from high to medium.
  const cells = [cell("clean", 0.1), cell("seasonal", 0.1)];
  const result = estimate(item(24), chosen("smooth", "seasonal"), cells);
  expect(result).toMatchObject({ method: "clean", scope: "fallback", sigma: null, confidence: "medium" });
  expect(result.drivers).toContainEqual(expect.objectContaining({ kind: "method", wape: null }));
});

test("a category's own method is judged by the category's score", () => {
  const choice = chooseMethods([]);
  choice.byCategory.smooth.set("A", "clean");
  // The class score of 0.9 is a decoy: it would give a sigma of 11.25 instead of 2.5.
  const cells = [cell("clean", 0.9), cell("clean", 0.2, { scope: "category", category: "A" })];
  expect(estimate(item(24), choice, cells)).toMatchObject({ scope: "category", sigma: 2.5 });
});

test("what nobody has asked for in long is not expected to sell", () => {
  const gap = monthsEnding(END, 8);
  const result = estimate(item(24, empty(...gap)), chosen("intermittent", "tsb"), [
    cell("tsb", 0.3, { demandClass: "intermittent" }),
  ]);
  // The long gap overrides the horizon only. The method's own figure stays in `forecasts`, so a
  // reader can see what was set aside.
  expect(result).toMatchObject({ horizon: [0, 0, 0], estimate: 0, sigma: 0 });
  expect(result.forecasts.tsb).toBeGreaterThan(0);
  expect(result.drivers.at(-2)).toEqual({ kind: "long_gap", months: gap });
});

test.each([
  [12, 0.8, "high"],
  [12, 0.81, "medium"],
  [11, 0.3, "medium"],
  [6, 0.9, "low"],
  [5, 0.3, "low"],
])("%i selling months and an error of %s give %s confidence", (months, wape, confidence) => {
  expect(estimate(item(months), chooseMethods([]), [cell("avg3", wape)]).confidence).toBe(confidence);
});
