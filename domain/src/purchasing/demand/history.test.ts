/*
 * Pins how an item's movement rows become a prepared history, and how the small readers of that
 * history treat gaps in it. The first tests go through prepareHistory with a flat item and a few
 * altered months; the last ones hand bare month lists to cleanLevel, stockOutInBase and
 * naiveScale. The distinction they guard is between a month that sold nothing, one that is missing
 * and one that was out of stock.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { cleanLevel, naiveScale, stockOutInBase } from "./history.ts";
import { type DemandItemHistory, type MovementMonth } from "./input.ts";
import { prepareHistory } from "./prepare-history.ts";

const END = "2026-06";

/** An item that buys and sells 10 each month, unless `changes` says otherwise. */
function item(changes: Record<string, Partial<MovementMonth> | null>): DemandItemHistory {
  // The rows run from 2023-05 to 2026-08, beyond both ends of the 36 months up to END, so a
  // history that failed to cut them would show. A change of null drops the row altogether.
  const months = monthsEnding("2026-08", 40).flatMap((month) => {
    const change = changes[month];
    return change === null ? [] : [{ month, opening: 0, purchases: 10, sales: 10, ...change }];
  });
  return { itemCode: "1", category: " ", months, customerMonths: [], typicalLine: null };
}
const nothing = { purchases: 0, sales: 0 };

test("a month without a row counts as nothing sold, one without stock is not known", () => {
  const history = prepareHistory(
    item({ "2026-02": null, "2025-05": nothing, "2025-09": { sales: -4 } }),
    END,
  );
  const at = (month: string) => {
    const position = history.months.indexOf(month);
    return [history.raw[position], history.clean[position]];
  };
  expect(["2026-02", "2025-05", "2025-09", END].map(at)).toEqual([
    [0, null],
    [0, null],
    [-4, 0],
    [10, 10],
  ]);
  expect([history.category, history.censored]).toEqual(["other", ["2025-05"]]);
  expect([history.months.length, history.seasonSeries.length]).toEqual([36, 35]);
  // The stocked-out month gets the mean of the 34 known months. The month with net returns counts
  // among them as 0, hence 330 and not 340; the missing month is left out.
  expect(history.seasonSeries.find(({ month }) => month === "2025-05")!.qty).toBeCloseTo(330 / 34);
  // The stock-out leaves the class window, which makes the span 23. The missing month and the one
  // with returns stay in it as months without sales, which leaves 21.
  expect(history.stats).toMatchObject({ sellingMonths: 21, span: 23 });
});

test("an absence counts as lasting only while it reaches the end", () => {
  const gap = monthsEnding("2026-06", 8);
  const changes = Object.fromEntries(gap.map((month) => [month, nothing]));
  const still = prepareHistory(item(changes), END);
  // Eight empty months in a row count as a real absence: they are zeros in `clean`, not unknown
  // months. Once July sells again, the gap no longer reaches the end.
  expect([still.currentLongGap, still.censored, still.clean.slice(-8)]).toEqual([gap, [], Array(8).fill(0)]);
  expect(prepareHistory(item(changes), "2026-07").currentLongGap).toEqual([]);
});

test("without its one-off order a month in metres is like any other", () => {
  const months = item({ "2026-03": { sales: 2 } }).months.map((row) =>
    row.sales === 10 ? { ...row, sales: 0.6 } : row,
  );
  // Of the 1.7 bought, 1.4 has to go so that March falls from 2 to the usual 0.6. The naive scale
  // is null only if the changes add up to exactly 0, so even a tiny floating-point remainder would
  // fail here.
  const customerMonths = [{ month: "2026-03", customer: "X", customerName: null, qty: 1.7 }];
  const history = prepareHistory({ ...item({}), months, customerMonths, typicalLine: 0.3 }, END);
  expect([history.cleaning.length, naiveScale(history)]).toEqual([1, null]);
});

test("an item's month has one movement row", () => {
  const { months, ...rest } = item({});
  // The doubled month, 2023-05, lies before the 36 months that are used; the check covers all rows
  // nonetheless.
  expect(() => prepareHistory({ ...rest, months: [...months, months[0]!] }, END)).toThrow(
    `Item 1 has two movement rows for ${months[0]!.month}`,
  );
});

test("the clean level takes the latest known months, and looks back a year", () => {
  const months = monthsEnding(END, 36);
  const clean = (known: Record<number, number>) => months.map((_, position) => known[position] ?? null);
  // Position 35 is 2026-06. The latest three known months give (9 + 6 + 3) / 3 = 6, so the 90 is
  // not reached although it lies within the year.
  expect(cleanLevel({ months, clean: clean({ 25: 90, 28: 3, 30: 6, 35: 9 }) })).toEqual({
    level: 6,
    months: ["2025-11", "2026-01", "2026-06"],
  });
  // Position 23 is 2025-06, one month too old for the year that ends in 2026-06.
  expect(cleanLevel({ months, clean: clean({ 23: 5 }) })).toBeNull();
  expect(["2026-04", "2026-03"].map((month) => stockOutInBase({ months, censored: [month] }))).toEqual([
    true,
    false,
  ]);
});

// A null breaks the chain, so the first row has two changes, 2 and 4, with a mean of 3. The second
// has only one change, and the third has no movement to measure.
test.each([
  [[1, 3, null, 5, 9], 3],
  [[1, 3, null, 5], null],
  [[4, 4, 4], null],
])("the naive scale of %j is %s", (clean, scale) => {
  expect(naiveScale({ clean })).toBe(scale);
});
