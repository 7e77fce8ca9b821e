import { ItemSizeSchema } from "./records.ts";
import { sellingUnitOf } from "./selling-unit.ts";
import { estimateItemSize, itemSimilarityKey, type SizeEstimateOptions } from "./size-estimate.ts";
import { sallaDefaultWeights, similarSizes } from "./size-evidence.ts";

test.each([
  [null, "piece"],
  ["لتر", "piece"],
  ["م٢", "m2"],
  ["M²", "m2"],
  ["متر مربع", "m2"],
  ["متر", "m"],
  ["لفة", "roll"],
  ["كيس 50", "bag"],
  ["جالون", "bucket"],
  ["(طن)", "ton"],
])("goods by the «%s» are sold by the %s", (written, unit) => {
  expect(sellingUnitOf(written)).toBe(unit);
});

const pipe = "ماسورة 4 بوصة 6 متر";
const angle = "زاوية حديد 6 متر";

test.each([
  [pipe, "متر", 2.53, [100, 12, 12], 0.0144, 600],
  [angle, "طن", 1000, [600, 77.2, 77.2], 3.571429, 600],
  ["خرطوم 30 متر", "متر", 0.12, [16.1, 16.1, 3.9], 0.001, 50],
  ["سلك", "كيلو", 1, [21.5, 21.5, 7.4], 0.003387, 35],
  ["بلاط 60*60", "م2", 22, [62, 62, 4.2], 0.016017, 62],
  ["بلاط 60*60", "متر", 22, [62, 62, 4.2], 0.016017, 62],
  ["بلاط 60*60", "حبة", 7.92, [62, 62, 1.5], 0.005766, 62],
  ["بلاط 60*60", "درزن", 95.04, [62, 62, 18], 0.069192, 62],
  ["خلاط", "درزن", 19.2, [68.7, 45.8, 22.9], 0.072, 68.7],
  ["اسمنت", "طن", 1000, [198.2, 122.1, 48.9], 1.1826, 198.2],
])("«%s» by the «%s» weighs %d kg", (nameAr, unit, weightKg, sides, volumeM3, longestCm) => {
  const size = estimateItemSize({ itemCode: "1", nameAr, unit });
  expect(size).toMatchObject({ weightKg, volumeM3, longestCm });
  expect([size.lengthCm, size.widthCm, size.heightCm]).toEqual(sides);
});

const nothing = { weightKg: null, lengthCm: null, widthCm: null, heightCm: null };
const recorded = {
  ...nothing,
  source: "supplier",
  unitsPerCarton: null,
  fragile: null,
  stackable: null,
} as const;
const similar = { weightKg: 4, lengthCm: 30, widthCm: 20, heightCm: 10, count: 3 };

test.each<[string, SizeEstimateOptions, object]>([
  [
    "a recorded weight comes before the store's, while the sides stay the rule's",
    { recorded: { ...recorded, weightKg: 3, fragile: false }, sallaWeightKg: 5 },
    {
      weightKg: 3,
      weightSource: "supplier",
      weightConfidence: "high",
      dimsSource: "type_rule",
      fragile: false,
    },
  ],
  [
    "recorded sides need no reasons",
    { recorded: { ...recorded, weightKg: 3, lengthCm: 10, widthCm: 30, heightCm: 20 }, similar },
    { lengthCm: 30, heightCm: 10, longestCm: 30, volumeM3: 0.006, confidence: "high", basis: [] },
  ],
  [
    "two recorded sides are none",
    { recorded: { ...recorded, lengthCm: 10, widthCm: 30 } },
    { lengthCm: 600, dimsSource: "type_rule", confidence: "medium" },
  ],
  [
    "the store's weight comes before that of similar items, which still travel at full length",
    { sallaWeightKg: 5, similar },
    { weightKg: 5, weightSource: "salla", lengthCm: 30, dimsSource: "similar", longestCm: 600, basis: [] },
  ],
  ["a store's weight of tons is a mistake", { sallaWeightKg: 2001 }, { weightSource: "type_rule" }],
  ["a group of none tells nothing", { similar: { ...similar, count: 0 } }, { weightSource: "type_rule" }],
])("%s", (_, options, expected) => {
  const size = estimateItemSize({ itemCode: "1", nameAr: pipe, unit: "حبة" }, options);
  expect(size).toMatchObject(expected);
  expect(ItemSizeSchema.parse(size)).toEqual(size);
});

test("the store's weight is not that of a metre", () => {
  expect(estimateItemSize({ itemCode: "1", nameAr: pipe, unit: "م" }, { sallaWeightKg: 5 }).weightKg).toBe(
    2.53,
  );
});

test("similar items lend each other their medians", () => {
  const key = itemSimilarityKey({ itemCode: "1", nameAr: pipe, unit: "متر" });
  expect(key).toBe("pipe;inch:4;len:6000;unit:m");
  const sizes = [
    { weightKg: 2, lengthCm: 10, widthCm: 50, heightCm: 5 },
    { weightKg: 4, lengthCm: 40, widthCm: 20, heightCm: 8 },
    { weightKg: null, lengthCm: 40 },
    { weightKg: 10 },
  ];
  const rows = [...sizes.map((size) => ({ key, size })), { key: "other", size: {} }, { key: null, size: {} }];
  expect([...similarSizes(rows)]).toEqual([
    [key, { weightKg: 4, lengthCm: 45, widthCm: 15, heightCm: 6.5, count: 4 }],
    ["other", { ...nothing, count: 1 }],
  ]);
});

test("a weight that the store gives a quarter of its items is only its default", () => {
  const others = Array.from({ length: 15 }, (_, index) => index + 2);
  const ones = [1, 1, 1, 1, 1];
  expect(sallaDefaultWeights([...ones, ...others, 0, NaN])).toEqual(new Set([1]));
  expect(sallaDefaultWeights([...ones, ...others, 99])).toEqual(new Set());
  expect(sallaDefaultWeights([1, 1, 1, 1])).toEqual(new Set());
});
