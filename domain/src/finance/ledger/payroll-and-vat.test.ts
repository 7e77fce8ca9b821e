import { assessPayrollPosting } from "./payroll-check.ts";
import { documentVat, partyVatStatusOf, vatDocTypeOf } from "./vat-documents.ts";

const months = (...costs: (number | null)[]) => costs.map((cost, i) => ({ month: `2025-0${i + 1}`, cost }));

test.each<[(number | null)[], string[], string]>([
  [[100, 100, 40, 160, 100], ["03-04"], "short heavy"],
  [[100, 100, 100, 100, 160, 40], ["06-05"], "heavy short"],
  [[100, 100, 40, 220, 100], [], "too far off in sum"],
  [[100, 100, 40, 100, 160], [], "not neighbours"],
  [[100, 100, 40, 160, 40, 100, 100], ["03-04"], "a month in one pair only"],
  [[100, 40, 160], [], "too few months"],
  [[100, null, 40, 160], [], "too few costs"],
])("of the wages %j the months %j belong together: %s", (costs, expected) => {
  const { pairs } = assessPayrollPosting(months(...costs));
  expect(pairs.map(({ shortMonth, heavyMonth }) => `${shortMonth.slice(5)}-${heavyMonth.slice(5)}`)).toEqual(
    expected,
  );
});

test("the typical month leaves out what isn't a cost", () => {
  const { months: assessed, typicalMonthlyCost } = assessPayrollPosting(months(100, 0, -5, 200, null));
  expect(typicalMonthlyCost).toBe(150);
  expect(assessed.map(({ posting }) => posting)).toEqual(["normal", "short", "short", "normal", "normal"]);
  expect(assessPayrollPosting(months(null, 0)).typicalMonthlyCost).toBeNull();
});

test.each([
  [1000, 150, 150, "printed"],
  [1000, 151, 151, "printed"],
  [3, 0.5, 0.5, "printed"],
  [1000, 151.01, 150, "rate"],
  [10, 1.56, 1.5, "rate"],
  [1000, 0, 0, "printed"],
  [-1000, 150, -150, "rate"],
  [-7.5, 9, -1.12, "rate"],
  [8.1, 9, 1.22, "rate"],
])("the VAT of %d, printed as %d, counts as %d", (net, printed, vat, source) => {
  expect(documentVat(net, printed)).toEqual({ vat, source });
});

test("document types and VAT numbers", () => {
  expect([vatDocTypeOf("5"), vatDocTypeOf(2), vatDocTypeOf("toString")]).toEqual([
    { side: "output", sign: -1, group: "sales" },
    { side: "other", sign: 1, group: "other" },
    { side: "other", sign: 1, group: "other" },
  ]);
  expect([" 310122393500003 ", "410122393500003", "31012239350003", " ", null].map(partyVatStatusOf)).toEqual(
    [...["valid", "invalid", "invalid", "none", "none"]],
  );
});
