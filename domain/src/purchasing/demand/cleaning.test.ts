/*
 * Checks how sales that will not repeat are found and taken out of an item's history. The cases go
 * from customer totals by month, through one-off orders and spike months, to the series that
 * remains after both steps. Many quantities sit exactly on a cut or are fractions, to pin down the
 * rounding before comparisons.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { customerMonthTotals, oneOffOrders, regularSeries, spikeMonth } from "./cleaning.ts";

const END = "2026-06";
const YEAR = monthsEnding(END, 12);
const line = (month: string, customer: string, qty: number, customerName: string | null = null) => ({
  month,
  customer,
  customerName,
  qty,
});
/**
 * The steady background: one customer who buys 10 in each month, and so in too many months to
 * count as a one-off.
 */
const regulars = YEAR.map((month) => line(month, "R", 10));

// Customer C's 0.1 + 0.2 - 0.3 leaves a tiny positive rest in floating point, which only rounding
// turns into zero. The name "Adel" comes from A's second line, as the first has none.
test("a customer's lines of a month add up, and what was returned vanishes", () => {
  const lines = [
    line("2026-05", "A", 5),
    line("2026-06", "B", 3),
    line("2026-05", "A", 4, "Adel"),
    line("2026-06", "B", -3),
    ...[0.1, 0.2, -0.3].map((qty) => line("2026-06", "C", qty)),
    line("2026-06", "CASH", 50),
    line("2020-01", "A", 9),
  ];
  expect(customerMonthTotals(lines, YEAR, { cashAccounts: new Set(["CASH"]) })).toEqual([
    line("2026-05", "A", 9, "Adel"),
  ]);
});

// Usual trade is read from the fourth-largest month, with each customer counted once. Orders of
// 60, 70, 3000 and 3000 make 60 usual, so a one-off must reach 300 and only the large two remain.
// With X and Y in two months each, only two months count, the usual size is 0 and all four orders
// stay.
test.each([
  ["a bulk order by somebody who rarely buys", [line("2026-03", "X", 60)], ["2026-03"]],
  ["less than five typical lines", [line("2026-03", "X", 49)], []],
  ["the same customer in three months", ["2026-01", "2026-03", "2026-05"].map((m) => line(m, "X", 60)), []],
  [
    "an order that was returned makes no third month",
    [line("2026-01", "X", 60), line("2026-03", "X", 60), line("2026-05", "X", 60), line("2026-05", "X", -60)],
    ["2026-01", "2026-03"],
  ],
  [
    "less than a quarter of what was sold that month",
    ["V", "W", "X", "Y", "Z"].map((customer) => line("2026-03", customer, 60)),
    [],
  ],
  [
    "another project in each of four months is the usual trade",
    YEAR.slice(0, 4).map((month) => line(month, `X${month}`, 60)),
    [],
  ],
  [
    "in each of three they may be over",
    YEAR.slice(0, 3).map((month) => line(month, `X${month}`, 60)),
    YEAR.slice(0, 3),
  ],
  [
    "two projects that buy in two months each are still two",
    [600, 700, 800, 500].map((qty, position) => line(YEAR[position]!, position < 2 ? "X" : "Y", qty)),
    YEAR.slice(0, 4),
  ],
  [
    "two small orders make no usual trade of two projects",
    [60, 70, 3000, 3000].map((qty, position) => line(YEAR[position]!, `X${position}`, qty)),
    YEAR.slice(2, 4),
  ],
  [
    "nor does a site's monthly order of projects that are four times as large",
    [
      ...YEAR.map((month) => line(month, "SITE", 100)),
      ...YEAR.slice(0, 3).map((month) => line(month, `X${month}`, 400)),
    ],
    YEAR.slice(0, 3),
  ],
  ["cash accounts are no customers", [line("2026-03", "CASH", 900)], []],
  [
    "nor do they make others look small",
    [line("2026-03", "X", 60), line("2026-03", "CASH", 900)],
    ["2026-03"],
  ],
])("one-off orders: %s", (_, special, months) => {
  const orders = oneOffOrders([...regulars, ...special], 10, YEAR, { cashAccounts: new Set(["CASH"]) });
  expect(orders.map(({ month }) => month)).toEqual(months);
});

test("without a typical line the median order is the yardstick, and one of it stays regular", () => {
  // The median of twelve orders of 10 and one of 60 is 10, so 50 of the 60 is excess.
  const [order] = oneOffOrders([...regulars, line("2026-03", "X", 60)], null, YEAR);
  expect(order).toMatchObject({ qty: 60, excess: 50 });
  expect(oneOffOrders([], null, YEAR)).toEqual([]);
  // In floating point 5 * 0.07 comes out just above 0.35, so the order reaches the cut only
  // because the cut is rounded.
  expect(oneOffOrders([line("2026-03", "X", 0.35)], 0.07, YEAR)).toMatchObject([{ excess: 0.28 }]);
  const aQuarterAndMore = [0.3, 0.1, 0.8].map((qty) => line("2026-03", `X${qty}`, qty));
  // The month sold 1.2, so 0.3 is exactly a quarter and stays in; within a month the larger order
  // comes first.
  expect(oneOffOrders(aQuarterAndMore, 0.06, YEAR).map(({ qty }) => qty)).toEqual([0.8, 0.3]);
});

// With 40 twice, only the first is set aside as the top, so the second-highest is 40 too and
// nothing stands alone.
test.each([
  ["far above the rest", [10, 10, 10, 10, 10, 12, 40], { qty: 40, cap: 12 }],
  ["not alone", [10, 10, 10, 10, 10, 21, 40], null],
  ["exactly three times a usual month", [0.1, 0.1, 0.1, 0.1, 0.1, 0.1, 0.3], { qty: 0.3, cap: 0.1 }],
  ["twice the same", [10, 10, 10, 10, 10, 40, 40], null],
  ["too few months that sold", [0, 0, 10, 10, 10, 10, 90], null],
])("a spike month: %s", (_, sold, expected) => {
  const months = monthsEnding(END, sold.length);
  const spike = spikeMonth(
    months.map((month, position) => ({ month, qty: sold[position]! })),
    months,
  );
  // The peak is the last quantity in each row that expects a spike, hence END.
  if (expected) expect(spike).toMatchObject({ month: END, ...expected });
  else expect(spike).toBeNull();
});

test("regular sales lack one-off orders first, then the peak that remains", () => {
  const months = monthsEnding(END, 14).map((month) => ({ month, qty: 10 }));
  months[5]!.qty = 70;
  // No customer line explains this peak, so only the spike step can lower it.
  months[9]!.qty = 55;
  const history = {
    months: [...months, { month: "2026-07", qty: 999 }],
    customerMonths: [...regulars, line(months[5]!.month, "X", 60)],
    typicalLine: 10,
  };
  const { series, drivers } = regularSeries(history, END);
  // The one-off takes 50 off the 70 and leaves 20; the 55 then stands alone and is capped at that
  // 20. In the other order 70 and 55 would hide each other and no spike would be found. July lies
  // after the end and is dropped.
  expect(series.map(({ qty }) => qty)).toEqual([10, 10, 10, 10, 10, 20, 10, 10, 10, 20, 10, 10, 10, 10]);
  expect(drivers.map(({ kind }) => kind)).toEqual(["one_off_order", "spike_month"]);
});
