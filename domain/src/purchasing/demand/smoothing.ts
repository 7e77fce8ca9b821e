import { mean } from "../../foundation/statistics.ts";
import { type CleanHistory } from "./history.ts";
import { cleaningDrivers, type Outlook, type OutlookOf } from "./outlook.ts";
import { METHOD_RULES } from "./rules.ts";

const { crostonAlpha, holtAlphas, holtBeta, holtPhis, sesAlphas, smoothingMinMonths, tsbAlpha, tsbBeta } =
  METHOD_RULES;

const HOLT_GRID = holtAlphas.flatMap((alpha) => holtPhis.map((phi) => ({ alpha, phi })));

/** The known months of a history: those without a figure are left out, not counted as zero. */
const observed = ({ clean }: CleanHistory) => clean.filter((qty) => qty !== null);

function steady(level: number | null, history: CleanHistory): Outlook | null {
  return level === null ? null : { ahead: () => level, drivers: () => cleaningDrivers(history) };
}

/** The fit with the smallest error; the earlier one where two are equal. */
function closest<Fit extends { error: number }>(fits: readonly Fit[]): Fit {
  return fits.reduce((best, fit) => (fit.error < best.error ? fit : best));
}

/** Simple exponential smoothing. */
export const ses: OutlookOf = (history) => {
  const values = observed(history);
  if (values.length < smoothingMinMonths) return null;
  return steady(closest(sesAlphas.map((alpha) => smooth(values, alpha))).level, history);
};

function smooth(values: readonly number[], alpha: number) {
  let level = values[0]!;
  let error = 0;
  for (let position = 1; position < values.length; position += 1) {
    const miss = values[position]! - level;
    error += miss * miss;
    level += alpha * miss;
  }
  return { error, level };
}

/** Croston's method: the size of a demand over the time between two. */
export const croston: OutlookOf = (history) => steady(crostonLevel(observed(history)), history);

/** Croston's method less its known bias, after Syntetos and Boylan. */
export const sba: OutlookOf = (history) => {
  const level = crostonLevel(observed(history));
  return steady(level === null ? null : level * (1 - crostonAlpha / 2), history);
};

function crostonLevel(values: readonly number[]): number | null {
  let size = 0;
  let interval = 0;
  let since = 0;
  let demands = 0;
  for (const qty of values) {
    since += 1;
    if (qty <= 0) continue;
    demands += 1;
    size += demands === 1 ? qty : crostonAlpha * (qty - size);
    interval += demands === 1 ? since : crostonAlpha * (since - interval);
    since = 0;
  }
  return demands < 2 ? null : size / interval;
}

/** After Teunter, Syntetos and Babai: how likely a month is to sell, times how much it then sells. */
export const tsb: OutlookOf = (history) => {
  const values = observed(history);
  const selling = values.filter((qty) => qty > 0);
  if (selling.length < 2) return null;
  let chance = selling.length / values.length;
  let size = mean(selling);
  for (const qty of values) {
    const sold = qty > 0;
    chance += tsbBeta * ((sold ? 1 : 0) - chance);
    if (sold) size += tsbAlpha * (qty - size);
  }
  return steady(chance * size, history);
};

/** Holt's linear method with a trend that fades. */
export const holtDamped: OutlookOf = (history) => {
  const values = observed(history);
  if (values.length < 2 * smoothingMinMonths) return null;
  const { level, trend, phi } = closest(HOLT_GRID.map((point) => followTrend(values, point)));
  return {
    ahead: (month) => {
      let steps = 0;
      for (let power = 1; power <= month; power += 1) steps += phi ** power;
      return level + steps * trend;
    },
    drivers: () => cleaningDrivers(history),
  };
};

function followTrend(values: readonly number[], { alpha, phi }: { alpha: number; phi: number }) {
  let level = values[0]!;
  let trend = 0;
  let error = 0;
  for (let position = 1; position < values.length; position += 1) {
    const expected = level + phi * trend;
    const miss = values[position]! - expected;
    error += miss * miss;
    const next = expected + alpha * miss;
    trend = holtBeta * (next - level) + (1 - holtBeta) * phi * trend;
    level = next;
  }
  return { error, level, trend, phi };
}
