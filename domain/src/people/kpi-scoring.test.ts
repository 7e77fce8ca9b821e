import {
  compositeScore,
  dampedGrowth,
  DELIVERY_KPI_WEIGHTS,
  KPI_DIRECTION,
  kpiBand,
  peerMedian,
  percentiles,
  previousWindow,
  scorePeers,
  shrinkRate,
  windowDays,
} from "./kpi-scoring.ts";

test.each([
  [[10, 20, 20, 30], "higher", [0, 50, 50, 100]],
  [[10, 20, 20, 30], "lower", [100, 50, 50, 0]],
  [[5, null, Infinity], "higher", [50, null, null]],
  [[1, 2, 3, 4, 5, 6, 7], "higher", [0, 16.7, 33.3, 50, 66.7, 83.3, 100]],
] as const)("%j have the percentiles %s is better: %j", (values, direction, places) => {
  expect(percentiles(values, direction)).toEqual(places);
});

test("a percentile is rounded once", () => {
  // 11.5 of 40 is 28.75, which floating point keeps only when nothing is multiplied in between.
  const values = [
    ...Array.from({ length: 11 }, (_, i) => i),
    11,
    11,
    ...Array.from({ length: 28 }, (_, i) => 20 + i),
  ];
  expect(percentiles(values, "higher")[11]).toBe(28.8);
});

test.each([
  [
    [
      [40, 80],
      [40, null],
      [20, 50],
    ],
    70,
  ],
  [
    [
      [40, null],
      [40, null],
      [20, 50],
    ],
    null,
  ],
  [
    [
      [50, 70],
      [50, null],
    ],
    70,
  ],
  [[[0, 70]], null],
  [[], null],
] as [[number, number | null][], number | null][])("%j score %j", (components, score) => {
  expect(compositeScore(components.map(([weight, percentile]) => ({ weight, percentile })))).toBe(score);
});

test("drivers are ranked by what is known of them all; equal scores share a rank", () => {
  const driver = (id: string, success: number) => ({ id, values: { success, evidence: success } });
  const score = (...people: ReturnType<typeof driver>[]) =>
    scorePeers(people, DELIVERY_KPI_WEIGHTS, KPI_DIRECTION);
  const ranks = score(driver("a", 0.9), driver("b", 0.5), driver("c", 0.9)).map((peer) => [
    peer.id,
    peer.score,
    peer.rank,
    peer.percentiles.pace,
  ]);
  expect(ranks).toEqual([
    ["a", 75, 1, null],
    ["b", 0, 3, null],
    ["c", 75, 1, null],
  ]);
  expect(score(driver("a", 1), driver("b", 0))[0]).toEqual({
    id: "a",
    percentiles: { success: null, evidence: null, pace: null },
    score: null,
    rank: null,
  });
});

test.each([
  ["last_3_months", "2025-03-01", "2025-05-31", "2024-12-01", "2025-02-28"],
  ["last_month", "2025-04-01", "2025-04-30", "2025-03-01", "2025-03-31"],
  ["year_to_date", "2024-01-01", "2024-02-29", "2023-01-01", "2023-02-28"],
  ["year_to_date", "2025-01-01", "2025-02-28", "2024-01-01", "2024-02-29"],
  ["this_month", "2025-03-31", "2025-03-31", "2025-02-28", "2025-02-28"],
] as const)("%s %s to %s is compared with %s to %s", (period, from, to, previousFrom, previousTo) => {
  expect(previousWindow(period, from, to)).toEqual({ from: previousFrom, to: previousTo });
});

test("small samples and small figures", () => {
  expect([shrinkRate(3, 4, 0.8, 5), shrinkRate(0, 0, 0.5, -1)]).toEqual([7 / 9, null]);
  expect([dampedGrowth(120, 100, 50), dampedGrowth(10, 0, 0)]).toEqual([20 / 150, null]);
  expect([peerMedian([3, 1, null, 2, 10]), peerMedian([null, NaN])]).toEqual([2.5, null]);
  expect([75, 74.9, 25, 24.9].map(kpiBand)).toEqual(["leading", "on_track", "building", "support"]);
  expect([windowDays("2025-01-01", "2025-01-31"), windowDays("2025-01-01", "2025-01-01")]).toEqual([31, 1]);
});
