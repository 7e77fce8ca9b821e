/*
 * Pins the figures of both ordering rules, the policy and the one-month rule, along with the two
 * helpers that feed the policy. The policy cases share one base item, and each changes only what
 * it is about. `toMatchObject` compares just the listed fields, so a case stays silent on the rest
 * of the result.
 */
import { forecastSigma, orderUpTo, type OrderUpToInput, serviceLevelFor, todayRule } from "./order-up-to.ts";

const item: OrderUpToInput = {
  monthly: 30,
  leadTimeDays: 7,
  reviewDays: 30,
  serviceLevel: 0.95,
  sigma: 10,
  minimum: 5,
  available: 20,
  onOrder: 10,
};

// In the base case the cover is 37 / 30 months, so the safety stock is 1.6449 * 10 * √1.2333 =
// 18.268. The target of 55.268 less 20 in stock and 10 on order leaves 25.268, hence 26 units.
test.each<[string, Partial<OrderUpToInput>, object]>([
  [
    "orders up to the demand and a safety stock",
    {},
    {
      coverMonths: 1.233,
      cycleQty: 37,
      safetyQty: 18.268,
      buffer: "safety",
      target: 55.268,
      suggestedQty: 26,
    },
  ],
  [
    "never keeps more safety stock than two months of demand",
    { sigma: 100 },
    { safetyQty: 60, safetyCapped: true, target: 97, suggestedQty: 67 },
  ],
  [
    "keeps the minimum where nothing is known of the error",
    { sigma: null },
    { safetyQty: 0, buffer: "minimum" },
  ],
  ["keeps the minimum without a service level", { serviceLevel: null }, { safetyQty: 0, buffer: "minimum" }],
  [
    "keeps no safety stock of what nobody buys",
    { monthly: -3, minimum: 0 },
    { safetyQty: 0, safetyCapped: false, buffer: "none", target: 0, suggestedQty: 0 },
  ],
  [
    "buys no unit for what floating point leaves behind",
    { monthly: 10.0000000001, leadTimeDays: 0, sigma: null, minimum: 0, available: 0, onOrder: -4 },
    { suggestedQty: 10 },
  ],
])("the policy %s", (_, change, result) => {
  expect(orderUpTo({ ...item, ...change })).toMatchObject(result);
});

// Case one counts 10000 + 6000 - 13500 - 3000 = -500 thirds of a thousandth, so nothing is
// ordered. In the last, a shortage of 0.0004 is real, not a floating-point trace, and still costs
// a whole unit.
test.each([
  [[10 / 3, 2, 4.5, 1], { suggestedQty: 0, target: 5.333, buffer: "minimum" }],
  [[10, -4, 2.5], { suggestedQty: 8, target: 10, buffer: "none" }],
  [[0, 1.1, 1.1], { suggestedQty: 0 }],
  [[5, 0.0004, 5], { suggestedQty: 1 }],
] as const)("the one-month rule of %j gives %j", ([monthly, minimum, available, onOrder = 0], result) => {
  expect(todayRule(monthly, minimum, available, onOrder)).toMatchObject(result);
});

test("a forecast's error grows with the forecast; without a measured error there is none", () => {
  expect(forecastSigma(0.4, 12.5)).toBe(6.25);
  expect([forecastSigma(null, 5), forecastSigma(undefined, 5), forecastSigma(Infinity, 5)]).toEqual([
    null,
    null,
    null,
  ]);
});

test("what is not stocked has no service level", () => {
  const levels = { A: 0.95, B: 0.9, C: 0.8 } as const;
  expect([serviceLevelFor("B", levels), serviceLevelFor("D", levels), serviceLevelFor(null, levels)]).toEqual(
    [0.9, null, null],
  );
});
