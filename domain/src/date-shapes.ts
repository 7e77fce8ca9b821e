/** YYYY-MM with a month from 01 to 12. */
export const YEAR_MONTH = /^\d{4}-(?:0[1-9]|1[0-2])$/;

/** YYYY-MM-DD by its shape alone: 2024-02-31 passes. */
export const DAY_SHAPE = /^\d{4}-\d{2}-\d{2}$/;

export function checkedDay(day: string): string {
  if (!DAY_SHAPE.test(day)) throw new Error(`Not a day: ${day}`);
  return day;
}
