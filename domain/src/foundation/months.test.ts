import { isYearMonth, monthDiff, monthsEnding, shiftYearMonth } from "./months.ts";

test("only YYYY-MM with a real month is a month", () => {
  expect(["2024-12", "2024-01"].every(isYearMonth)).toBe(true);
  expect(["2024-13", "2024-00", "2024-1", "24-01", "2024-01\n", 202401, null].some(isYearMonth)).toBe(false);
});

test("months are shifted and counted across years", () => {
  expect(shiftYearMonth("2024-01", -1)).toBe("2023-12");
  expect(shiftYearMonth("2023-11", 14)).toBe("2025-01");
  expect(shiftYearMonth("0999-12", 1)).toBe("1000-01");
  expect([monthDiff("2023-11", "2024-02"), monthDiff("2024-02", "2023-11")]).toEqual([3, -3]);
  expect(monthsEnding("2024-02", 3)).toEqual(["2023-12", "2024-01", "2024-02"]);
  expect(monthsEnding("2024-02", 0)).toEqual([]);
  expect(() => shiftYearMonth("2024/03", 1)).toThrow("Not a month: 2024/03");
});

test("months stay right when the cache is full", () => {
  const months = monthsEnding("2999-12", 12_000);
  expect(new Set(months).size).toBe(12_000);
  expect(months[0]).toBe("2000-01");
  expect(monthDiff(months[0]!, "2999-12")).toBe(11_999);
});
