/*
 * Checks which months `stockOutMonths` reports as stock-outs, long gaps or drift. The cases alter
 * a steady three-year movement in which purchases equal sales, so the shelf ends each unaltered
 * month at zero and a month without purchases has nothing to sell.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { type MovementMonth } from "./input.ts";
import { stockOutMonths } from "./stock-outs.ts";

const END = "2026-06";

/** Each month buys and sells 10, unless said otherwise; without stock at the start of a year. */
function movement(changes: Record<string, Partial<MovementMonth> | null>): MovementMonth[] {
  return monthsEnding(END, 36).flatMap((month) => {
    // Null removes the month's row altogether, while an object overrides only the fields it names.
    const change = changes[month];
    return change === null ? [] : [{ month, opening: 0, purchases: 10, sales: 10, ...change }];
  });
}
const nothing = { purchases: 0, sales: 0 };
const empty = (...months: string[]) => Object.fromEntries(months.map((month) => [month, nothing]));

// A typical month is 10, so stock below 1 counts as empty, which covers both 0.3 and 0.9. The sum
// 0.1 + 0.2 comes out slightly above 0.3, and that rounding remainder must not count as drift. Six
// empty months are still a stock-out and the seventh turns the whole run into a long gap. In the
// drift case March sells 10 without stock and the balance stays at -10, yet only March is counted.
test.each([
  ["an empty shelf", empty("2026-04", "2026-05"), { months: ["2026-04", "2026-05"] }],
  [
    "a shelf that gave all of its 0.3 and 0.6 metres",
    { "2026-04": { purchases: 0.3, sales: 0 }, "2026-05": { purchases: 0.6, sales: 0.9 } },
    { months: ["2026-04", "2026-05"] },
  ],
  [
    "a shelf whose 0.3 metres went in two sales",
    { "2026-05": { purchases: 0.3, sales: 0.1 + 0.2 } },
    { months: ["2026-05"] },
  ],
  [
    "six months, with a sale before",
    empty(...monthsEnding("2026-05", 6)),
    { months: monthsEnding("2026-05", 6) },
  ],
  [
    "seven months are a long gap",
    empty(...monthsEnding("2026-05", 7)),
    { longGapMonths: monthsEnding("2026-05", 7) },
  ],
  [
    "so is a gap that no sale came shortly before",
    { ...empty("2026-05"), ...Object.fromEntries(monthsEnding("2026-04", 3).map((m) => [m, { sales: 0 }])) },
    { months: [] },
  ],
  [
    "a sale without stock is drift, and the balance stays below zero",
    { "2026-03": { purchases: 0 }, "2026-04": { purchases: 5, sales: 5 }, "2026-05": nothing },
    { driftMonths: 1, months: ["2026-05"] },
  ],
  [
    "without January's stock a year tells nothing",
    { ...empty("2026-04"), "2026-01": { opening: null } },
    { months: [] },
  ],
  [
    "a missing month silences the rest of its year",
    { ...empty("2025-08", "2026-04"), "2025-06": null },
    { months: ["2026-04"] },
  ],
])("%s", (_, changes, expected) => {
  const nothingFound = { months: [], longGapMonths: [], driftMonths: 0 };
  // The defaults come first, so a case names only what differs from finding nothing.
  expect(stockOutMonths(movement(changes), END)).toMatchObject({ ...nothingFound, ...expected });
});

// Were the 500 in later rows read as stock, April would no longer look empty.
test("only January's row says what the year began with", () => {
  const rows = movement(empty("2026-04")).map((row) =>
    row.month > "2026-01" ? { ...row, opening: 500 } : row,
  );
  expect(stockOutMonths(rows, END).months).toEqual(["2026-04"]);
});

// Two selling months fall short of the three in `STOCK_OUT_RULES`, so the 22 months without sales
// are neither stock-outs nor a long gap, though the typical 5 is still reported.
test("an item that hardly sells has no stock-outs", () => {
  const rows = monthsEnding(END, 24).map((month, position) => ({
    month,
    opening: 0,
    purchases: 0,
    sales: position < 2 ? 5 : 0,
  }));
  expect(stockOutMonths(rows, END)).toMatchObject({
    months: [],
    longGapMonths: [],
    sellingMonths: 2,
    typical: 5,
  });
});
