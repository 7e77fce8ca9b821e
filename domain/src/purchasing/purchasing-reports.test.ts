/*
 * Checks the date order, number steps and unknown keys that the schemas around suppliers refuse,
 * and how the unsold filter reads its text.
 */
import { complaints } from "../testing/complaints.ts";
import { UnsoldMonthsSchema } from "./item-health.ts";
import { SupplierPurchasesSchema } from "./purchase-reports.ts";
import { SupplierLedgerQuerySchema } from "./supplier-ledger.ts";
import { SupplierRebateInputSchema, SupplierRebateTermSchema } from "./supplier-rebates.ts";

/**
 * Valid as it stands, so each case below fails only through its own change. It starts and ends on
 * the same day, which shows that a term of one day is allowed.
 */
const rebate = {
  label: " Yearly target ",
  percent: 12.5,
  cadence: "annual",
  position: 1,
  effectiveFrom: "2026-01-01",
  effectiveTo: "2026-01-01",
  note: "",
};
const endFirst = "End date must be on or after start date";

test.each([
  [{}, []],
  [{ effectiveTo: null, percent: 50 }, []],
  [{ effectiveTo: "2025-12-31" }, [`effectiveTo: ${endFirst}`]],
  [{ percent: 50.01 }, ["percent: Too big: expected number to be <=50"]],
  [{ percent: 12.505 }, ["percent: Invalid number: must be a multiple of 0.01"]],
  [{ id: 1 }, [': Unrecognized key: "id"']],
])("a rebate with %j is answered with %j", (change, answer) => {
  expect(complaints(SupplierRebateInputSchema, { ...rebate, ...change })).toEqual(answer);
});

// The order of dates is checked on input only. If reading checked it too, one such stored row
// could no longer be opened.
test("a stored rebate opens even if it ends before it starts", () => {
  const stored = {
    ...rebate,
    effectiveTo: "2025-12-31",
    id: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10",
    setBy: "Sami",
    setAt: "2026-01-01T08:00Z",
  };
  expect(complaints(SupplierRebateTermSchema, stored)).toEqual([]);
});

test("a ledger may span a single day, but not end before it starts", () => {
  const span = (from: string, to: string) => complaints(SupplierLedgerQuerySchema, { from, to });
  expect(span("2026-03-01", "2026-03-01")).toEqual([]);
  expect(span("2026-03-02", "2026-03-01")).toEqual([`to: ${endFirst}`]);
});

test("a supplier without purchases has nothing but that to say", () => {
  // The `from` given here is dropped, since the unavailable variant knows no other field than the
  // flag.
  expect(SupplierPurchasesSchema.parse({ available: false, from: "2026-01-01" })).toEqual({
    available: false,
  });
  // With the flag true, the missing fields are each reported, hence more than one complaint.
  expect(complaints(SupplierPurchasesSchema, { available: true }).length).toBeGreaterThan(1);
});

test.each([
  ["12", true, 12],
  ["9", false, "unsold must be 3, 6 or 12"],
  ["", false, "unsold must be 3, 6 or 12"],
  ["x", false, "Invalid input: expected number"],
])("the unsold filter reads %j", (text, success, outcome) => {
  const result = UnsoldMonthsSchema.safeParse(text);
  // A failed parse has no data, so the first message takes its place and one column can hold
  // either outcome.
  expect([result.success, result.data ?? result.error?.issues[0]?.message]).toEqual([success, outcome]);
});
