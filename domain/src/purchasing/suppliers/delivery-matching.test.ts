/*
 * Checks how deliveries and credits find their ERP documents by supplier, date window and total.
 * Dates and amounts sit just inside or just outside the limits, and an ambiguous match has to end
 * in null rather than a guess.
 */
import {
  matchPurchaseInvoice,
  matchPurchaseReturns,
  purchaseInvoiceIsLate,
  purchaseInvoiceWindow,
} from "./delivery-matching.ts";

const bill = (docDate: string, totalIncl: number, supplierCode = "S1") => ({
  supplierCode,
  docDate,
  totalIncl,
});
/**
 * In Riyadh, three hours ahead, this is already 01:30 on 2 March, so the invoice is due on the
 * 5th.
 */
const arrivedAt = new Date("2026-03-01T22:30:00Z");

test("the days around an arrival are Riyadh's", () => {
  expect(purchaseInvoiceWindow(arrivedAt)).toEqual({ from: "2026-02-27", to: "2026-04-01" });
});

test.each([
  ["2026-03-05", false],
  ["2026-03-06", true],
  [null, false],
])("with the ERP's data up to %s an invoice due on the fifth is late: %s", (asOf, late) => {
  expect(purchaseInvoiceIsLate(arrivedAt, asOf)).toBe(late);
});

// The last column is an index into the row's bills, so that `toBe` can ask for the very same
// object. 4.4 and 3.4 are compared as 440 and 340 halalas, exactly 100 apart and so within the
// tolerance.
test.each([
  ["at the lower edge", 1000, [bill("2026-02-27", 999)], 0],
  ["at the upper edge", 1000, [bill("2026-04-01", 1001)], 0],
  ["a halala too low", 1000, [bill("2026-03-02", 998.99)], null],
  ["a day too late", 1000, [bill("2026-04-02", 1000)], null],
  ["whose difference floats above 1", 4.4, [bill("2026-03-02", 3.4)], 0],
  [
    "of another supplier beside the right one",
    1000,
    [bill("2026-03-02", 1000, "S2"), bill("2026-03-02", 1000)],
    1,
  ],
  ["that has a rival", 1000, [bill("2026-03-02", 1000), bill("2026-03-09", 1000.5)], null],
  ["for a total of nothing", 0, [bill("2026-03-02", 0)], 0],
  ["without a total to look for", null, [bill("2026-03-02", 0)], null],
])("a bill %s", (_, invoiceTotalIncl, bills, match) => {
  const found = matchPurchaseInvoice({ supplierCode: "S1", invoiceTotalIncl, arrivedAt }, bills);
  expect(found).toBe(match === null ? null : bills[match]);
});

test("a return that two credits could claim belongs to neither, even if one has another candidate", () => {
  const credit = (expected: number | null, resolvedAt = "2026-03-10T08:00:00Z") => ({
    supplierCode: "S1",
    expected,
    resolvedAt: new Date(resolvedAt),
  });
  // The return of 50 fits both 49.5 and 50.7, and 51.5 fits 50.7 as well, so neither credit gets
  // one.
  const returns = [bill("2026-03-03", 50), bill("2026-03-20", 51.5), bill("2026-03-12", 200)];
  expect(matchPurchaseReturns([credit(49.5), credit(50.7), credit(200), credit(null)], returns)).toEqual([
    null,
    null,
    returns[2],
    null,
  ]);
  expect(matchPurchaseReturns([credit(49.5)], returns)).toEqual([returns[0]]);
  // The window opens seven days before the credit, so a day later it starts on 4 March and misses
  // the return of the 3rd.
  expect(matchPurchaseReturns([credit(49.5, "2026-03-11T08:00:00Z")], returns)).toEqual([null]);
});
