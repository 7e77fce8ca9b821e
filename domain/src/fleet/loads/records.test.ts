/*
 * Checks what the size form and the queries accept, through the list of complaints that each input
 * draws.
 */
import { complaints } from "../../testing/complaints.ts";
import { ItemSizeRecordSchema, SizeItemSearchQuerySchema, SizesQuerySchema } from "./records.ts";

const threeSides = "lengthCm: Give all three sides or none";
const weightOrSides = "weightKg: Give a weight or the three sides";

// The rule on weight looks at `lengthCm` alone, so two sides without a length break both rules.
test.each([
  ["a weight", { weightKg: 12 }, []],
  ["three sides", { lengthCm: 30, widthCm: 20, heightCm: 10 }, []],
  ["a weight and two sides", { weightKg: 12, lengthCm: 30, widthCm: 20 }, [threeSides]],
  ["two sides", { widthCm: 20, heightCm: 10, lengthCm: null }, [threeSides, weightOrSides]],
  ["nothing", {}, [weightOrSides]],
])("a size with %s", (_, record, expected) => {
  expect(complaints(ItemSizeRecordSchema, record)).toEqual(expected);
});

// A length of 0 without other sides still draws one complaint: the rule of three sides keeps quiet
// once a field fails.
test.each([
  { weightKg: 5000.01 },
  { weightKg: -1 },
  { weightKg: 1, lengthCm: 0 },
  { weightKg: 1, unitsPerCarton: 2.5 },
  { weightKg: 1, colour: "red" },
])("the size %j is refused", (record) => {
  expect(complaints(ItemSizeRecordSchema, record)).toHaveLength(1);
});

test("queries take their numbers from text", () => {
  expect(ItemSizeRecordSchema.parse({ weightKg: 12, note: "  " })).toEqual({
    source: "measured",
    weightKg: 12,
    note: "",
  });
  expect(SizesQuerySchema.parse({ days: "30" })).toEqual({ days: 30, limit: 50 });
  expect(complaints(SizesQuerySchema, { days: "6", limit: "101" })).toHaveLength(2);
  // Untrimmed, " a " would be long enough; trimmed, it falls short of two characters.
  expect(complaints(SizeItemSearchQuerySchema, { q: " a ", limit: "21" })).toHaveLength(2);
});
