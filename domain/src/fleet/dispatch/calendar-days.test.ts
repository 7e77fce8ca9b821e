/*
 * Checks that addCalendarDays throws and names its input for a malformed day, a thirteenth month
 * and a NaN count.
 */
import { addCalendarDays } from "./calendar-days.ts";

test.each<[string, number, string]>([
  ["18/06/2025", 1, "Not a day: 18/06/2025"],
  ["2025-13-01", 1, "Cannot count 1 days from 2025-13-01"],
  ["2025-06-18", NaN, "Cannot count NaN days from 2025-06-18"],
])("%s and %d days are no day", (day, days, message) => {
  expect(() => addCalendarDays(day, days)).toThrow(message);
});
