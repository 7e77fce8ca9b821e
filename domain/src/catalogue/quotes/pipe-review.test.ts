/*
 * Checks what a review of a plumbing quote reports, and what it leaves unsaid. The helper turns
 * short rows into full ones that raise no finding by default: 10 asked for, 10 available, sold by
 * the piece. Findings name rows by their position from 1.
 */
import { pipeSystemOf, reviewHasFindings, reviewQuote } from "./pipe-review.ts";

/** Rows numbered from 1, each with a code of its own. */
const review = (...rows: { name: string; itemCode?: string | null; unit?: string; available?: number }[]) =>
  reviewQuote(
    rows.map(({ name, itemCode = name, unit = "حبه", available = 10 }, at) => ({
      row: at + 1,
      itemCode,
      nameAr: name,
      nameEn: null,
      unit,
      qty: 10,
      available,
    })),
  );
/**
 * A review always has all five lists, so comparing with this also proves that no other finding
 * slipped in.
 */
const NOTHING = { pipesByMetre: [], brands: [], fittingsWithoutPipe: [], repeated: [], unavailable: [] };

test("fittings need a pipe of their system, once any pipe's system is known", () => {
  const ppr = { name: "ماسوره حراري 20 مم" };
  const elbow = { name: "كوع ضغط 4 بوصه" };
  expect(review(ppr, elbow).fittingsWithoutPipe).toEqual([{ system: "upvc", rows: [2] }]);
  expect(review(ppr, elbow, { name: "pipe UPVC" })).toEqual(NOTHING);
  // The pipe's name tells no system, so the elbow can't be said to lack one.
  expect(review({ name: "ماسوره" }, elbow)).toEqual(NOTHING);
  // The name holds words of two systems; the one listed first in `PIPE_SYSTEMS` wins.
  expect(pipeSystemOf({ nameAr: "كوع ضغط حراري", nameEn: null })).toBe("ppr");
});

test("brands are told when pipes and fittings have more than one", () => {
  // Both spellings of the first brand fall into one group. Glue is neither pipe nor fitting, so
  // its brand doesn't count.
  const rows = [
    { name: "ماسوره نبرو" },
    { name: "كوع المنى" },
    { name: "تيه Nepro" },
    { name: "غراء كوزمو" },
  ];
  expect(review(...rows).brands).toEqual([
    { brand: "نبرو", rows: [1, 3] },
    { brand: "المنى", rows: [2] },
  ]);
  expect(review({ name: "ماسوره نبرو" }, { name: "غراء كوزمو" })).toEqual(NOTHING);
});

test("pipes by the metre, repeated items and missing stock are found", () => {
  // The first name holds a pipe word and a fitting word, and counts as a pipe. Wire by the metre
  // is no finding, and rows without a code are never repeats of each other.
  const found = review(
    { name: "ماسوره وصله", unit: "م" },
    { name: "سلك", unit: "متر", itemCode: "A" },
    { name: "سلك", available: 9, itemCode: "A" },
    { name: "بلاط", itemCode: null },
    { name: "بلاط", itemCode: null },
  );
  expect(found).toEqual({
    ...NOTHING,
    pipesByMetre: [1],
    repeated: [{ itemCode: "A", rows: [2, 3] }],
    unavailable: [3],
  });
  expect([reviewHasFindings(found), reviewHasFindings(NOTHING)]).toEqual([true, false]);
});
