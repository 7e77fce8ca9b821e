/*
 * Checks `seasonalIndex` with made-up monthly series whose results can be worked out by hand: the
 * size of the factors, their place in the calendar and the cases that give null.
 */
import { monthOfYear, monthsEnding } from "../../foundation/months.ts";
import { peakMonths, seasonalIndex, troughMonths } from "./season.ts";

const series = (end: string, count: number, qtyOf: (month: number, position: number) => number) =>
  monthsEnding(end, count).map((month, position) => ({ month, qty: qtyOf(monthOfYear(month), position) }));

// Each year sells 120, a mean of 10, so July's ratio is 3. Shrinking gives 1 + 2 · 2 / (2 + 2) =
// 2.
test("two years that agree on a month", () => {
  const index = seasonalIndex(
    series("2024-12", 24, (month) => (month === 7 ? 30 : 90 / 11)),
    "2024-12",
  )!;
  expect(index.indices).toEqual([
    0.909, 0.909, 0.909, 0.909, 0.909, 0.909, 2, 0.909, 0.909, 0.909, 0.909, 0.909,
  ]);
  expect([index.years, index.strength, peakMonths(index), troughMonths(index)]).toEqual([2, 1.091, [7], []]);
});

// The window starts in another month for each end, yet June to August must stay at places 5 to 7.
// Ratios of 1.6 and 0.8 shrink to 1.36 and 0.88, hence 0.48.
test.each(["2025-12", "2025-08", "2025-01"])("three years up to %s keep each month in its place", (end) => {
  const index = seasonalIndex(
    series(end, 36, (month) => (month >= 6 && month <= 8 ? 20 : 10)),
    end,
  )!;
  expect(index).toMatchObject({ years: 3, strength: 0.48 });
  expect(index.indices.map((factor) => factor > 1)).toEqual(
    Array.from({ length: 12 }, (_, month) => month >= 5 && month <= 7),
  );
});

test.each([
  ["23 months", series("2024-12", 23, (month) => (month === 7 ? 30 : 10))],
  ["a year of 119.9", series("2024-12", 24, (month, position) => (position < 12 ? 119.9 / 12 : month * 100))],
  [
    "years that disagree",
    series("2024-12", 24, (month, position) => (month === 7 ? (position < 12 ? 90 : 2) : 20)),
  ],
  ["no sales", series("2024-12", 24, () => 0)],
])("%s show no season", (_, sold) => {
  expect(seasonalIndex(sold, "2024-12")).toBeNull();
});
