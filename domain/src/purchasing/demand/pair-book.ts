/*
 * Collects backtest pairs and scores each method's forecasts over everything, by class, and by
 * category within a class. Adding a pair updates three groups, and each group keeps one running
 * scorer for each method it has met. Scores are worked out from the running sums when `cells` is
 * called, so pairs can be added between readings without going through the old ones again.
 */
import { compareTexts } from "../../collation.ts";
import { round3 } from "../../foundation/statistics.ts";
import { DEMAND_METHODS, type DemandMethod } from "../demand-basis.ts";
import { type BacktestPair, type BacktestScore, type MethodCell } from "./backtest-pairs.ts";
import { DEMAND_CLASSES, type DemandClass } from "./vocabulary.ts";

/** Adds up how far forecasts missed. */
export function createScorer() {
  // `err` and `bias` compare with `actual`, `errRaw` with `actualRaw`. `scaledN` is separate from
  // `n` because some pairs have no scale.
  const sums = { err: 0, bias: 0, errRaw: 0, actual: 0, actualRaw: 0, n: 0, scaled: 0, scaledN: 0 };

  function add({ actual, actualRaw, scale }: BacktestPair, forecast: number): void {
    const miss = Math.abs(forecast - actual);
    sums.err += miss;
    sums.bias += forecast - actual;
    sums.errRaw += Math.abs(forecast - actualRaw);
    sums.actual += actual;
    sums.actualRaw += actualRaw;
    sums.n += 1;
    // A pair without a scale still counts towards the other scores, but not towards `mase`.
    if (scale === null) return;
    sums.scaled += miss / scale;
    sums.scaledN += 1;
  }

  // Reading does not reset the sums. Forecasts of 8 and 12 against sales of 10 and 10 give an
  // error of 4 / 20 = 0.2 and a bias of 0, as the misses cancel out. Without positive sales the
  // shares are 0, while `mase` is null without a scaled pair.
  function score(): BacktestScore {
    const { err, bias, errRaw, actual, actualRaw, n, scaled, scaledN } = sums;
    return {
      wape: actual > 0 ? round3(err / actual) : 0,
      bias: actual > 0 ? round3(bias / actual) : 0,
      wapeRaw: actualRaw > 0 ? round3(errRaw / actualRaw) : 0,
      pairs: n,
      mase: scaledN > 0 ? round3(scaled / scaledN) : null,
      masePairs: scaledN,
    };
  }

  return { add, score };
}

interface Group {
  /**
   * The labels copied into each score of this group.
   */
  cell: Pick<MethodCell, "scope" | "demandClass" | "category">;
  pairs: BacktestPair[];
  scorers: Map<DemandMethod, ReturnType<typeof createScorer>>;
}

/**
 * Keeps pairs by class and category with the scores so far, so that choosing again after a month costs only that month.
 */
export type PairBook = ReturnType<typeof createPairBook>;

export function createPairBook() {
  const all = emptyGroup({ scope: "all", demandClass: null, category: null });
  const classes = new Map(
    DEMAND_CLASSES.map((demandClass) => [
      demandClass,
      {
        whole: emptyGroup({ scope: "class", demandClass, category: null }),
        categories: new Map<string, Group>(),
      },
    ]),
  );

  function add(pair: BacktestPair): void {
    const { demandClass, category } = pair;
    // The class must be one of `DEMAND_CLASSES`; another value throws here, before anything is
    // added.
    const { whole, categories } = classes.get(demandClass)!;
    let part = categories.get(category);
    // Categories are not known beforehand, so a group is made at the first pair of its class and
    // category.
    if (!part) {
      part = emptyGroup({ scope: "category", demandClass, category });
      categories.set(category, part);
    }
    addTo(all, pair);
    addTo(whole, pair);
    addTo(part, pair);
  }

  /** The scores, in the order of scope, class, category and method. */
  function cells(): MethodCell[] {
    const groups = [...classes.values()];
    // Categories are sorted here because the map keeps them in the order they first arrived.
    const parts = groups.flatMap(({ categories }) =>
      [...categories].sort(([a], [b]) => compareTexts(a, b)).map(([, part]) => part),
    );
    // Over all pairs, a method is listed only if it forecast every one of them; otherwise its
    // score would rest on an easier or harder part of the items.
    return [
      ...cellsOf(all).filter((cell) => cell.pairs === all.pairs.length),
      ...groups.flatMap(({ whole }) => cellsOf(whole)),
      ...parts.flatMap(cellsOf),
    ];
  }

  // Gives the group's own array, which grows with later calls of `add`; a category not met yet
  // gives an empty list.
  const pairsOf = (demandClass: DemandClass, category: string): readonly BacktestPair[] =>
    classes.get(demandClass)!.categories.get(category)?.pairs ?? [];

  return { add, cells, pairsOf };
}

const emptyGroup = (cell: Group["cell"]): Group => ({ cell, pairs: [], scorers: new Map() });

function addTo({ pairs, scorers }: Group, pair: BacktestPair): void {
  pairs.push(pair);
  // Methods can differ from pair to pair, so a scorer is made at a method's first forecast, and
  // its count may stay below the number of pairs.
  for (const method in pair.forecasts) {
    const id = method as DemandMethod;
    if (!scorers.has(id)) scorers.set(id, createScorer());
    scorers.get(id)!.add(pair, pair.forecasts[id]!);
  }
}

function cellsOf({ cell, scorers }: Group): MethodCell[] {
  // Follows the fixed order of methods rather than the order of arrival, and leaves out methods
  // without a forecast.
  return DEMAND_METHODS.flatMap((method) => {
    const scorer = scorers.get(method);
    return scorer ? [{ method, ...scorer.score(), ...cell }] : [];
  });
}

export function bookOf(pairs: readonly BacktestPair[]): PairBook {
  const book = createPairBook();
  for (const pair of pairs) book.add(pair);
  return book;
}
