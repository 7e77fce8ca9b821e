import { rounded, round3 } from "../foundation/statistics.ts";
import {
  PURCHASING_RULES,
  type PurchasingSettingsValues,
  SERVICE_Z,
  type ServiceLevels,
} from "./purchasing-settings.ts";
import { type AbcClass, type ReorderPolicy, type ServiceLevel } from "./reorder-policy.ts";

export const DEFAULT_POLICY_SETTINGS: PurchasingSettingsValues = {
  leadTimeDays: PURCHASING_RULES.leadTimeDays,
  reviewDays: PURCHASING_RULES.reviewDays,
  serviceLevels: { ...PURCHASING_RULES.serviceLevels },
  stopBuyCoverMonths: PURCHASING_RULES.stopBuyCoverMonths,
};

/** How a suggestion was reached; the caller adds the item's class and where its lead time comes from. */
export type PolicyResult = Omit<ReorderPolicy, "abc" | "leadSource"> & {
  /** How much to order now. */
  suggestedQty: number;
};

export type OrderUpToInput = {
  monthly: number;
  leadTimeDays: number;
  reviewDays: number;
  serviceLevel: ServiceLevel | null;
  sigma: number | null;
  /** The item's reorder minimum. */
  minimum: number;
  available: number;
  onOrder?: number;
};

/** The standard deviation of a forecast, from how far such forecasts missed in the past. */
export function forecastSigma(wape: number | null | undefined, estimate: number): number | null {
  if (wape == null || !Number.isFinite(wape)) return null;
  return round3(PURCHASING_RULES.madToSigma * Math.max(0, wape) * Math.max(0, estimate));
}

export function serviceLevelFor(
  abc: AbcClass | null | undefined,
  levels: ServiceLevels,
): ServiceLevel | null {
  return abc == null || abc === "D" ? null : levels[abc];
}

/**
 * Orders up to the demand until the next order arrives, with a safety stock or the item's minimum on top. Ask only on
 * the firm's ordering days, `reviewDays` apart: asked daily, it orders what sold the day before. Ask `stopBuyReason`
 * first, since this orders stopped goods, too.
 */
export function orderUpTo(input: OrderUpToInput): PolicyResult {
  const { leadTimeDays, reviewDays, serviceLevel, sigma, available, onOrder = 0 } = input;
  const monthly = Math.max(0, input.monthly);
  const cover = (leadTimeDays + reviewDays) / PURCHASING_RULES.daysPerMonth;

  const z = serviceLevel === null ? 0 : SERVICE_Z[serviceLevel];
  const wantedSafety = z * (sigma ?? 0) * Math.sqrt(cover);
  const mostSafety = PURCHASING_RULES.maxSafetyMonths * monthly;
  const safety = Math.min(wantedSafety, mostSafety);
  const minimum = Math.max(0, input.minimum);
  const buffer = Math.max(safety, minimum);

  const target = monthly * cover + buffer;
  return {
    policy: true,
    leadTimeDays,
    reviewDays,
    coverMonths: round3(cover),
    cycleQty: round3(monthly * cover),
    serviceLevel,
    sigma,
    safetyQty: round3(safety),
    safetyCapped: mostSafety > 0 && wantedSafety > mostSafety,
    buffer: buffer > 0 ? (safety > minimum ? "safety" : "minimum") : "none",
    target: round3(target),
    suggestedQty: wholeUnits(target - available - Math.max(0, onOrder)),
  };
}

/** The plain rule where no policy applies: a month's demand and the minimum. */
export function todayRule(monthly: number, minimum: number, available: number, onOrder = 0): PolicyResult {
  const buffer = Math.max(0, minimum);
  // Counted in thirds of a thousandth, since an average of three months is a whole number of these.
  const missing =
    Math.round(3000 * monthly) +
    3000 * buffer -
    3 * Math.round(1000 * available) -
    3 * Math.round(1000 * Math.max(0, onOrder));
  return {
    policy: false,
    leadTimeDays: 0,
    reviewDays: PURCHASING_RULES.daysPerMonth,
    coverMonths: 1,
    cycleQty: round3(monthly),
    serviceLevel: null,
    sigma: null,
    safetyQty: 0,
    safetyCapped: false,
    buffer: buffer > 0 ? "minimum" : "none",
    target: round3(monthly + buffer),
    suggestedQty: wholeUnits(missing / 3000),
  };
}

/** Rounds a quantity up to whole units, but not because of the trace that floating point leaves behind a sum. */
const wholeUnits = (quantity: number) => Math.max(0, Math.ceil(rounded(quantity, 6)));
