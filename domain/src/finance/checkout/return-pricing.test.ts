import { documentTotals, fromHalalas, toHalalas } from "../../foundation/money.ts";
import { priceReturn, returnQtyLeft } from "./return-pricing.ts";
import { type ReturnableInvoice, type ReturnableLine } from "./returns.ts";

type Invoice = Pick<ReturnableInvoice, "system" | "totals" | "returnedTotal" | "lines">;

const line = (lineNo: number, qty: string, unitPrice: string, net: string): ReturnableLine => ({
  lineNo,
  qty,
  unitPrice,
  net,
  discount: "0.00",
  returnedQty: "0",
  onyxReturnedQty: "0",
  creditedNet: "0.00",
  itemCode: "A1",
  name: "أسمنت",
  unit: "كيس",
});

const invoiceOf = (lines: ReturnableLine[], rate = "0.15"): Invoice => ({
  system: "tarvo",
  returnedTotal: "0.00",
  lines,
  totals: documentTotals(lines, rate),
});

/** The invoice as it is after a return. */
function afterReturn(invoice: Invoice, asked: { lineNo: number; qty: string }[]): Invoice {
  const { lines, totals } = priceReturn(invoice, asked);
  const credited = new Map(lines.map(({ lineNo }, position) => [lineNo, totals.lines[position]!.net]));
  const more = (sum: string, amount = "0") => fromHalalas(toHalalas(sum) + toHalalas(amount));
  return {
    ...invoice,
    returnedTotal: more(invoice.returnedTotal, totals.total),
    lines: invoice.lines.map((sold) => ({
      ...sold,
      returnedQty: more(sold.returnedQty, asked.find(({ lineNo }) => lineNo === sold.lineNo)?.qty),
      creditedNet: more(sold.creditedNet, credited.get(sold.lineNo)),
    })),
  };
}

test("a discount on a whole ERP invoice is borne by the lines that come back", () => {
  const lines = [line(1, "2", "50.00", "100.00"), line(2, "1", "50.00", "50.00")];
  const invoice: Invoice = {
    ...invoiceOf(lines),
    system: "onyx",
    totals: {
      gross: "150.00",
      discount: "15.00",
      net: "135.00",
      vat: "20.25",
      total: "155.25",
      vatRate: "0.15",
    },
  };
  const one = priceReturn(invoice, [{ lineNo: 1, qty: "1" }]);
  expect(one.lines).toEqual([{ lineNo: 1, qty: "1", unitPrice: "50.00", discount: "5.00" }]);
  expect(one.totals).toMatchObject({ gross: "50.00", net: "45.00", vat: "6.75", total: "51.75" });

  const all = priceReturn(invoice, [
    { lineNo: 2, qty: "1" },
    { lineNo: 1, qty: "2" },
  ]);
  expect(all).toMatchObject({ totals: { total: "155.25" }, overLeft: [], overInvoice: false });
  expect(all.lines.map(({ discount }) => discount)).toEqual(["5.00", "10.00"]);
});

test("returns line by line come to no more than the invoice, though each rounds its own VAT", () => {
  let invoice = invoiceOf([1, 2, 3].map((lineNo) => line(lineNo, "1", "0.10", "0.10")));
  const credits = [1, 2, 3].map((lineNo) => {
    const { totals, overInvoice } = priceReturn(invoice, [{ lineNo, qty: "1" }]);
    invoice = afterReturn(invoice, [{ lineNo, qty: "1" }]);
    return [totals.discount, totals.total, overInvoice];
  });
  expect(credits).toEqual([
    ["0.00", "0.12", false],
    ["0.01", "0.10", false],
    ["0.00", "0.12", false],
  ]);
});

test("asking for more than is left is priced, and reported", () => {
  const sold = line(1, "3", "33.3333", "100.00");
  const left = afterReturn(invoiceOf([sold]), [{ lineNo: 1, qty: "2" }]);
  expect(left).toMatchObject({ returnedTotal: "76.67", lines: [{ creditedNet: "66.67" }] });

  const twoSingles = {
    ...left,
    returnedTotal: "76.66",
    lines: [{ ...sold, returnedQty: "2", creditedNet: "66.66" }],
  };
  expect(priceReturn(twoSingles, [{ lineNo: 1, qty: "1" }])).toMatchObject({
    totals: { net: "33.33", total: "38.33" },
    overLeft: [],
    overInvoice: false,
  });
  expect(priceReturn(twoSingles, [{ lineNo: 1, qty: "2" }])).toMatchObject({
    totals: { net: "66.67", total: "76.67" },
    overLeft: [1],
    overInvoice: true,
  });
});

test("what the ERP took back is neither left nor credited again", () => {
  const half = { ...line(1, "4", "25", "100.00"), onyxReturnedQty: "2" };
  const invoice = { ...invoiceOf([half]), system: "onyx" as const };
  expect(priceReturn(invoice, [{ lineNo: 1, qty: "2" }])).toMatchObject({
    totals: { total: "57.50" },
    overLeft: [],
    overInvoice: false,
  });
  expect(priceReturn(invoice, [{ lineNo: 1, qty: "3" }]).overLeft).toEqual([1]);

  expect(returnQtyLeft({ qty: "10", onyxReturnedQty: "12", returnedQty: "0" })).toBe("0.000");
  expect(returnQtyLeft({ qty: "10", onyxReturnedQty: "2", returnedQty: "3" })).toBe("5.000");
});

test.each([
  [[{ lineNo: 9, qty: "1" }], "The invoice has no line 9"],
  [
    [
      { lineNo: 1, qty: "1" },
      { lineNo: 1, qty: "1" },
    ],
    "Line 1 appears twice",
  ],
  [[{ lineNo: 1, qty: "0.000" }], "A returned quantity must be positive: 0.000"],
  [[{ lineNo: 1, qty: "1.2345" }], '"1.2345" has more than 3 decimals'],
])("%j has no price", (asked, message) => {
  expect(() => priceReturn(invoiceOf([line(1, "2", "10", "20.00")]), asked)).toThrow(message);
});

test("nothing asked is nothing credited", () => {
  const invoice = invoiceOf([line(1, "2", "10", "20.00")]);
  expect(priceReturn(invoice, [])).toMatchObject({
    lines: [],
    totals: { total: "0.00" },
    overInvoice: false,
  });
  expect(priceReturn({ ...invoice, returnedTotal: "23.01" }, []).overInvoice).toBe(true);
});
