import { costAfterRebates, rebateBreakdown } from "./rebates.ts";

const term = (percent: number, position = 1) => ({
  percent,
  position,
  effectiveFrom: "2024-01-01",
  effectiveTo: "2024-12-31" as string | null,
});

test("rebates come off one after another, by position", () => {
  const breakdown = rebateBreakdown([term(5, 2), term(10, 1)], "2024-12-31");
  expect(breakdown.netFactor).toBeCloseTo(0.855, 12);
  expect(breakdown.portions.map(({ term: { percent } }) => percent)).toEqual([10, 5]);
  expect(breakdown.portions[1]!.factor).toBeCloseTo(0.045, 12);
  expect(costAfterRebates(100, breakdown)).toBe(85.5);
});

test("the cost is rounded once, after the last term", () => {
  expect(costAfterRebates(0.99, rebateBreakdown([term(33.33)], "2024-05-01"))).toBe(0.66);
  expect(costAfterRebates(1.005, rebateBreakdown([term(0.01)], "2024-05-01"))).toBe(1);
  // In floating point 0.29 × 100 falls short of 29, and 1.1 × 100 exceeds 110.
  expect(costAfterRebates(10_000, rebateBreakdown([term(0.29)], "2024-05-01"))).toBe(9971);
  expect(costAfterRebates(10_000, rebateBreakdown([term(1.1)], "2024-05-01"))).toBe(9890);
  expect(costAfterRebates(1.2345, rebateBreakdown([], "2024-05-01"))).toBe(1.2345);
  expect(costAfterRebates(null, rebateBreakdown([term(5)], "2024-05-01"))).toBeNull();
});

test("a term counts from its first day on, for good when it has no last one", () => {
  const openEnded = { ...term(10), effectiveTo: null };
  const factors = ["2023-12-31", "2024-01-01", "2030-01-01"].map(
    (date) => rebateBreakdown([openEnded], date).netFactor,
  );
  expect(factors).toEqual([1, 0.9, 0.9]);
});

test("a percentage is checked on the days it applies", () => {
  expect(rebateBreakdown([term(50)], "2024-01-01").netFactor).toBe(0.5);
  for (const percent of [50.01, 0, -5, 12.345, NaN]) {
    expect(() => rebateBreakdown([term(percent)], "2024-01-01")).toThrow(RangeError);
    expect(rebateBreakdown([term(percent)], "2025-01-01")).toEqual({ netFactor: 1, portions: [] });
  }
});
