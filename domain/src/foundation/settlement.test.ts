import { netsFromInclusive, settleInclusive } from "./settlement.ts";

test.each([
  ["1", "115.00", { unitPrice: "100.0000", discount: "0.00" }, "0.00"],
  ["3", "10.00", { unitPrice: "2.8967", discount: "0.00" }, "0.01"],
  ["300", "100.00", { unitPrice: "0.2899", discount: "0.01" }, "0.00"],
  ["3", "11.50", { unitPrice: "3.3333", discount: "0.00" }, "0.00"],
  ["1000", "115.03", { unitPrice: "0.1001", discount: "0.07" }, "0.00"],
  ["2", "0", { unitPrice: "0.0000", discount: "0.00" }, "0.00"],
])("%s pieces agreed at %s with VAT", (qty, inclusive, line, difference) => {
  const settlement = netsFromInclusive([{ qty, inclusive }]);
  expect(settlement.lines).toEqual([{ qty, ...line }]);
  expect(settlement).toMatchObject({ difference, exact: difference === "0.00" });
});

test("no agreement is ever exceeded, and the rest of the document stays as it was", () => {
  const own = { qty: "7", unitPrice: "3.3333", discount: "0.40" };
  for (let halalas = 1; halalas < 3000; halalas += 7) {
    const inclusive = (halalas / 100).toFixed(2);
    const settlement = settleInclusive([
      { qty: "13", unitPrice: "99", inclusive },
      own,
      { qty: "0.7", unitPrice: "99", inclusive: "4.20" },
    ]);
    expect(settlement.lines[1]).toEqual(own);
    expect(["0.00", "0.01"]).toContain(settlement.difference);
  }
});

test("only a missing agreed price means none", () => {
  const line = { qty: "1", unitPrice: "10" };
  expect(settleInclusive([line])).toMatchObject({
    lines: [{ ...line, discount: "0.00" }],
    exact: true,
    target: "11.50",
  });
  expect(() => settleInclusive([{ ...line, inclusive: "" }])).toThrow('Not a decimal number: ""');
  expect(() => settleInclusive([line, { ...line, inclusive: "-1" }])).toThrow(
    "An agreed price cannot be negative",
  );
  expect(() => netsFromInclusive([])).toThrow("No lines");
});
