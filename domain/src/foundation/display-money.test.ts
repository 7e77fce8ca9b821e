import { addVat, formatSar, removeVat, round2, vatAmount } from "./display-money.ts";

test.each([
  [1.005, 1.01],
  [-1.005, -1.01],
  [2.135, 2.14],
  [0.125, 0.13],
  [-0.004, 0],
  [NaN, NaN],
  [-Infinity, -Infinity],
])("%p rounds to %p", (amount, rounded) => {
  expect(round2(amount)).toBe(rounded);
});

test("VAT is put on, taken off and told apart", () => {
  expect([addVat(100), removeVat(115), vatAmount(0.05), vatAmount(-0.05)]).toEqual([115, 100, 0.01, -0.01]);
});

test("riyals print with Latin digits in both languages", () => {
  expect(formatSar(1234.5)).toBe("1,234.50 ر.س");
  expect(formatSar(1234.5, "en")).toBe("SAR 1,234.50");
  expect(formatSar(0.125, "en")).toBe("SAR 0.13");
  expect([0.3 - 0.1 - 0.2, -0.005].map((amount) => formatSar(amount, "en"))).toEqual([
    "SAR 0.00",
    "SAR -0.01",
  ]);
});
