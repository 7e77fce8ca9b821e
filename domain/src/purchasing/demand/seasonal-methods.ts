import { shiftYearMonth } from "../../foundation/months.ts";
import { mean, round3 } from "../../foundation/statistics.ts";
import { calendarFeatures, calendarLevel } from "./calendar.ts";
import { type CategoryContext } from "./category-context.ts";
import { type DemandDriver } from "./drivers.ts";
import { cleanLevel, type CleanHistory } from "./history.ts";
import { cleaningDrivers, type OutlookOf } from "./outlook.ts";
import { DEMAND_RULES, METHOD_RULES } from "./rules.ts";
import { peakMonths, seasonalIndexOf } from "./season.ts";

const { levelLookback } = METHOD_RULES;

/** A smaller effect is not worth telling the purchaser. */
const SMALLEST_EFFECT = 0.05;

/** Carries a level over to a month ahead. */
type Projection = (level: number, month: number) => number;

/**
 * Returns a function that multiplies a level by what the shape of the year says of the month ahead, and divides it by
 * what the shape says of the months in which the level was measured.
 */
function projection(
  shape: (month: string) => number,
  measuredIn: readonly string[],
  end: string,
): Projection | null {
  const behind = mean(measuredIn.map(shape));
  if (!(behind > 0)) return null;
  return (level, month) => (level * shape(shiftYearMonth(end, month))) / behind;
}

/** What the last three months sold on average, before any cleaning. */
export function rawLevel({ raw }: CleanHistory): number {
  return mean(raw.slice(-DEMAND_RULES.baseMonths));
}

/** Forecasts the raw average, changed by the season. */
export const seasonal: OutlookOf = (history, category) => {
  const season = seasonFor(history, category, history.months.slice(-DEMAND_RULES.baseMonths));
  if (!season) return null;
  const base = rawLevel(history);
  return { ahead: (month) => season.project(base, month), drivers: season.drivers };
};

/** Forecasts the clean level, changed by the season. */
export const full: OutlookOf = (history, category) => {
  const clean = cleanLevel(history);
  const season = clean && seasonFor(history, category, clean.months);
  if (!season) return null;
  return {
    ahead: (month) => season.project(clean.level, month),
    drivers: () => [...cleaningDrivers(history, levelLookback), ...season.drivers()],
  };
};

function seasonFor(
  { itemSeason, end }: CleanHistory,
  category: CategoryContext,
  measuredIn: readonly string[],
) {
  const index = itemSeason ?? category.season;
  const project = index && projection((month) => seasonalIndexOf(index, month), measuredIn, end);
  if (!project) return null;
  const drivers = (): DemandDriver[] => {
    const factor = round3(project(1, 1));
    if (!isWorthTelling(factor)) return [];
    const source = itemSeason ? "item" : "category";
    return [{ kind: "seasonal", factor, source, peakMonths: peakMonths(index) }];
  };
  return { project, drivers };
}

/** Forecasts the clean level, changed by what Ramadan, the Hajj season and summer do to the category. */
export const calendar: OutlookOf = (history, { calendar: fit }) => {
  const clean = cleanLevel(history);
  const project = fit && clean && projection((month) => calendarLevel(fit, month), clean.months, history.end);
  if (!project) return null;
  return {
    ahead: (month) => project(clean.level, month),
    drivers: () => {
      const drivers = cleaningDrivers(history, levelLookback);
      const factor = round3(project(1, 1));
      if (!isWorthTelling(factor)) return drivers;
      const [ramadan, hajj, summer] = calendarFeatures(shiftYearMonth(history.end, 1));
      return [
        ...drivers,
        {
          kind: "calendar",
          factor,
          ramadanShare: round3(ramadan),
          hajjShare: round3(hajj),
          summer: summer === 1,
        },
      ];
    },
  };
};

const isWorthTelling = (factor: number) => Math.abs(factor - 1) >= SMALLEST_EFFECT;
