/*
 * Runs the searches for seasons, calendar effects and leading groups on made-up series whose
 * effect is known beforehand. The tests build groups of monthly sales, hand them to a search
 * together with an end month, and check which findings come back and which of them are candidates.
 * The noise is seeded, so exact p-values can be expected.
 */
import { monthOfYear, monthsEnding } from "../../foundation/months.ts";
import { ramadanShare } from "./calendar.ts";
import { type CandidateGroup } from "./candidates.ts";
import { lagCandidates } from "./lag-candidates.ts";
import { calendarCandidates } from "./ramadan-candidates.ts";
import { seasonalCandidates } from "./seasonal-candidates.ts";
import { mulberry32 } from "./statistics.ts";

const END = "2025-12";
/**
 * With 199 permutations, the p-value of 0.005 expected below is 1 / (199 + 1).
 */
const FAST = { permutations: 199 };

function group(key: string, qtyOf: (month: string, position: number) => number, count = 36): CandidateGroup {
  const series = monthsEnding(END, count).map((month, position) => ({ month, qty: qtyOf(month, position) }));
  return { key, items: 3, series };
}
/**
 * Values from 80 up to 120. There are 40 of them, so a group of 36 months can read two positions
 * ahead, up to 37, without running out.
 */
const noise = (seed: number) => {
  const random = mulberry32(seed);
  return Array.from({ length: 40 }, () => 80 + 40 * random());
};
const summer = (month: string) => (monthOfYear(month) >= 6 && monthOfYear(month) <= 8 ? 200 : 100);

test("seasons are found where the same months stand out every year", () => {
  const random = noise(3);
  const found = seasonalCandidates(
    [
      group("flat", () => 100),
      group("noise", (_, position) => random[position]!),
      group("summer", summer),
      group("short", summer, 20),
    ],
    END,
    FAST,
  );
  const own = (name: string) => found.find(({ key }) => key === name);
  expect(own("summer")).toMatchObject({ pValue: 0.005, candidate: true, peakMonths: [6, 7, 8] });
  // Nine months at 100 and three at 200 make 1500 a year.
  expect(own("summer")).toMatchObject({ years: 3, yearlyQty: 1500 });
  // A low p-value isn't enough: with 20 months the group gets no strength or indices, and it isn't
  // a candidate.
  expect(own("short")).toMatchObject({ pValue: 0.005, strength: null, indices: null, candidate: false });
  expect(own("flat")).toMatchObject({ pValue: 1, candidate: false });
});

// In the first case 2024 has five months, August to December. The last keeps January to July of
// 2024 and March to December of 2025, which share five months, March to July.
test.each([
  ["one year", group("x", summer, 17)],
  ["too little in a year", group("x", (month) => (month < "2024" ? 9.9 : 100))],
  [
    "years with few months in common",
    {
      ...group("x", summer, 24),
      series: group("x", summer, 24).series.filter(({ month }) => month < "2024-08" || month > "2025-02"),
    },
  ],
])("%s can't be compared", (_, own) => {
  expect(seasonalCandidates([own], END, FAST)).toEqual([]);
  expect(calendarCandidates([own], END, FAST)).toEqual([]);
});

test.each([48, 32])("%d months of sales can be compared in each of the last twelve", (count) => {
  const groups = [group("x", summer, count)];
  // The series still runs to END while the end month moves back. With 32 months, the earliest end,
  // 2025-01, has 21 months up to it.
  const missing = monthsEnding(END, 12).filter(
    (end) => !seasonalCandidates(groups, end, FAST).length || !calendarCandidates(groups, end, FAST).length,
  );
  expect(missing).toEqual([]);
});

test("Ramadan is found by comparing a month with itself in other years", () => {
  const random = noise(5);
  const found = calendarCandidates(
    [
      group("fasting", (month) => summer(month) * (1 - 0.5 * ramadanShare(month))),
      group("noise", (_, position) => random[position]!),
    ],
    END,
    { permutations: 1999 },
  );
  expect(found[0]).toMatchObject({ key: "fasting", feature: "ramadan", candidate: true });
  // A month wholly in Ramadan sells half of what it otherwise would, so the ratio should lie near
  // 0.5.
  expect(found[0]!.ratio).toBeGreaterThan(0.4);
  expect(found[0]!.ratio).toBeLessThan(0.6);
});

test("a leader is found with the months by which it is ahead, and not the other way round", () => {
  const random = noise(7);
  // The leader shows in a month what the follower shows two months later. The 33 pairs expected
  // are 36 months, less the lag of 2, less one; in the next test, 20 months at lag 1 give 18.
  const groups = [
    group("follower", (_, position) => random[position]!),
    group("leader", (_, position) => random[position + 2]!),
  ];
  const [lead, ...others] = lagCandidates(groups, END, FAST);
  expect(lead).toMatchObject({ from: "leader", to: "follower", lag: 2, pairs: 33, candidate: true });
  expect(others.filter(({ candidate }) => candidate)).toEqual([]);
});

test("leads need 18 pairs of months, and only the eight largest groups take part", () => {
  const groups = (count: number, months: number) =>
    Array.from({ length: count }, (_, position) => {
      // Own seeds keep the groups unrelated. The factor makes g0 and g1 the smallest of ten, so
      // they are the two left out.
      const random = noise(position + 1);
      return group(`g${position}`, (__, month) => random[month]! * (position + 1), months);
    });
  expect(lagCandidates(groups(2, 19), END, FAST)).toEqual([]);
  expect(lagCandidates(groups(2, 20), END, FAST).map(({ lag, pairs }) => [lag, pairs])).toEqual([
    [1, 18],
    [1, 18],
  ]);
  const named = new Set(lagCandidates(groups(10, 36), END, { permutations: 1 }).map(({ from }) => from));
  expect([...named].sort()).toEqual(["g2", "g3", "g4", "g5", "g6", "g7", "g8", "g9"]);
});

test("a seed of 0 is a seed", () => {
  const random = noise(3);
  const groups = [group("noise", (_, position) => random[position]!)];
  // The default seed of 1 replaces undefined alone. A fallback that took 0 for a missing seed
  // would make the first two p-values equal.
  const pValues = [0, 1, undefined, 0].map(
    (seed) => seasonalCandidates(groups, END, { ...FAST, seed })[0]!.pValue,
  );
  expect(pValues[1]).toBe(pValues[2]);
  expect(pValues[0]).toBe(pValues[3]);
  expect(pValues[0]).not.toBe(pValues[1]);
});
