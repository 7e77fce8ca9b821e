/*
 * Checks the price suggested for a quote line, the figures shown beside it, and what is hidden
 * from those who may not see costs. The cases start from an item with a list price of 100 and a
 * floor of 93.5, and change what they need.
 */
import {
  halalas,
  type ItemSales,
  maskGuidance,
  priceCheck,
  priceGuidance,
  type PriceGuidanceInput,
} from "./price-guidance.ts";
import { type PriceGuidance, PriceGuidanceSchema } from "./price-records.ts";

type Sold = { last: number; average: number; bills: number };

/**
 * The higher of the two costs counts, so the floor comes from 85: 85 × 1.1 = 93.5.
 */
const guide = (input: Partial<PriceGuidanceInput<Sold>>) =>
  priceGuidance<Sold>({
    cost: 80,
    landedCost: 85,
    listPrice: 100,
    last: null,
    usualDiscount: null,
    others: null,
    sold: null,
    ...input,
  });
const paid = (price: number) => ({ price, date: "2026-01-05" });

// Sources are tried in turn: a last price that reaches the floor, the usual discount, the list
// price, then the floor. A last price of 90 is passed over, and 10% off also gives 90, so the
// floor of 93.5 is suggested. The case with 95% off has no costs, since a floor would hide the
// cap.
test.each([
  ["the last price", { last: paid(95) }, 95, "last"],
  ["the last price at the floor", { last: paid(93.5) }, 93.5, "last"],
  ["the floor for a discount below it", { last: paid(90), usualDiscount: 0.1 }, 93.5, "floor"],
  ["the usual discount", { last: paid(90), usualDiscount: 0.05 }, 95, "discount"],
  ["at most nine tenths off", { cost: null, landedCost: null, usualDiscount: 0.95 }, 10, "discount"],
  ["a last price above a list price below cost", { listPrice: 80, last: paid(85) }, 85, "last"],
  ["the list price", {}, 100, "list"],
  ["the floor without a list price", { listPrice: undefined }, 93.5, "floor"],
  ["nothing without any price", { cost: 0, landedCost: null, listPrice: 0 }, null, null],
] as const)("suggests %s", (_, input, suggested, basis) => {
  expect(guide(input)).toMatchObject({ suggested, basis });
});

test("tells what others paid only when they are enough to stay unknown", () => {
  const others = { low: 1.005, median: 2, high: 3.333, customers: 3 };
  expect(guide({ others }).range).toEqual({ low: 1.01, median: 2, high: 3.33, customers: 3 });
  // Two customers are too few for a range; three are enough.
  expect(guide({ others: { ...others, customers: 2 } }).range).toBeNull();
  expect(guide({ sold: { last: 1.234, average: 2.345, bills: 7 } }).sold).toEqual({
    last: 1.23,
    average: 2.35,
    bills: 7,
  });
});

test("fits a quote line, also for an item never sold", () => {
  const unsold = { cost: 80, landedCost: null, last: null, usualDiscount: null, others: null, sold: null };
  // The type argument is needed because a null `sold` gives nothing to infer from. The annotation
  // checks the type, and parsing checks the values; since it strips unknown keys, equality also
  // shows that there are none.
  const price: PriceGuidance = priceGuidance<ItemSales>(unsold);
  expect(PriceGuidanceSchema.parse(price)).toEqual(price);
});

test("hides the floors, and a suggestion that repeats one, from those who may not see costs", () => {
  // The discounted price of 90 lies below the floor, so the suggestion is the floor itself and
  // would give it away.
  const atFloor = guide({ usualDiscount: 0.1 });
  expect(maskGuidance(atFloor, true)).toBe(atFloor);
  expect(maskGuidance(atFloor, false)).toEqual({
    ...atFloor,
    costFloor: null,
    floor: null,
    suggested: 100,
    basis: "list",
  });
  // Without a list price there is nothing to put in the floor's place, so no suggestion remains.
  expect(maskGuidance(guide({ listPrice: null }), false)).toMatchObject({ suggested: null, basis: null });
  expect(maskGuidance(guide({ last: paid(95) }), false)).toMatchObject({ suggested: 95, basis: "last" });
});

test("a price is checked against the floor with room for floating-point noise", () => {
  // The second price is short of the floor by less than the tolerance of 1e-9.
  expect([93.49, 93.4999999995, 93.5, null].map((price) => priceCheck(price, 93.5))).toEqual([
    "under_floor",
    "ok",
    "ok",
    "unknown",
  ]);
  expect(priceCheck(1, null)).toBe("unknown");
  expect(halalas(1.005)).toBe(1.01);
});
