/*
 * Turns backtest scores into the forecasting method to use for each demand class, with exceptions
 * for single categories. The class round comes first and begins at "avg3"; its winner is then the
 * method that each category of that class has to beat. A category's challenger needs the score
 * margin of `promote` and also a significant gain per item, for which the tests of all contests
 * are corrected together. Lookups take the category's exception first and fall back to the class.
 * The same promotion rule also picks one method for all items.
 */
import { DEMAND_METHODS, type DemandMethod } from "../demand-basis.ts";
import { type BacktestPair, type MethodCell } from "./backtest-pairs.ts";
import { methodsFor } from "./methods.ts";
import { bookOf, type PairBook } from "./pair-book.ts";
import { type Score } from "./profile-records.ts";
import { CANDIDATE_RULES, DEMAND_RULES, METHOD_RULES } from "./rules.ts";
import { benjaminiHochberg, meanAboveZeroPValue } from "./statistics.ts";
import { DEMAND_CLASSES, type DemandClass } from "./vocabulary.ts";

export interface MethodChoice {
  byClass: Record<DemandClass, DemandMethod>;
  /** Only the categories that do better with another method than their class. */
  byCategory: Record<DemandClass, Map<string, DemandMethod>>;
}

type MethodScores = Partial<Record<DemandMethod, Pick<Score, "wape" | "pairs">>>;

export function choiceFor(
  { byClass, byCategory }: MethodChoice,
  demandClass: DemandClass,
  category: string,
): { method: DemandMethod; scope: "category" | "class" } {
  // No entry means that the category follows its class, so a missing category and an unknown one
  // are treated alike.
  const exception = byCategory[demandClass].get(category);
  return exception
    ? { method: exception, scope: "category" }
    : { method: byClass[demandClass], scope: "class" };
}

/** A method replaces the one before it only with enough pairs and a clear margin. */
export function promote(
  scores: MethodScores,
  candidates: readonly DemandMethod[],
  start: DemandMethod,
  minPairs: number = DEMAND_RULES.backtestMinPairs,
  isSignificant: (method: DemandMethod) => boolean = () => true,
): DemandMethod {
  const before = scores[start];
  // Without a reliable score for `start` there is nothing to measure a margin against, so no
  // challenger can win, however good its own score.
  if (!before || before.pairs < minPairs) return start;
  let best = { method: start, wape: before.wape };
  // The order of DEMAND_METHODS matters, not that of `candidates`, since each winner raises the
  // bar for those after it. With a margin of 0.02 and scores of 0.50 (start), 0.47 and 0.46, the
  // second wins and the third fails, as it would need 0.45. So the lowest score need not be the
  // one returned.
  for (const method of DEMAND_METHODS) {
    const score = scores[method];
    if (method === start || !candidates.includes(method) || !score || score.pairs < minPairs) continue;
    if (score.wape <= best.wape - DEMAND_RULES.promoteMargin && isSignificant(method)) {
      best = { method, wape: score.wape };
    }
  }
  return best.method;
}

/** How much closer `challenger` came than `current`, for each item that has both. */
export function itemGains(
  pairs: readonly BacktestPair[],
  current: DemandMethod,
  challenger: DemandMethod,
): number[] {
  // Gains are summed by item, so an item with many pairs still gives the test a single number.
  const gains = new Map<string, number>();
  for (const { itemCode, actual, forecasts } of pairs) {
    const before = forecasts[current];
    const after = forecasts[challenger];
    // An item without a single pair that has both forecasts is absent from the result, not a gain
    // of zero.
    if (before === undefined || after === undefined) continue;
    // Positive when the challenger was closer: for an actual of 10 and forecasts of 14 and 9, the
    // gain is 4 - 1 = 3.
    const gain = Math.abs(before - actual) - Math.abs(after - actual);
    gains.set(itemCode, (gains.get(itemCode) ?? 0) + gain);
  }
  return [...gains.values()];
}

/** A method for each class, and for the categories whose own history speaks clearly for another. */
export function chooseMethods(pairs: readonly BacktestPair[], cells?: readonly MethodCell[]): MethodChoice {
  return chooseFrom(bookOf(pairs), cells);
}

export function chooseFrom(book: PairBook, cells: readonly MethodCell[] = book.cells()): MethodChoice {
  const byClass = recordOfClasses((demandClass) => {
    const own = cells.filter((cell) => cell.scope === "class" && cell.demandClass === demandClass);
    // A class without cells gives empty scores, and `promote` then keeps "avg3", so every class
    // ends up with a method.
    return promote(scoresOf(own), candidatesFor(demandClass), "avg3");
  });
  const byCategory = recordOfClasses(() => new Map<string, DemandMethod>());
  // Needs the finished `byClass`, since each contest starts from the method of its class.
  const contests = categoryContests(cells, byClass);
  const significant = significantGains(contests, book);
  for (const contest of contests) {
    const { demandClass, category, start, scores } = contest;
    // Significance is measured against `start`, while the margin is measured against the best
    // method so far.
    const method = promote(scores, candidatesFor(demandClass), start, METHOD_RULES.categoryMinPairs, (id) =>
      significant.get(contest)!.has(id),
    );
    // Storing only what differs lets `choiceFor` report the scope "category" for true exceptions
    // alone.
    if (method !== start) byCategory[demandClass].set(category, method);
  }
  return { byClass, byCategory };
}

interface CategoryContest {
  demandClass: DemandClass;
  category: string;
  /** The method of the class. */
  start: DemandMethod;
  scores: MethodScores;
}

function categoryContests(cells: readonly MethodCell[], byClass: MethodChoice["byClass"]): CategoryContest[] {
  const contests = new Map<string, CategoryContest>();
  for (const cell of cells) {
    const { demandClass, category } = cell;
    // Cells of a wider scope lack a class or a category and belong to no contest.
    if (demandClass === null || category === null) continue;
    const key = `${demandClass} ${category}`;
    if (!contests.has(key)) {
      contests.set(key, { demandClass, category, start: byClass[demandClass], scores: {} });
    }
    // The cell itself serves as the score, as it carries `wape` and `pairs`; a second cell for the
    // same method would replace the first.
    contests.get(key)!.scores[cell.method] = cell;
  }
  return [...contests.values()];
}

/** The challengers whose gains over the items are no accident, with one false-discovery rate over all contests. */
function significantGains(
  contests: readonly CategoryContest[],
  book: PairBook,
): Map<CategoryContest, Set<DemandMethod>> {
  // A method without a score counts as having no pairs.
  const hasEnough = (score?: { pairs: number }) => (score?.pairs ?? 0) >= METHOD_RULES.categoryMinPairs;
  // Contests and challengers that `promote` would turn down for too few pairs are left out here as
  // well, since each further test would make the correction stricter for the others.
  const tests = contests
    .filter(({ start, scores }) => hasEnough(scores[start]))
    .flatMap((contest) => {
      const { demandClass, category, start, scores } = contest;
      const pairs = book.pairsOf(demandClass, category);
      return candidatesFor(demandClass)
        .filter((method) => method !== start && hasEnough(scores[method]))
        .map((method) => ({
          contest,
          method,
          pValue: meanAboveZeroPValue(itemGains(pairs, start, method)),
        }));
    });
  const qValues = benjaminiHochberg(tests.map(({ pValue }) => pValue));
  // Every contest gets a set, even an untested one, and the contest object itself is the key.
  // `chooseFrom` relies on both when it looks up the same objects.
  const significant = new Map(contests.map((contest) => [contest, new Set<DemandMethod>()]));
  // The q-values are matched to the tests by position, so `tests` must keep its order after the
  // p-values are taken from it.
  tests.forEach(({ contest, method }, position) => {
    if (qValues[position]! <= CANDIDATE_RULES.fdr) significant.get(contest)!.add(method);
  });
  return significant;
}

/** The one method that would serve all items best. */
export function chooseOverall(
  pairs: readonly BacktestPair[],
  cells: readonly MethodCell[] = bookOf(pairs).cells(),
): DemandMethod {
  // Here every method may compete, not just those meant for one class.
  return promote(scoresOf(cells.filter(({ scope }) => scope === "all")), DEMAND_METHODS, "avg3");
}

const scoresOf = (cells: readonly MethodCell[]): MethodScores =>
  Object.fromEntries(cells.map((cell) => [cell.method, cell]));

const candidatesFor = (demandClass: DemandClass) => methodsFor(demandClass).map(({ id }) => id);

/**
 * `valueOf` runs once for each class, so the maps of `byCategory` are separate and not one shared
 * map.
 */
const recordOfClasses = <Value>(valueOf: (demandClass: DemandClass) => Value) =>
  Object.fromEntries(DEMAND_CLASSES.map((name) => [name, valueOf(name)])) as Record<DemandClass, Value>;
