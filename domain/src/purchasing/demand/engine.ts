import { monthDiff, monthsEnding, shiftYearMonth } from "../../foundation/months.ts";
import { pooledSeries, sum } from "../../foundation/statistics.ts";
import { type BacktestResult, runBacktest } from "./backtest.ts";
import { type CandidateGroup, byKey } from "./candidates.ts";
import { detectCashAccounts } from "./customers.ts";
import { estimateContexts, type ItemEstimate } from "./estimates.ts";
import { categoryKey } from "./history.ts";
import { type DemandEngineInput, type DemandItemHistory } from "./input.ts";
import { lagCandidates } from "./lag-candidates.ts";
import { classFigures, cleaningFigures, concentrationFigures, stockOutFigures } from "./profile-items.ts";
import { methodFigures, methodScores } from "./profile-methods.ts";
import { type DemandProfile } from "./profile-records.ts";
import { calendarCandidates } from "./ramadan-candidates.ts";
import {
  CANDIDATE_RULES,
  CASH_ACCOUNT_RULES,
  CLASS_RULES,
  DEMAND_RULES,
  DETAIL_MONTHS,
  METHOD_RULES,
  STOCK_OUT_RULES,
} from "./rules.ts";
import { seasonalCandidates } from "./seasonal-candidates.ts";

export const DEMAND_ENGINE_VERSION = "0.2.2-b";

const SAMPLE_SIZE = 20;

export interface DemandEngineResult {
  profile: DemandProfile;
  /** One for each item, in the order in which they came. */
  items: ItemEstimate[];
  backtest: Omit<BacktestResult, "contexts">;
}

/**
 * Forecasts every item and tells what the forecast rests on; the same input always gives the same result.
 * From its first movement on an item needs a row for each month, with zeros where nothing moved, since a missing month
 * counts as unknown. A whole catalogue takes seconds, so a server runs it in a worker.
 */
export function runDemandEngine(input: DemandEngineInput): DemandEngineResult {
  const { anchor, current, items, customers, coverage, options = {} } = input;
  const { sampleSize = SAMPLE_SIZE, seed, permutations } = options;
  const end = lastCompleteMonth(anchor, current);
  const detail = monthsEnding(end, DETAIL_MONTHS).filter((month) => coverage.lines.months.includes(month));

  const documents = sum(customers.map((customer) => customer.documents));
  const cashList = detectCashAccounts(customers, { documents, items: coverage.items.total });
  const cashAccounts = new Set(cashList.map(({ customerNo }) => customerNo));

  const { contexts, ...backtest } = runBacktest(items, end, { cashAccounts, months: options.backtestMonths });
  const estimates = estimateContexts(contexts, end, backtest.choice, backtest.cells);
  const groups = categoryGroups(items);
  const draws = { seed, permutations };
  const classes = classFigures(contexts);

  const profile: DemandProfile = {
    engineVersion: DEMAND_ENGINE_VERSION,
    months: { current, anchor, end, detail },
    coverage,
    classes,
    concentration: concentrationFigures(items, detail, cashAccounts, sampleSize),
    stockOuts: stockOutFigures(items, end, sampleSize),
    cleaning: cleaningFigures(items, contexts, detail),
    cashAccounts: cashList,
    seasonal: seasonalCandidates(groups, end, draws),
    calendar: calendarCandidates(groups, end, draws),
    leads: lagCandidates(groups, end, draws),
    backtest: {
      months: backtest.months,
      end,
      scores: methodScores(backtest.cells.filter(({ scope }) => scope === "all")),
      chosen: backtest.overall,
    },
    methods: methodFigures(backtest, estimates, classes.counts),
    rules: rulesInForce(),
  };
  return { profile, items: estimates, backtest };
}

export function buildDemandProfile(input: DemandEngineInput): DemandProfile {
  return runDemandEngine(input).profile;
}

/**
 * The last month that is over, since a forecast can't rest on the running one. The data may already reach into the
 * running month, or into the next where `current` is taken in another time zone. Data that end within a month count as
 * whole once the next month has begun.
 */
export function lastCompleteMonth(anchor: string, current: string): string {
  return monthDiff(current, anchor) >= 0 ? shiftYearMonth(anchor, -1) : anchor;
}

function categoryGroups(items: readonly DemandItemHistory[]): CandidateGroup[] {
  const members = new Map<string, DemandItemHistory[]>();
  for (const item of items) {
    const key = categoryKey(item.category);
    if (!members.has(key)) members.set(key, []);
    members.get(key)!.push(item);
  }
  return [...members]
    .map(([key, group]) => ({
      key,
      items: group.length,
      series: pooledSeries(
        group.map(({ months }) => months.map(({ month, sales }) => ({ month, qty: sales }))),
      ),
    }))
    .sort(byKey);
}

/** Copies, so that a stored profile says by which rules it was made. */
function rulesInForce(): DemandProfile["rules"] {
  const numbers = Object.entries(METHOD_RULES).flatMap(([name, value]) =>
    typeof value === "number" ? [[name, value] as const] : [],
  );
  return {
    demand: { ...DEMAND_RULES },
    classes: { ...CLASS_RULES },
    stockOuts: { ...STOCK_OUT_RULES },
    cashAccounts: { ...CASH_ACCOUNT_RULES },
    candidates: { ...CANDIDATE_RULES },
    methods: Object.fromEntries(numbers),
  };
}
