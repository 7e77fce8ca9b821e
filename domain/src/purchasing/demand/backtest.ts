import { monthsEnding } from "../../foundation/months.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { type BacktestPair, type BacktestScore, type MethodCell } from "./backtest-pairs.ts";
import { activeAt, type CategoryContext, contextOf } from "./category-context.ts";
import { choiceFor, chooseFrom, chooseOverall, type MethodChoice } from "./choice.ts";
import {
  categoryKey,
  type CleanHistory,
  naiveScale,
  type PreparedHistory,
  seasonSeriesOf,
} from "./history.ts";
import { type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { cleanHistories, type ItemBook, itemBook } from "./item-book.ts";
import { nextMonthForecasts } from "./methods.ts";
import { bookOf, createPairBook, createScorer } from "./pair-book.ts";
import { DEMAND_RULES } from "./rules.ts";

export interface BacktestOptions extends CustomerOptions {
  /** How many past months are replayed. */
  months?: number;
}

export interface BacktestResult {
  months: number;
  end: string;
  pairs: number;
  cells: MethodCell[];
  choice: MethodChoice;
  overall: DemandMethod;
  /** How the choice does in the months that it was made from. */
  engine: BacktestScore;
  /** How each month does with a choice made from earlier months alone. */
  holdout: BacktestScore;
  /** How the plain average of three months does. */
  baseline: BacktestScore;
  /** Every item's history at the end month. */
  contexts: PreparedHistory[];
}

/** Replays the last months with every method, to find the one that serves each kind of item best. */
export function runBacktest(
  items: readonly DemandItemHistory[],
  end: string,
  options: BacktestOptions = {},
): BacktestResult {
  const { pairs, contexts } = collectPairs(items, end, options);
  const book = bookOf(pairs);
  const cells = book.cells();
  const choice = chooseFrom(book, cells);
  return {
    months: options.months ?? DEMAND_RULES.backtestMonths,
    end,
    pairs: pairs.length,
    cells,
    choice,
    overall: chooseOverall(pairs, cells),
    engine: engineScore(pairs, choice),
    holdout: holdoutScore(pairs),
    baseline: baselineScore(pairs),
    contexts,
  };
}

/** Pairs what every method expects at the end of each past month with what then sold in the next. */
export function collectPairs(
  items: readonly DemandItemHistory[],
  end: string,
  { months = DEMAND_RULES.backtestMonths, ...options }: BacktestOptions = {},
): { pairs: BacktestPair[]; contexts: PreparedHistory[] } {
  const ends = monthsEnding(end, months + 1);
  const replays = new Array<ItemReplay>(items.length);
  for (const positions of positionsByCategory(items)) {
    const members = positions.map((position) => itemBook(items[position]!, ends, options));
    replayCategory(members, ends).forEach((replay, member) => (replays[positions[member]!] = replay));
  }
  return {
    pairs: ends.slice(1).flatMap((_, month) => replays.flatMap(({ pairs }) => pairs[month] ?? [])),
    contexts: replays.map(({ history }) => history),
  };
}

/** What the replay of an item leaves. */
interface ItemReplay {
  /** A pair for each month; null where the item was out of stock or had long not sold. */
  pairs: (BacktestPair | null)[];
  history: PreparedHistory;
}

function positionsByCategory(items: readonly DemandItemHistory[]): Iterable<number[]> {
  const positions = new Map<string, number[]>();
  items.forEach((item, position) => {
    const category = categoryKey(item.category);
    if (!positions.has(category)) positions.set(category, []);
    positions.get(category)!.push(position);
  });
  return positions.values();
}

/**
 * Replays the items of one category together, since each is also forecast by what all of them sold. Only their last
 * histories are kept, so memory stays small.
 */
function replayCategory(books: readonly ItemBook[], [first, ...months]: readonly string[]): ItemReplay[] {
  const pairs = books.map((): ItemReplay["pairs"] => []);
  let origins = cleanHistories(books, first!);
  for (const month of months) {
    const sold = cleanHistories(books, month);
    const context = contextOf(origins.filter(activeAt), origins[0]!.end);
    origins.forEach((origin, member) => pairs[member]!.push(pairFor(origin, context, sold[member]!)));
    origins = sold;
  }
  return origins.map((history, member) => ({
    pairs: pairs[member]!,
    history: { ...history, seasonSeries: seasonSeriesOf(history) },
  }));
}

function pairFor(origin: CleanHistory, context: CategoryContext, sold: CleanHistory): BacktestPair | null {
  const { end: month, censored, clean, raw } = sold;
  if (!activeAt(origin) || censored.includes(month)) return null;
  return {
    itemCode: origin.itemCode,
    month,
    demandClass: origin.demandClass,
    category: origin.category,
    actual: clean[clean.length - 1] ?? 0,
    actualRaw: Math.max(0, raw[raw.length - 1]!),
    scale: naiveScale(origin),
    forecasts: nextMonthForecasts(origin, context),
  };
}

/** How each method did for all items (only where it forecast every pair), for each class and each category. */
export function scorePairs(pairs: readonly BacktestPair[]): MethodCell[] {
  return bookOf(pairs).cells();
}

export function engineScore(pairs: readonly BacktestPair[], choice: MethodChoice): BacktestScore {
  const scorer = createScorer();
  for (const pair of pairs) scorer.add(pair, chosenForecast(pair, choice));
  return scorer.score();
}

export function holdoutScore(pairs: readonly BacktestPair[]): BacktestScore {
  const byMonth = new Map<string, BacktestPair[]>();
  for (const pair of pairs) {
    if (!byMonth.has(pair.month)) byMonth.set(pair.month, []);
    byMonth.get(pair.month)!.push(pair);
  }
  const earlier = createPairBook();
  const scorer = createScorer();
  for (const month of [...byMonth.keys()].sort()) {
    const choice = chooseFrom(earlier);
    for (const pair of byMonth.get(month)!) {
      scorer.add(pair, chosenForecast(pair, choice));
      earlier.add(pair);
    }
  }
  return scorer.score();
}

export function baselineScore(pairs: readonly BacktestPair[]): BacktestScore {
  const scorer = createScorer();
  for (const pair of pairs) scorer.add(pair, pair.forecasts.avg3 ?? 0);
  return scorer.score();
}

function chosenForecast({ demandClass, category, forecasts }: BacktestPair, choice: MethodChoice): number {
  return forecasts[choiceFor(choice, demandClass, category).method] ?? forecasts.avg3 ?? 0;
}
