/*
 * Pins how payment labels map to refund ways, and how loosely shaped refusal details become typed
 * rules and then sentences.
 */
import { paidByLabel, type ReturnRule, returnRulesOf, returnRuleText } from "./return-rules.ts";

// The order of the patterns decides: "Credit card" is a transfer because card is tried before
// credit. Cash counts only at the start of a label, so "petty cash" gives null.
test.each([
  ["Cash", "cash"],
  ["نقدي - مدى", "cash"],
  ["Mixed cash", null],
  ["مدى", "transfer"],
  ["Credit card", "transfer"],
  ["آجل", "account"],
  ["بيع اجل", "account"],
  ["عاجل", null],
  ["من حساب العميل", "account"],
  ["petty cash", null],
  [" ", null],
  [null, null],
])("the label %p says %p", (label, way) => {
  expect(paidByLabel(label)).toBe(way);
});

test("broken rules are read from whatever a refusal carries, and told in words", () => {
  // Four of the six entries survive: the unknown code and line number 0 are dropped one by one,
  // without losing the rest.
  const rules = returnRulesOf({
    rules: [
      { code: "over_left", lineNo: 2, onyxReturned: "3.000", more: true },
      { code: "over_left", lineNo: 3, onyxReturned: null },
      { code: "too_old", days: 40, limit: 30 },
      { code: "refund_way", method: "cash", paidAs: "transfer" },
      { code: "constructor" },
      { code: "on_delivery_request", lineNo: 0 },
    ],
  });
  expect(rules[0]).toEqual({ code: "over_left", lineNo: 2, onyxReturned: "3.000" });
  expect(rules.map(returnRuleText)).toEqual([
    "line 2: more than was sold less the 3.000 ONYX took back",
    "line 3: more than was sold",
    "the invoice is 40 days old",
    "refund by cash: the ONYX invoice was paid transfer",
  ]);
  expect([null, [], "rules", { rules: "all" }].flatMap(returnRulesOf)).toEqual([]);
  // Every plain object inherits `constructor`, so a lookup without the own-key check would find a
  // function here.
  expect(returnRuleText({ code: "constructor" } as unknown as ReturnRule)).toBeUndefined();
});
