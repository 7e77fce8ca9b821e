/*
 * Pins the rules that quotations and delivery requests share as plain functions and lists:
 * rounding of money, moves between statuses, record numbers and the short status lists. The amount
 * tests feed prices through quotationAmounts and compare rounded sums, while the others ask the
 * lists and move checks directly. No state is shared, so the tests can run in any order.
 */
import { STOP_SIZES } from "../../delivery/vocabulary.ts";
import {
  QUOTATION_EDITABLE_STATUSES,
  QUOTATION_SHAREABLE_STATUSES,
  QUOTATION_STATUSES,
  quotationAmounts,
  quotationCanMove,
  quotationNumber,
} from "./quotation-rules.ts";
import {
  DELIVERY_REQUEST_STATUSES,
  OPEN_REQUEST_STATUSES,
  requestCanMove,
  requestNumber,
} from "./request-rules.ts";

test.each([
  [[0.1, 0.1, 0.1], 0.3, 0.05, 0.35],
  [[0.03, 0.03, 0.03], 0.09, 0.01, 0.1],
  [[1.005], 1.01, 0.15, 1.16],
  [[], 0, 0, 0],
])("pieces for %j come to %d and %d VAT, %d in all", (prices, subtotalExcl, vatAmount, totalIncl) => {
  const amounts = quotationAmounts(prices.map((unitPrice) => ({ qty: 1, unitPrice })));
  expect(amounts).toMatchObject({ subtotalExcl, vatAmount, totalIncl });
});

test("a line shows its own VAT", () => {
  expect(quotationAmounts([{ qty: 1, unitPrice: 0.1 }]).lines).toEqual([
    { lineExcl: 0.1, vatAmount: 0.02, lineIncl: 0.12 },
  ]);
  expect(quotationAmounts([{ qty: 3, unitPrice: 2 }], 0)).toMatchObject({ vatAmount: 0, totalIncl: 6 });
});

test("only an accepted quotation converts, and a planned request may wait again", () => {
  expect([quotationCanMove("accepted", "converted"), requestCanMove("planned", "new")]).toEqual([true, true]);
  expect([
    quotationCanMove("draft", "converted"),
    quotationCanMove("accepted", "sent"),
    requestCanMove("new", "delivered"),
    requestCanMove("planned", "cancelled"),
  ]).toEqual([false, false, false, false]);
  expect([quotationNumber(2026, 7), requestNumber(2026, 42)]).toEqual(["Q-2026-00007", "DR-2026-00042"]);
});

test("a record's own status and size can be looked up in the short lists", () => {
  // The short lists are typed with the whole status union, so includes accepts any status.
  expect(QUOTATION_STATUSES.filter((status) => QUOTATION_EDITABLE_STATUSES.includes(status))).toHaveLength(1);
  expect(QUOTATION_STATUSES.filter((status) => QUOTATION_SHAREABLE_STATUSES.includes(status))).toHaveLength(
    3,
  );
  expect(DELIVERY_REQUEST_STATUSES.filter((status) => OPEN_REQUEST_STATUSES.includes(status))).toHaveLength(
    2,
  );
  expect([0.5, 1.5].map((size) => STOP_SIZES.includes(size))).toEqual([true, false]);
});
