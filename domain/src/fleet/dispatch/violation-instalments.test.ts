/*
 * Checks the conversion between riyals and halalas, and how a debt is spread over months within
 * the limits on their number and on the share of the wage.
 */
import {
  halalasToSar,
  sarToHalalas,
  splitInstalments,
  suggestInstalmentMonths,
} from "./violation-instalments.ts";

test.each([
  ["12.50", 1250],
  ["0.05", 5],
  ["-1.50", -150],
  ["-0.50", -50],
  ["0.00", 0],
])("%s riyals are %d halalas, and back", (riyals, halalas) => {
  expect(sarToHalalas(riyals)).toBe(halalas);
  expect(halalasToSar(halalas)).toBe(riyals);
});

test("riyals may come in other forms", () => {
  expect(["12", "12.5", "12.345", ".5", "", null].map(sarToHalalas)).toEqual([1200, 1250, 1234, 50, 0, 0]);
});

// 1050 over two months is 525 each, rounded up to 600, which leaves 450. Over six months 1000
// needs parts of 200, so five suffice.
test.each([
  [1000, 3, [400, 400, 200]],
  [1000, 6, [200, 200, 200, 200, 200]],
  [1050, 2, [600, 450]],
  [100, 3, [100]],
  [48_000, 30, Array(24).fill(2000)],
  [1050, 0.9, [1050]],
  [0, 3, []],
  [-500, 3, []],
])("%d halalas over %d months", (halalas, months, instalments) => {
  expect(splitInstalments(halalas, months)).toEqual(instalments);
});

// Without the check NaN would give an empty list, as if nothing were owed.
test("what is no amount is refused, so that no deduction vanishes", () => {
  const typed = sarToHalalas("1,500.00");
  expect(() => splitInstalments(typed, 3)).toThrow("Not a whole number of halalas: NaN");
  expect(() => suggestInstalmentMonths(typed, 350_000)).toThrow("Not a whole number of halalas: NaN");
  expect(() => suggestInstalmentMonths(100_000, typed)).toThrow("Not a whole number of halalas: NaN");
  expect(() => halalasToSar(12.5)).toThrow("Not a whole number of halalas: 12.5");
});

// A tenth of 350,000 is 35,000, so 100,000 takes three months. A tenth of 900 is less than one
// riyal and rounds down to zero; the division then gives infinity, which the limit turns into 24.
test.each([
  [100_000, 350_000, 3],
  [100_000, 900, 24],
  [10_000_000, 350_000, 24],
  [100, 350_000, 1],
  [100_000, null, 1],
  [0, 350_000, 1],
])("%d halalas off a wage of %d take %d months", (halalas, wage, months) => {
  expect(suggestInstalmentMonths(halalas, wage)).toBe(months);
});
