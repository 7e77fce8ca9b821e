import { median, pooledSeries, quantile, quantities, round3, round4, variance } from "./statistics.ts";

test("statistics sort by number and leave the list alone", () => {
  const values = [10, 9, 100, 1];
  expect(median(values)).toBe(9.5);
  expect(median([30, 10, 20])).toBe(20);
  expect([quantile([10, 20], 0.25), quantile([10, 20, 40], 0.75)]).toEqual([12.5, 30]);
  expect([quantile(values, -1), quantile(values, 1.5)]).toEqual([1, 100]);
  expect(values).toEqual([10, 9, 100, 1]);
  expect(variance([1, 2, 3, 4])).toBe(1.25);
  expect([median([]), quantile([], 0.5), variance([])]).toEqual([0, 0, 0]);
});

test("halves round up, also below zero", () => {
  expect([round3(0.0015), round3(-0.0015), round3(-0.0005)]).toEqual([0.002, -0.001, 0]);
  expect([round4(0.00025), round4(-0.00025)]).toEqual([0.0003, -0.0002]);
});

test("quantities are added up by month", () => {
  const rows = [
    { month: "2024-03", qty: 1 },
    { month: "2024-01", qty: 2 },
    { month: "2024-01", qty: 3 },
  ];
  expect(quantities(rows, ["2024-01", "2024-02", "2024-01"])).toEqual([5, 0, 5]);
  expect(pooledSeries([rows, [{ month: "2024-03", qty: 4 }]])).toEqual([
    { month: "2024-01", qty: 5 },
    { month: "2024-03", qty: 5 },
  ]);
});
