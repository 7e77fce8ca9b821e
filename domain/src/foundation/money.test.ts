import { formatDecimal, divRoundHalfUp, isDecimalString } from "./decimal.ts";
import {
  addMoney,
  allocateLargestRemainder,
  baseQuantity,
  checkoutApprovalFloor,
  compareMoney,
  documentTotals,
  extendAmount,
  isUnderFloor,
  lineNet,
  normalizeMoney,
  spreadDiscount,
  toHalalas,
  type Line,
} from "./money.ts";

test.each([
  [" 12 ", 0, true],
  ["+1", 2, true],
  ["007.1", 2, true],
  ["1.234", 2, false],
  ["1.", 2, false],
  [".5", 2, false],
  ["1e3", 2, false],
  ["1,000", 2, false],
  ["١٢", 2, false],
  ["", 2, false],
  [12, 2, false],
])("%p at scale %i is a decimal text: %p", (value, scale, expected) => {
  expect(isDecimalString(value, scale)).toBe(expected);
});

test("amounts print in one form, exactly at any size", () => {
  expect(["-0", " 007.1 ", "+1.5", "-0.05"].map(normalizeMoney)).toEqual(["0.00", "7.10", "1.50", "-0.05"]);
  expect([formatDecimal(-5n, 4), formatDecimal(7n, 0)]).toEqual(["-0.0005", "7"]);
  expect(addMoney("90071992547409930.01", "0.02")).toBe("90071992547409930.03");
  expect(addMoney()).toBe("0.00");
  expect([compareMoney("1.5", "1.50"), compareMoney("-2", "-1")]).toEqual([0, -1]);
});

test("an unreadable amount is named as it came", () => {
  expect(() => toHalalas(' a"b ')).toThrow('Not a decimal number: " a\\"b "');
  expect(() => toHalalas(undefined as unknown as string)).toThrow("Not a decimal number: null");
  expect(() => toHalalas(1250n as unknown as string)).toThrow("Not a decimal number: 1250");
  expect(() => toHalalas("1.234")).toThrow('"1.234" has more than 2 decimals');
});

test("halves round away from zero", () => {
  const quotients = [5n, 15n, 25n, 4n, -5n, -15n].map((value) => divRoundHalfUp(value, 10n));
  expect(quotients).toEqual([1n, 2n, 3n, 0n, -1n, -2n]);
  expect(extendAmount("2.5", "1.3333")).toBe("3.33");
  expect(baseQuantity("0.333", "0.5")).toBe("0.167");
});

test.each<[Line, string]>([
  [{ qty: "0", unitPrice: "1.23456" }, '"1.23456" has more than 4 decimals'],
  [{ qty: "0", unitPrice: "-1" }, "A line quantity must be positive: 0"],
  [{ qty: "1", unitPrice: "-1" }, "A unit price cannot be negative: -1"],
  [{ qty: "1", unitPrice: "5", discount: " " }, 'Not a decimal number: " "'],
  [{ qty: "1", unitPrice: "5", discount: "-1" }, "A discount cannot be negative: -1"],
  [{ qty: "1", unitPrice: "5", discount: "5.01" }, "A discount of 5.01 is more than the line (5.00)"],
])("the line %j is refused", (line, message) => {
  expect(() => lineNet(line)).toThrow(message);
});

test("a discount may take the whole line, and an empty one takes nothing", () => {
  expect(lineNet({ qty: "1", unitPrice: "5", discount: "5" })).toBe("0.00");
  expect(lineNet({ qty: "1", unitPrice: "5", discount: "" })).toBe("5.00");
});

test.each([
  [10n, [1n, 1n, 1n], [4n, 3n, 3n]],
  [2n, [1n, 1n, 1n], [1n, 1n, 0n]],
  [7n, [3n, 0n, 2n], [4n, 0n, 3n]],
  [5n, [0n, 0n], [5n, 0n]],
  [0n, [], []],
])("%p over %p gives %p", (amount, weights, shares) => {
  expect(allocateLargestRemainder(amount, weights)).toEqual(shares);
});

test("VAT is rounded once for the document, and the lines add up to it", () => {
  const line = { qty: "1", unitPrice: "0.05" };
  const totals = documentTotals([line, line, line]);
  expect(totals).toMatchObject({ net: "0.15", vat: "0.02", total: "0.17", vatRate: "0.15" });
  expect(totals.lines.map(({ vat }) => vat)).toEqual(["0.01", "0.01", "0.00"]);
  expect(["10", "0.150", "0"].map((rate) => documentTotals([], rate).vatRate)).toEqual(["10", "0.15", "0"]);
});

test("a document adds up what its lines cost and what came off them", () => {
  const line = { qty: "2", unitPrice: "10", discount: "1.50" };
  const amounts = { gross: "20.00", discount: "1.50", net: "18.50", vat: "2.78", total: "21.28" };
  expect(documentTotals([line])).toEqual({ ...amounts, vatRate: "0.15", lines: [amounts] });
  expect(documentTotals([line, line])).toMatchObject({ gross: "40.00", discount: "3.00", total: "42.55" });
});

test.each([
  ["a negative discount", () => spreadDiscount(["5"], "-1")],
  ["a line below zero", () => spreadDiscount(["-1", "3"], "1")],
  ["a negative tax rate", () => documentTotals([{ qty: "1", unitPrice: "5" }], "-0.15")],
  ["a share of less than nothing", () => allocateLargestRemainder(-1n, [1n])],
  ["a weight below zero", () => allocateLargestRemainder(1n, [-1n, 2n])],
  ["nobody to bear an amount", () => allocateLargestRemainder(1n, [])],
])("%s is refused, not computed with", (_what, compute) => {
  expect(compute).toThrow(/negative|Nothing to allocate/);
});

test("a discount on the sale is spread to the halala", () => {
  expect(spreadDiscount(["10", "20", "30"], "1")).toEqual(["0.17", "0.33", "0.50"]);
  expect(spreadDiscount([], "0")).toEqual([]);
  expect(() => spreadDiscount([], "0.01")).toThrow("A discount of 0.01 is more than the sale (0.00)");
});

test("a sale needs approval below the cost floor, or below a lower list price", () => {
  expect(checkoutApprovalFloor("10", "8")).toBe("8.0000");
  expect(["0", "12", null].map((list) => checkoutApprovalFloor("10", list))).toEqual(
    Array(3).fill("10.0000"),
  );
  expect(checkoutApprovalFloor(null, "8")).toBeNull();
  const check = { floor: "10", listPrice: "8", qty: "2" };
  expect(isUnderFloor({ ...check, net: "15.99" })).toBe(true);
  expect(isUnderFloor({ ...check, net: "16.00" })).toBe(false);
  expect(isUnderFloor({ ...check, floor: null, net: "0.01" })).toBe(false);
});
