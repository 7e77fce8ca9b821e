import { canonicalTokens } from "../names/item-phrase.ts";
import { associations, poissonUpperTail } from "./associations.ts";
import { companionQty, kitNeeds } from "./kits.ts";

const asked = (name: string, qty: number, ways: number | null = null) => ({
  tokens: canonicalTokens(name),
  qty,
  ways,
});

test.each([
  ["a pump alone", [asked("مضخه غطاس", 2)], [["pump_float", 2, [0]]]],
  ["a pump with one float", [asked("عوامه", 1), asked("غطاس", 2)], [["pump_float", 1, [1]]]],
  ["glue beside a set with cleaner", [asked("غراء منظف", 2), asked("غراء", 3)], [["glue_cleaner", 1, [1]]]],
  ["tile glue", [asked("غراء ابيض بلاط", 5)], []],
  [
    "other glue",
    ["tile glue", "لاصق سيراميك", "غراء خشب", "غراء اخشاب", "wood glue", "لاصق بلك", "شريط لاصق"].map(
      (name) => asked(name, 30),
    ),
    [],
  ],
  ["glue for pipes", [asked("PVC solvent cement", 12)], [["glue_cleaner", 12, [0]]]],
  ["recessed lamps", [asked("سبوت غاطس", 20), asked("كشاف غاطس", 1), asked("كشافات غاطسة", 5)], []],
  ["wash basins", [asked("حوض غسيل", 1), asked("احواض غسيل", 3)], []],
  ["boards", [asked("طبلون", 2, 12), asked("لوحه", 1), asked("بريكر", 4)], [["board_breakers", 20, [0, 1]]]],
  ["rubber rings", [asked("ربر", 450)], [["rubber_lubricant", 3, [0]]]],
  ["rubber rings with any grease", [asked("ربر", 450), asked("شحم", 0)], []],
])("%s: what is missing", (_, lines, needs) => {
  expect(kitNeeds(lines).map(({ rule, qty, from }) => [rule, qty, from])).toEqual(needs);
});

test.each([
  [0, 5, 1],
  [3, 0, 0],
  [1, 1, 1 - Math.exp(-1)],
  [6, 1, 0.000594],
  [3, 800, 1],
])("a count of at least %p with the mean %p has the probability %p", (count, mean, probability) => {
  expect(poissonUpperTail(count, mean)).toBeCloseTo(probability, 6);
});

test("only pairs bought together beyond chance stay, the surest first", () => {
  const pair = { y: "b", invoices: 1000, invoicesX: 20, invoicesY: 50, both: 6, name: "stays" };
  const found = associations([
    pair,
    { ...pair, y: "B1" },
    { ...pair, y: "a1" },
    { ...pair, y: "surer", both: 8 },
    { ...pair, y: "rare", both: 2 },
    { ...pair, y: "everywhere", invoicesY: 900 },
    { ...pair, y: "never sold", invoicesY: 0 },
  ]);
  expect(found.map(({ y }) => y)).toEqual(["surer", "a1", "b", "B1"]);
  expect(found[2]).toMatchObject({ confidence: 0.3, lift: 6, name: "stays" });
  expect(found[2]!.pValue).toBeCloseTo(0.000594, 6);
});

test("a companion comes at least once, and not once more for a rounding error", () => {
  expect([companionQty(null, 2), companionQty(0, 2), companionQty(0.1, 0.5)]).toEqual([1, 1, 1]);
  expect([companionQty(3, 0.5), companionQty(10, 1.1)]).toEqual([2, 11]);
});
