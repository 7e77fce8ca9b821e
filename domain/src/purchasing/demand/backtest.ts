import { monthsEnding } from "../../foundation/months.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { activeAt, contextsFrom, EMPTY_CATEGORY } from "./category-context.ts";
import { choiceFor, chooseFrom, chooseOverall, type MethodChoice } from "./choice.ts";
import { naiveScale, type PreparedHistory, seasonSeriesOf } from "./history.ts";
import { itemBook, cleanHistories } from "./item-book.ts";
import { type CustomerOptions, type DemandItemHistory } from "./input.ts";
import { nextMonthForecasts } from "./methods.ts";
import { DEMAND_RULES } from "./rules.ts";
import {
  type BacktestPair,
  type BacktestScore,
  bookOf,
  createPairBook,
  createScorer,
  type MethodCell,
} from "./scores.ts";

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
  /** The choice over the months that it was made from. */
  engine: BacktestScore;
  /** Each month by a choice made from earlier months alone. */
  holdout: BacktestScore;
  /** The plain average of three months. */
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

/** Stands at the end of each past month and sets what every method expected beside what then sold. */
export function collectPairs(
  items: readonly DemandItemHistory[],
  end: string,
  { months = DEMAND_RULES.backtestMonths, ...options }: BacktestOptions = {},
): { pairs: BacktestPair[]; contexts: PreparedHistory[] } {
  const ends = monthsEnding(end, months + 1);
  const books = items.map((item) => itemBook(item, ends, options));
  const [first, ...targets] = ends;
  const pairs: BacktestPair[] = [];
  let origin = first!;
  let histories = cleanHistories(books, origin);
  for (const month of targets) {
    const sold = cleanHistories(books, month);
    const categories = contextsFrom(histories.filter(activeAt), seasonSeriesOf, origin);
    histories.forEach((history, position) => {
      const { censored, clean, raw } = sold[position]!;
      if (!activeAt(history) || censored.includes(month)) return;
      const { itemCode, demandClass, category } = history;
      pairs.push({
        itemCode,
        month,
        demandClass,
        category,
        actual: clean[clean.length - 1] ?? 0,
        actualRaw: Math.max(0, raw[raw.length - 1]!),
        scale: naiveScale(history),
        forecasts: nextMonthForecasts(history, categories.get(category) ?? EMPTY_CATEGORY),
      });
    });
    histories = sold;
    origin = month;
  }
  const contexts = histories.map((history) => ({ ...history, seasonSeries: seasonSeriesOf(history) }));
  return { pairs, contexts };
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
