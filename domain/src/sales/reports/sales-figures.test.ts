/*
 * Checks which location texts the sales filter accepts and how such a text becomes a list of
 * codes.
 */
import { complaints } from "../../testing/complaints.ts";
import { SalesSummaryFilterSchema, salesLocationCodes } from "./sales-figures.ts";

test("a sales filter takes up to fifty location codes", () => {
  const accepts = (location: string) => SalesSummaryFilterSchema.safeParse({ location }).success;
  // Counts from zero: `codes(50)` ends in B49, and `codes(51)` is one code too long.
  const codes = (many: number) => Array.from({ length: many }, (_, index) => `B${index}`).join(",");
  // The outer blanks of " B1,W1 " are trimmed before the pattern is tested.
  expect([" B1,W1 ", codes(50), "x".repeat(32)].every(accepts)).toBe(true);
  expect(["", "B1, W1", "B1,,W1", "x".repeat(33)].some(accepts)).toBe(false);
  expect(complaints(SalesSummaryFilterSchema, { location: codes(51) })).toEqual([
    "location: At most 50 locations at a time",
  ]);
});

test("location codes are listed once, in their first place", () => {
  expect(salesLocationCodes("B1,W1,B1")).toEqual(["B1", "W1"]);
  expect([undefined, null, ""].map(salesLocationCodes)).toEqual([[], [], []]);
});
