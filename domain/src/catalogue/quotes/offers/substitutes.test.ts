import {
  offerPrice,
  rankSubstitutes,
  scoreSubstitute,
  type SubstituteCandidate,
  urgency,
  idleMonths,
} from "./substitutes.ts";

const wanted = {
  itemCode: "W",
  nameAr: "كوع 4 بوصه",
  nameEn: null,
  category: "صرف",
  unit: "حبة",
  price: 100,
};
const overstock: SubstituteCandidate = {
  ...wanted,
  itemCode: "S",
  price: 120,
  cost: 90,
  available: 10,
  kind: "overstock",
  lastSaleMonth: null,
};
/**
 * Asks for 4 pieces as of March 2026 unless a case says otherwise. The candidate starts from the
 * original `wanted`, so a change to `item` alone makes the two differ.
 */
const score = (candidate: Partial<SubstituteCandidate>, item: Partial<typeof wanted> = {}, qty = 4) =>
  scoreSubstitute({ ...wanted, ...item }, { ...overstock, ...candidate }, qty, "2026-03");

test("an equal item is offered at the wanted price", () => {
  // The price ratio of 1.2 costs confidence: 1 - 0.5 × log2(1.2) = 0.8685. The expected value is
  // taken before rounding: 0.8685 × 4 × 100 gives 347.39, where 0.87 would give 348.
  expect(score({})).toEqual({
    candidate: overstock,
    listPrice: 120,
    offerPrice: 100,
    sellQty: 4,
    confidence: 0.87,
    expectedValue: 347.39,
    reasons: ["same_specs", "same_price", "discounted"],
  });
});

test("whatever makes a substitute doubtful lowers its confidence and is told", () => {
  const dead = { price: 150, cost: 110, available: 2, kind: "dead", lastSaleMonth: "2025-03" } as const;
  // The cost lifts the offer from 100 to 110, and only 2 of the 4 pieces are there. Twelve idle
  // months weigh 1.5, so the unrounded confidence of 0.1235 gives 0.1235 × 1.5 × 2 × 110 = 40.76.
  expect(score({ ...dead, nameAr: "كوع كوع كوع رخام" })).toMatchObject({
    offerPrice: 110,
    sellQty: 2,
    confidence: 0.12,
    expectedValue: 40.76,
    reasons: ["specs_unconfirmed", "pricier", "discounted", "partial"],
  });
  expect(score({ nameAr: "كوع 4 بوصه اسود" }, { nameAr: "كوع 4 بوصه ابيض" })?.reasons).toContain(
    "other_color",
  );
});

// Each row holds a title, the candidate's changes and the wanted item's. The rows up to the unit
// fail before any name is read; the later ones pass that check and fail on what their names tell.
test.each([
  ["is the wanted item itself", { itemCode: "W" }, {}],
  ["isn't in stock", { available: 0 }, {}],
  ["has no price", { price: null }, {}],
  ["costs more than twice as much", { price: 201 }, {}],
  ["is of another category", { category: "كهرباء" }, {}],
  ["can't be told to be of the same category", { category: null }, { category: " - " }],
  ["is sold by another unit", { unit: "متر" }, {}],
  ["has another size", { nameAr: "كوع 3 بوصه" }, {}],
  ["has another size without a unit", { nameAr: "كوع 1" }, { nameAr: "كوع 1/2" }],
  ["has another number of poles", { nameAr: "MCB 1P" }, { nameAr: "MCB 2P" }],
  ["has another number of poles, written apart", { nameAr: "MCB 1 P" }, { nameAr: "MCB 2P" }],
  ["cools less", { nameAr: "مكيف 18000وحدة" }, { nameAr: "مكيف 24000 وحدة" }],
  ["is of another size by number", { nameAr: "كوع مقاس 1" }, { nameAr: "كوع مقاس 1/2" }],
  ["has another angle", { nameAr: "كوع 45° 4 بوصه" }, { nameAr: "كوع 4 بوصه 90 درجه" }],
  [
    "has another angle in its English name",
    { nameAr: "كوع 4 inch", nameEn: "Elbow 45 4 inch" },
    { nameAr: "كوع 4 inch", nameEn: "Elbow 90 4 inch" },
  ],
  ["is another thing", { nameAr: "محبس 4 بوصه" }, {}],
  [
    "only shares the beginning of its English name",
    { nameAr: "برغي خشب", nameEn: "Wood Screw" },
    { nameAr: "غراء خشب", nameEn: "Wood Glue" },
  ],
])("no substitute %s", (_, candidate, item) => {
  // The cast is needed because `wanted` infers `nameEn` as null, while some rows give it a text.
  expect(score(candidate, item as Partial<typeof wanted>)).toBeNull();
});

// A number rules a candidate out only when both names tell one of the same sort. 6 and 6.0 are
// equal, and the 40 and 90 of the last row aren't held against each other.
test.each([
  ["MCB 2P", "MCB 2P 6KA"],
  ["MCB 2P 6KA", "MCB 2P 6.0KA"],
  ["MCB 2P", "MCB 6KA"],
  ["كوع ضغط 40", "كوع 90"],
])("for %p %p can stand in: a number that only one has tells nothing", (nameAr, other) => {
  expect(score({ nameAr: other }, { nameAr })).not.toBeNull();
});

test("a price at either limit, another spelling and a missing unit pass", () => {
  // Twice the price is still allowed, but log2(2) = 1 halves the confidence.
  expect(score({ price: 200 })?.confidence).toBe(0.5);
  expect(score({ price: 50, cost: null })?.reasons).toEqual(["same_specs", "cheaper"]);
  expect(score({ category: "صَرف", unit: "حبه" })).not.toBeNull();
  // A missing unit is no obstacle, whereas a missing category is.
  expect(score({ unit: null })).not.toBeNull();
});

test("without a wanted price nothing is compared with it", () => {
  // A price of 0 counts as unknown: the offer stays at the list price, and none of the reasons
  // that compare prices holds.
  expect(score({}, { price: 0 })).toMatchObject({ offerPrice: 120, confidence: 1, reasons: ["same_specs"] });
  // With no quantity asked for, the confidence is 0, which is below the minimum.
  expect(score({}, {}, 0)).toBeNull();
});

test("only the cost lifts an offer above the wanted price", () => {
  expect(offerPrice(120, 90, 100)).toBe(100);
  // A cost is rounded up, so 10.001 becomes 10.01 and the offer never falls below it; a whole 10
  // stays 10.
  expect(offerPrice(120, 10.001, 5)).toBe(10.01);
  expect(offerPrice(120, 10, 5)).toBe(10);
  expect(offerPrice(1.005, null, null)).toBe(1.01);
});

test("dead stock counts more the longer it lies", () => {
  // The day is cut off, a sale after the anchor month counts as 0, and no sale at all counts as
  // the cap of 24.
  expect([
    idleMonths("2025-11", "2026-03"),
    idleMonths("2025-11-30", "2026-03"),
    idleMonths("2026-05", "2026-03"),
    idleMonths(null, "2026-03"),
  ]).toEqual([4, 4, 0, 24]);
  // Twelve of 24 months add a half; 40 are capped at 24. Overstock ignores idle time.
  expect([urgency("dead", 0), urgency("dead", 12), urgency("dead", 40), urgency("overstock", 40)]).toEqual([
    1, 1.5, 2, 1,
  ]);
});

test("the best come first, equal ones by code as people order them", () => {
  const candidates = ["B1", "a1", "S2"].map((itemCode) => ({ ...overstock, itemCode }));
  // At the wanted price its confidence is 1 and its value 400, against 347.39 for the others,
  // which tie.
  const best = { ...overstock, itemCode: "Z", price: 100 };
  const itself = { ...overstock, itemCode: "W" };
  const codes = (limit?: number) =>
    rankSubstitutes(wanted, [...candidates, itself, best], 4, "2026-03", limit).map(
      ({ candidate }) => candidate.itemCode,
    );
  expect(codes()).toEqual(["Z", "a1", "B1", "S2"]);
  // The limit applies after sorting, so the best is kept although it came last.
  expect(codes(1)).toEqual(["Z"]);
});
