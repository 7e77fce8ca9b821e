/*
 * Checks the way from counted lines to a delivery's status, and from credited lines to the amounts
 * expected back for each credit note.
 */
import {
  type CreditedLine,
  groupSupplierCredits,
  lineExcess,
  lineShortfall,
  statusAfterCheck,
} from "./shortfalls.ts";

const counted = (receivedQty: number | null, resolution: CreditedLine["resolution"] = null) => ({
  invoicedQty: 10,
  receivedQty,
  resolution,
});

// 9.9996 of 10 counts as complete, since the missing 0.0004 rounds to 0 at three decimals. One
// short line without a resolution keeps the delivery short.
test.each([
  [[counted(10), counted(12)], "checked"],
  [[counted(9.9996)], "checked"],
  [[counted(9)], "short"],
  [[counted(9, "written_off"), counted(8)], "short"],
  [[counted(9, "written_off"), counted(10)], "settled"],
])("a count of %j leaves the delivery %s", (lines, status) => {
  expect(statusAfterCheck(lines)).toBe(status);
});

test("no status is given before everything is counted", () => {
  expect(() => statusAfterCheck([counted(10), counted(null)])).toThrow("Every line must be counted");
  expect([lineShortfall(counted(null)), lineExcess(counted(null)), lineExcess(counted(10.3))]).toEqual([
    0, 0, 0.3,
  ]);
});

/**
 * By default 2 pieces are missing at 10.5, which makes 21 before VAT and 24.15 with it.
 */
const credited = (lineNo: number, change: Partial<CreditedLine> = {}): CreditedLine => ({
  lineNo,
  invoicedQty: 10,
  receivedQty: 8,
  unitPrice: 10.5,
  resolution: "credit_note",
  resolutionRef: " CN-١٢ ",
  resolvedAt: "2026-03-10T08:00:00Z",
  ...change,
});

test("lines of one credit note are expected as one return, with VAT", () => {
  const lines = [
    credited(2, {
      resolutionRef: "cn-12",
      receivedQty: 8.5,
      unitPrice: 4,
      resolvedAt: "2026-03-12T08:00:00Z",
    }),
    credited(1),
    credited(3, { receivedQty: 10 }),
    credited(4, { resolution: "arrived" }),
    credited(5, { resolutionRef: "  " }),
  ];
  expect(groupSupplierCredits(lines)).toEqual([
    { creditNote: "CN-١٢", resolvedAt: new Date("2026-03-12T08:00:00Z"), expected: 31.05 },
  ]);
});

test("one line without a price leaves the amount of its credit note unknown", () => {
  const lines = [
    credited(1),
    credited(2, { unitPrice: null }),
    credited(3),
    credited(4, { resolutionRef: "7" }),
  ];
  expect(groupSupplierCredits(lines).map(({ expected }) => expected)).toEqual([null, 24.15]);
});
