import { monthOfYear, shiftYearMonth } from "../../foundation/months.ts";
import { mean, round3, sum, type QuantityRow } from "../../foundation/statistics.ts";
import { memoized } from "../../memo.ts";
import { METHOD_RULES } from "./rules.ts";
import { solveLinear } from "./statistics.ts";

export const RAMADAN_DAYS = 30;
export const EID_FITR_DAYS = 3;
export const HAJJ_SEASON_DAYS = 15;
export const SUMMER_MONTHS: readonly number[] = [6, 7, 8, 9];

export interface HijriMonthStart {
  hijriYear: number;
  start: string;
}

export const RAMADAN_STARTS: readonly HijriMonthStart[] = [
  { hijriYear: 1444, start: "2023-03-23" },
  { hijriYear: 1445, start: "2024-03-11" },
  { hijriYear: 1446, start: "2025-03-01" },
  { hijriYear: 1447, start: "2026-02-18" },
  { hijriYear: 1448, start: "2027-02-08" },
  { hijriYear: 1449, start: "2028-01-28" },
  { hijriYear: 1450, start: "2029-01-16" },
  { hijriYear: 1451, start: "2030-01-05" },
  { hijriYear: 1452, start: "2030-12-26" },
];

export const DHUL_HIJJAH_STARTS: readonly HijriMonthStart[] = [
  { hijriYear: 1444, start: "2023-06-19" },
  { hijriYear: 1445, start: "2024-06-07" },
  { hijriYear: 1446, start: "2025-05-28" },
  { hijriYear: 1447, start: "2026-05-18" },
  { hijriYear: 1448, start: "2027-05-07" },
  { hijriYear: 1449, start: "2028-04-26" },
  { hijriYear: 1450, start: "2029-04-15" },
  { hijriYear: 1451, start: "2030-04-04" },
  { hijriYear: 1452, start: "2031-03-24" },
];

/** Ramadan's share of the month, the Hajj season's share, and 1 in summer. */
export type CalendarFeatures = [ramadan: number, hajj: number, summer: number];

/** What the calendar does to demand, as a share of its year's mean: a fit by least squares. */
export interface CalendarFit {
  /** The intercept, then a coefficient for each calendar feature. */
  coefficients: number[];
  years: number;
  months: number;
}

const FEWEST_MONTHS_A_YEAR = 6;
const LOWEST_LEVEL = 0.25;
const KNOWN_AROUND_DAYS = 400;

const dayNumber = (date: string) => Date.parse(date) / 86_400_000;
const startDays = (starts: readonly HijriMonthStart[]) => starts.map(({ start }) => dayNumber(start));

const RAMADAN_START_DAYS = startDays(RAMADAN_STARTS);
const HAJJ_START_DAYS = startDays(DHUL_HIJJAH_STARTS);

/** The share of a month that falls in Ramadan or the days of Eid after it; without Eid when `includeEid` is false. */
export function ramadanShare(month: string, { includeEid }: { includeEid?: boolean } = {}): number {
  return coveredShare(month, RAMADAN_START_DAYS, RAMADAN_DAYS + (includeEid === false ? 0 : EID_FITR_DAYS));
}

export function hajjShare(month: string): number {
  return coveredShare(month, HAJJ_START_DAYS, HAJJ_SEASON_DAYS);
}

export function summerFlag(month: string): 0 | 1 {
  return SUMMER_MONTHS.includes(monthOfYear(month)) ? 1 : 0;
}

export function calendarFeatures(month: string): CalendarFeatures {
  const [, ...features] = termsOf(month);
  return features;
}

/** The values of a month that the coefficients of a fit are multiplied with. */
const termsOf = memoized(
  (month): Readonly<[1, ...CalendarFeatures]> => [
    1,
    ramadanShare(month),
    hajjShare(month),
    summerFlag(month),
  ],
  10_000,
);

/** Whether the table of Islamic dates reaches the month; beyond it Ramadan counts as absent. */
export function ramadanKnown(month: string): boolean {
  const [from, to] = daysOf(month);
  const first = RAMADAN_START_DAYS[0]!;
  const last = RAMADAN_START_DAYS[RAMADAN_START_DAYS.length - 1]!;
  return from >= first - KNOWN_AROUND_DAYS && to <= last + KNOWN_AROUND_DAYS;
}

function coveredShare(month: string, starts: readonly number[], length: number): number {
  const [from, to] = daysOf(month);
  const covered = sum(
    starts.map((start) => Math.max(0, Math.min(to, start + length) - Math.max(from, start))),
  );
  return Math.min(1, covered / (to - from));
}

/** The month's first day and the one after its last. */
function daysOf(month: string): [from: number, to: number] {
  return [dayNumber(`${month}-01`), dayNumber(`${shiftYearMonth(month, 1)}-01`)];
}

/**
 * Measures what Ramadan, the Hajj season and summer do to demand; null where the last three years hold too little to
 * tell these effects apart.
 */
export function fitCalendar(series: readonly QuantityRow[], end: string): CalendarFit | null {
  const years = fullYears(series, end);
  const points = years.flatMap((year) => {
    const level = mean(year.map(({ qty }) => qty));
    return year.map(({ month, qty }) => ({ x: termsOf(month), y: qty / level }));
  });
  if (points.length < METHOD_RULES.calendarMinMonths || years.length < 2) return null;

  const size = points[0]!.x.length;
  const products = Array.from({ length: size }, (_, row) =>
    Array.from({ length: size }, (__, column) => sum(points.map(({ x }) => x[row]! * x[column]!))),
  );
  const right = products.map((_, row) => sum(points.map(({ x, y }) => x[row]! * y)));
  const solution = solveLinear(products, right);
  if (!solution?.every(Number.isFinite)) return null;
  const shrink = years.length / (years.length + METHOD_RULES.calendarShrink);
  const coefficients = solution.map((value, position) => round3(position === 0 ? value : value * shrink));
  return { coefficients, years: years.length, months: points.length };
}

/** The entries of each calendar year that has enough of them, and sales. */
function fullYears(series: readonly QuantityRow[], end: string): QuantityRow[][] {
  const first = shiftYearMonth(end, 1 - METHOD_RULES.historyMonths);
  const years = new Map<string, QuantityRow[]>();
  for (const { month, qty } of series) {
    if (month < first || month > end) continue;
    const year = month.slice(0, 4);
    if (!years.has(year)) years.set(year, []);
    years.get(year)!.push({ month, qty: Math.max(0, qty) });
  }
  return [...years.values()].filter(
    (year) => year.length >= FEWEST_MONTHS_A_YEAR && year.some(({ qty }) => qty > 0),
  );
}

/** The month's demand as a share of its year's mean. */
export function calendarLevel({ coefficients }: Pick<CalendarFit, "coefficients">, month: string): number {
  const level = sum(termsOf(month).map((term, position) => term * coefficients[position]!));
  return Math.max(LOWEST_LEVEL, level);
}
