/*
 * Reshapes a finished backtest into the report on methods: the overall scores, the choice and
 * scores for each class, the choices made for single categories, and how many items ended up with
 * each method. It chooses and scores nothing itself, but picks matching cells and drops their
 * labels.
 */
import { compareTexts } from "../../collation.ts";
import { type DemandMethod } from "../demand-basis.ts";
import { type MethodCell } from "./backtest-pairs.ts";
import { type BacktestResult } from "./backtest.ts";
import { type ItemEstimate } from "./estimates.ts";
import { type DemandProfile, type MethodScore } from "./profile-records.ts";
import { DEMAND_CLASSES, type DemandClass } from "./vocabulary.ts";

type Backtest = Omit<BacktestResult, "contexts">;

/** Which method was chosen where, and how it did. */
export function methodFigures(
  backtest: Backtest,
  estimates: readonly ItemEstimate[],
  counts: Record<DemandClass, number>,
): NonNullable<DemandProfile["methods"]> {
  const { pairs, engine, holdout, baseline, cells, choice } = backtest;
  const itemsByMethod: Partial<Record<DemandMethod, number>> = {};
  // A method that no estimate uses gets no entry, rather than 0.
  for (const { method } of estimates) itemsByMethod[method] = (itemsByMethod[method] ?? 0) + 1;
  return {
    pairs,
    engine,
    holdout,
    baseline,
    classes: DEMAND_CLASSES.map((demandClass) => ({
      demandClass,
      items: counts[demandClass],
      chosen: choice.byClass[demandClass],
      scores: methodScores(
        cells.filter((cell) => cell.scope === "class" && cell.demandClass === demandClass),
      ),
    })),
    categoryChoices: DEMAND_CLASSES.flatMap((demandClass) => categoryChoices(backtest, demandClass)),
    itemsByMethod,
  };
}

function categoryChoices({ cells, choice }: Backtest, demandClass: DemandClass) {
  // Narrowed to the class first, because the same category can occur in several classes.
  const own = cells.filter((cell) => cell.scope === "category" && cell.demandClass === demandClass);
  // Spreading the map into a new array lets it be sorted without touching the choice.
  return [...choice.byCategory[demandClass]]
    .sort(([a], [b]) => compareTexts(a, b))
    .map(([category, method]) => {
      const cellOf = (id: DemandMethod) =>
        own.find((cell) => cell.category === category && cell.method === id);
      // Both errors come from this category's cells: `wape` for its own method and `classWape` for
      // the method chosen for the class. They show what the separate choice gains. A missing cell
      // gives 0.
      return {
        demandClass,
        category,
        method,
        wape: cellOf(method)?.wape ?? 0,
        classWape: cellOf(choice.byClass[demandClass])?.wape ?? 0,
        pairs: cellOf(method)?.pairs ?? 0,
      };
    });
}

/**
 * The caller already states the class, so the labels are taken off and just the method and its
 * figures remain.
 */
export const methodScores = (cells: readonly MethodCell[]): MethodScore[] =>
  cells.map(({ scope: _scope, demandClass: _demandClass, category: _category, ...score }) => score);
