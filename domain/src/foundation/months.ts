import { YEAR_MONTH } from "../date-shapes.ts";
import { memoized } from "../memo.ts";

/** Whether a value is a month text, YYYY-MM. */
export function isYearMonth(value: unknown): boolean {
  return typeof value === "string" && YEAR_MONTH.test(value);
}

export function shiftYearMonth(month: string, by: number): string {
  return monthAt(indexOf(month) + by);
}

/** Months from `from` to `to`; negative when `to` is earlier. */
export function monthDiff(from: string, to: string): number {
  return indexOf(to) - indexOf(from);
}

/** The `count` months that end with `end`, oldest first. */
export function monthsEnding(end: string, count: number): string[] {
  const first = indexOf(end) - count + 1;
  return Array.from({ length: count }, (_, position) => monthAt(first + position));
}

/** 1 for January to 12 for December. */
export function monthOfYear(month: string): number {
  return Number(month.slice(5, 7));
}

export function daysInMonth(month: string): number {
  return new Date(Date.UTC(Number(month.slice(0, 4)), monthOfYear(month), 0)).getUTCDate();
}

/**
 * Months counted from the year 0. The forecast asks for the same few months once for every item, so each is converted
 * only once.
 */
const indexOf = memoized((month: string): number => {
  if (!isYearMonth(month)) throw new Error(`Not a month: ${month}`);
  const [year, monthNumber] = month.split("-");
  return Number(year) * 12 + Number(monthNumber) - 1;
});

const monthAt = memoized((index: number): string => {
  const year = Math.floor(index / 12);
  return `${String(year).padStart(4, "0")}-${String(index - year * 12 + 1).padStart(2, "0")}`;
});
