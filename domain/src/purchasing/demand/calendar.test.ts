import { monthsEnding } from "../../foundation/months.ts";
import {
  calendarFeatures,
  calendarLevel,
  fitCalendar,
  hajjShare,
  ramadanKnown,
  ramadanShare,
} from "./calendar.ts";

test.each([
  ["2022-04", 0, 0],
  ["2025-03", 1, 30 / 31],
  ["2025-04", 2 / 30, 0],
  ["2026-02", 11 / 28, 11 / 28],
  ["2026-03", 22 / 31, 19 / 31],
  ["2031-01", 27 / 31, 24 / 31],
])("Ramadan's share of %s, with Eid and without", (month, withEid, without) => {
  expect(ramadanShare(month)).toBe(withEid);
  expect(ramadanShare(month, { includeEid: false })).toBe(without);
});

test("the Hajj season, summer, and how far the dates are known", () => {
  expect(["2025-05", "2025-06", "2024-06"].map(hajjShare)).toEqual([4 / 31, 11 / 30, 0.5]);
  expect(["2022-02", "2022-03", "2031-12", "2032-01"].map(ramadanKnown)).toEqual([false, true, true, false]);
  calendarFeatures("2024-09")[2] = 7;
  expect([calendarFeatures("2024-09")[2], calendarFeatures("2024-10")[2]]).toEqual([1, 0]);
});

describe("a fit over three years", () => {
  const sold = (end: string, count: number) =>
    monthsEnding(end, count).map((month) => {
      const [ramadan, hajj, summer] = calendarFeatures(month);
      return { month, qty: 100 * (1 - 0.5 * ramadan + 0.2 * hajj + 0.4 * summer) };
    });

  test("finds the effects, drawn towards none", () => {
    const { coefficients, years, months } = fitCalendar(sold("2025-12", 40), "2025-12")!;
    expect([years, months]).toEqual([3, 36]);
    const [level, ramadan, hajj, summer] = coefficients as [number, number, number, number];
    expect(level).toBeCloseTo(0.9, 1);
    expect([ramadan < -0.2, hajj > 0.05, summer > 0.15 && summer < 0.25]).toEqual([true, true, true]);
    expect(calendarLevel({ coefficients: [1, -5, 0, 0] }, "2025-03")).toBe(0.25);
  });

  test("needs 18 months in two years", () => {
    expect(fitCalendar(sold("2025-09", 18), "2025-09")).not.toBeNull();
    expect(fitCalendar(sold("2025-09", 17), "2025-09")).toBeNull();
    expect(fitCalendar(sold("2025-05", 17), "2025-05")).toBeNull();
  });
});
