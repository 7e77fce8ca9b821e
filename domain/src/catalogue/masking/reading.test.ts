import { cleanReading } from "./reading.ts";

const item = {
  line: 1,
  group: null,
  qty: 5,
  unit: "pc",
  item: "كوع",
  confidence: "high",
  note: null,
  question: null,
};
const itemOf = (change: object) => cleanReading({ items: [{ ...item, ...change }] })?.items[0];

test("an answer without a list of items is no reading, one with an empty list is", () => {
  const answers = [null, undefined, "x", [], {}, { items: "x" }, { items: [] }];
  expect(answers.map(cleanReading)).toEqual([
    ...Array.from({ length: 6 }, () => null),
    { items: [], skipped: [], questions: [] },
  ]);
});

test.each<[object, object]>([
  [{ line: "3" }, { line: 3 }],
  [{ qty: 1_000_000 }, { qty: 1_000_000 }],
  [{ qty: 1_000_001 }, { qty: null }],
  [{ qty: "5" }, { qty: null }],
  [{ qty: NaN }, { qty: null }],
  [{ unit: "pcs" }, { unit: null }],
  [{ unit: "constructor" }, { unit: null }],
  [{ confidence: "certain" }, { confidence: "low" }],
  [{ group: " a \n b " }, { group: "a b" }],
  [{ question: "x".repeat(350) }, { question: "x".repeat(300) }],
  [{ item: `${"x".repeat(199)}😀` }, { item: "x".repeat(199) }],
])("an item read with %j has %j", (change, expected) => {
  expect(itemOf(change)).toEqual({ ...item, ...expected });
});

test.each([0, 2.5, 1e300, "", "x", true, null, undefined])("an item of the line %p is dropped", (line) => {
  expect(itemOf({ line })).toBeUndefined();
});

test("what is dropped takes no place", () => {
  const reading = cleanReading({
    items: [null, 5, { ...item, item: " " }, ...Array.from({ length: 150 }, () => item)],
    skipped: [null, ...Array.from({ length: 250 }, (_, place) => ({ line: place + 1, kind: "joke" }))],
    questions: [" ", 5, ...Array.from({ length: 12 }, (_, place) => `${place}?`)],
  });
  expect(reading?.items).toHaveLength(100);
  expect(reading?.skipped).toHaveLength(200);
  expect(reading?.skipped[0]).toEqual({ line: 1, kind: "other" });
  expect(reading?.questions).toEqual(Array.from({ length: 10 }, (_, place) => `${place}?`));
});
