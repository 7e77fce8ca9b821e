/*
 * Checks how sizes in different units are matched and when one thing may stand in for another. The
 * tables write specs as short text, which a helper turns into the maps that the comparisons take.
 * Null means that the two sides can't be compared this way, false that they contradict each other.
 */
import { type SpecMap } from "../names/specs.ts";
import { compareSpecs, crossSizes, nominalPipeSizes } from "./compare-specs.ts";

/** From «inch:0.5,0.75 pipe:pressure». */
const specs = (text: string): SpecMap =>
  new Map(
    text
      .split(" ")
      .filter(Boolean)
      .map((part) => part.split(":") as [string, string])
      .map(([cls, values]) => [cls, new Set(values.split(","))]),
  );

// Ratios decide: 25 mm is 1.31 times 0.75 inch, within the 1.32 allowed, but 32 mm is 1.68 times.
test.each([
  ["inch:0.5", "len:20", true],
  ["len:20", "inch:0.5", true],
  ["inch:0.5", "len:25", false],
  ["inch:0.75", "len:25", true],
  ["inch:0.75", "len:32", false],
  ["inch:1.5", "len:50", false],
  ["inch:2", "len:50", true],
  ["inch:2", "len:63", true],
  ["inch:0.5,0.75", "len:25", false],
  ["inch:0.5 len:20", "len:25", null],
  ["dims:60x60", "len:600x612", true],
  ["dims:60x60", "len:600x613", false],
  ["len:600x600", "dims:600x600", true],
  ["dims:60x60", "len:600", false],
  ["dims:0x60", "len:0x600", false],
  ["", "len:20", null],
  ["dims:1x2", "inch:2x1.5", false],
  ["inch:2x1", "dims:1x2", true],
  ["inch:1.25x17", "dims:17x32", true],
  ["inch:4x4", "dims:10x10", true],
  ["inch:1", "dims:8x25", null],
])("whether the sizes %p and %p cross: %p", (first, second, expected) => {
  expect(crossSizes(specs(first), specs(second))).toBe(expected);
});

test("one of several inch sizes is enough when they are offered as alternatives", () => {
  expect(nominalPipeSizes(specs("inch:0.5,0.75"), specs("len:25"), true)).toBe(true);
  // Only inches on the first side count as alternatives; here both must fit, and 25 mm is too wide
  // for half an inch.
  expect(nominalPipeSizes(specs("len:25"), specs("inch:0.5,0.75"), true)).toBe(false);
});

// Counts stop at the first class that fails, so an incompatible pair may keep some. Sizes that
// cross still count as two unconfirmed classes.
test.each([
  ["", "", true, 0, 0],
  ["inch:0.5", "len:20", true, 0, 2],
  ["thread:male inch:0.5", "thread:male len:25", false, 0, 0],
  ["thread:male len:20", "len:20", true, 1, 1],
  ["thread:male len:20", "thread:male len:25", false, 1, 0],
  ["pipe:pressure", "material:iron", false, 0, 0],
  ["material:iron", "pipe:pressure", false, 0, 0],
  ["pipe:pressure material:plastic", "material:iron", false, 0, 1],
  ["purpose:للمطبخ", "", false, 0, 0],
  ["", "switch:two_way", true, 0, 1],
])("wanted %p, offered %p: compatible %p", (wanted, offered, compatible, shared, unconfirmed) => {
  expect(compareSpecs(specs(wanted), specs(offered))).toEqual({ compatible, shared, unconfirmed });
});
