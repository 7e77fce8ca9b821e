import {
  blankShopQuestions,
  isShopNumber,
  looksLikeANumber,
  savedVisitOutcomeCode,
  shopNumber,
} from "./visit-vocabulary.ts";

test("a shop number is P- and at least four digits", () => {
  expect([7, 420, 12345].map(shopNumber)).toEqual(["P-0007", "P-0420", "P-12345"]);
  for (const sequence of [0, -3, 1.5, NaN]) {
    expect(() => shopNumber(sequence)).toThrow(`Not a shop sequence value: ${sequence}`);
  }
  expect(["P-0007", "P-12345"].every(isShopNumber)).toBe(true);
  expect(["P-007", "p-0007", "P-0007 ", "P-0007\n", "P-٠٠٠٧"].some(isShopNumber)).toBe(false);
});

test("only visits recorded in the app keep an outcome code, and only a known one", () => {
  expect(savedVisitOutcomeCode("app", "order")).toBe("order");
  expect(savedVisitOutcomeCode("app", "constructor")).toBeNull();
  expect(savedVisitOutcomeCode("app", null)).toBeNull();
  expect(savedVisitOutcomeCode("import", "order")).toBeNull();
});

test("a document number is one short word in any script", () => {
  expect(["INV/2026-17", "12.5", "عرض-٤٢", "x".repeat(40)].every(looksLikeANumber)).toBe(true);
  expect(["", "INV 17", "x".repeat(41)].some(looksLikeANumber)).toBe(false);
});

test("a visit asks only what is not yet known of a shop", () => {
  expect(blankShopQuestions({ sells: "plumbing", branches: null })).toEqual(["branches", "rating"]);
  expect(blankShopQuestions({ sells: "both", branches: 1, rating: 5 })).toEqual([]);
  expect(blankShopQuestions()).toEqual(["sells", "branches", "rating"]);
});
