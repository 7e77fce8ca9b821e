/*
 * Checks that plates written in various ways come down to one comparable form or null, and are
 * spaced for display.
 */
import { formatPlate, normalizePlate } from "./plates.ts";

// "0012" gives 12 because the digits pass through `Number`.
test.each([
  ["أ ب ح ١٢٣٤", "ابح1234"],
  ["1234-ابح", "ابح1234"],
  ["\u200fا.ب_ح | 1234\u200f", "ابح1234"],
  ["اب ح 0012", "ابح12"],
  ["ر ۵", "ر5"],
  ["ا 0000", "ا0"],
  ["ي ة 7", "ىه7"],
  ["ج 12", null],
  ["ا ب ح د 12", null],
  ["ا ب 12345", null],
  ["ا ب 12 ح 3", null],
  ["1234", null],
  ["", null],
])("%s is the plate %s", (written, plate) => {
  expect(normalizePlate(written)).toBe(plate);
});

test("a plate is shown with its letters apart", () => {
  expect(["ابح1234", "ر5", "ابح", "12"].map(formatPlate)).toEqual(["ا ب ح 1234", "ر 5", "ا ب ح", "12"]);
});
