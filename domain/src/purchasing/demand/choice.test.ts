/*
 * Checks how a forecast method is chosen from its errors, and how such a choice is then scored.
 * The tests make pairs of forecast and sale with fixed misses, so that each expected score can be
 * worked out by hand. The pairs go through scoring and choosing, for a class or a category, and
 * the choice is then replayed over them. The plain average, avg3, is the method that others have
 * to beat.
 */
import { DEMAND_METHODS, type DemandMethod } from "../demand-basis.ts";
import { type BacktestPair } from "./backtest-pairs.ts";
import { baselineScore, engineScore, holdoutScore, runBacktest, scorePairs } from "./backtest.ts";
import { choiceFor, chooseMethods, chooseOverall, promote } from "./choice.ts";
import { type DemandClass } from "./vocabulary.ts";

type Wapes = Partial<Record<DemandMethod, number>>;
const scores = (wapes: Wapes, pairs = 30) =>
  Object.fromEntries(Object.entries(wapes).map(([method, wape]) => [method, { wape, pairs }]));

test.each<[Wapes, DemandMethod]>([
  [{ avg3: 0.5, clean: 0.48 }, "clean"],
  [{ avg3: 0.5, clean: 0.481 }, "avg3"],
  [{ avg3: 0.5, clean: 0.47, ses: 0.46 }, "clean"],
  [{ avg3: 0.5, clean: 0.47, ses: 0.44 }, "ses"],
  [{ avg3: 0.3, clean: 0.28 }, "avg3"],
])("of %j the choice is %s", (wapes, chosen) => {
  expect(promote(scores(wapes), DEMAND_METHODS, "avg3")).toBe(chosen);
  // One pair fewer than the 30 used above, and no gain counts.
  expect(promote(scores(wapes, 29), DEMAND_METHODS, "avg3")).toBe("avg3");
});

/** The pairs of items that each sell 10 a month, with methods that miss that by `misses`. */
function pairs(
  items: number,
  misses: Wapes,
  more: { category?: string; months?: string[]; demandClass?: DemandClass } = {},
): BacktestPair[] {
  // Two months by default, so 30 items make 60 pairs. Sales are 10 each, so a miss of 5 gives a
  // wape of 0.5.
  const { category = "A", months = ["2026-05", "2026-06"], demandClass = "smooth" } = more;
  return months.flatMap((month) =>
    Array.from({ length: items }, (_, item) => ({
      itemCode: `${category} ${item}`,
      month,
      demandClass,
      category,
      actual: 10,
      actualRaw: 10,
      scale: 2,
      forecasts: Object.fromEntries(Object.entries(misses).map(([method, miss]) => [method, 10 + miss])),
    })),
  );
}

test("scores are kept for all, for a class and for a category, where every pair has a forecast", () => {
  const cells = scorePairs([
    ...pairs(1, { avg3: 5, ses: 1 }, { category: "b" }),
    ...pairs(1, { avg3: -1 }, { category: "A", demandClass: "none" }),
  ]);
  // There is no "all" cell for ses, since it has no forecast for the pairs of category A.
  expect(
    cells.map(({ scope, demandClass, category, method }) => [scope, demandClass, category, method]),
  ).toEqual([
    ["all", null, null, "avg3"],
    ["class", "smooth", null, "avg3"],
    ["class", "smooth", null, "ses"],
    ["class", "none", null, "avg3"],
    ["category", "smooth", "b", "avg3"],
    ["category", "smooth", "b", "ses"],
    ["category", "none", "A", "avg3"],
  ]);
  // The misses are 5, 5, -1 and -1 on sales of 40: 12 / 40 is 0.3, their sum of 8 / 40 is the bias
  // of 0.2, and the mean miss of 3 over a scale of 2 is 1.5.
  expect(cells[0]).toMatchObject({ wape: 0.3, bias: 0.2, wapeRaw: 0.3, pairs: 4, mase: 1.5, masePairs: 4 });
});

describe("a category", () => {
  // These 200 pairs keep avg3 ahead in the class as a whole, so a different method for "own" can
  // come only from its category.
  const rest = pairs(100, { avg3: 1, clean: 4 }, { category: "rest" });
  const exception = (own: BacktestPair[]) => choiceFor(chooseMethods([...rest, ...own]), "smooth", "own");

  test("has its own method where that is clearly better", () => {
    expect(exception(pairs(30, { avg3: 5, clean: 1 }, { category: "own" }))).toEqual({
      method: "clean",
      scope: "category",
    });
  });

  // The second case has 60 pairs again, but the whole gain comes from one item. It is renamed
  // because its code would otherwise be "own 0", which the other 29 already use.
  test.each([
    ["with 58 pairs", pairs(29, { avg3: 5, clean: 1 }, { category: "own" })],
    [
      "when only one item gains",
      [
        ...pairs(29, { avg3: 1, clean: 1 }, { category: "own" }),
        ...pairs(1, { avg3: 200, clean: 1 }, { category: "own" }).map((pair) => ({
          ...pair,
          itemCode: "one",
        })),
      ],
    ],
  ])("keeps the method of its class %s", (_, own) => {
    expect(exception(own)).toEqual({ method: "avg3", scope: "class" });
  });
});

test("the holdout judges each month by a choice made before it", () => {
  const all = pairs(40, { avg3: 5, clean: 1 });
  const choice = chooseMethods(all);
  expect([choice.byClass.smooth, choice.byClass.lumpy, chooseOverall(all)]).toEqual([
    "clean",
    "avg3",
    "clean",
  ]);
  // May has no earlier months, so the holdout uses avg3 there and misses by 5. June uses clean,
  // chosen from May's 40 pairs, and misses by 1: (200 + 40) / 800 is 0.3.
  expect([engineScore(all, choice), holdoutScore(all), baselineScore(all)].map(({ wape }) => wape)).toEqual([
    0.1, 0.3, 0.5,
  ]);
});

test("without items every class keeps the plain average", () => {
  const { choice, overall, engine, contexts } = runBacktest([], "2026-06");
  expect(new Set(Object.values(choice.byClass))).toEqual(new Set(["avg3"]));
  expect([overall, contexts]).toEqual(["avg3", []]);
  // With no sales to divide by, the shares are 0 rather than NaN, while mase is null.
  expect(engine).toEqual({ wape: 0, bias: 0, wapeRaw: 0, pairs: 0, mase: null, masePairs: 0 });
});
