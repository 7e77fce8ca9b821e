/*
 * Pins the size estimate from the written unit to the final record. Two tables check how units are
 * read and what the rules alone give for a name and a unit; later tests add recorded, store and
 * similar figures to see which wins. The last ones check the evidence itself: the key that groups
 * items, the medians of a group and the store weights that count as mere defaults. The figures are
 * exact after rounding, so a changed density or usual size in a rule shows up here.
 */
import { ItemSizeSchema } from "./records.ts";
import { sellingUnitOf } from "./selling-unit.ts";
import { estimateItemSize, itemSimilarityKey, type SizeEstimateOptions } from "./size-estimate.ts";
import { sallaDefaultWeights, similarSizes } from "./size-evidence.ts";

// No unit, an unknown one and the cubic metre all fall back to the piece. Case, brackets and a
// number behind the unit make no difference.
test.each([
  [null, "piece"],
  ["لتر", "piece"],
  ["م٢", "m2"],
  ["M²", "m2"],
  ["متر مربع", "m2"],
  ["متر مكعب", "piece"],
  ["M³", "piece"],
  ["Tons", "ton"],
  ["متر", "m"],
  ["مط", "m"],
  ["lm", "m"],
  ["ctns", "carton"],
  ["لفة", "roll"],
  ["كيس 50", "bag"],
  ["جالون", "bucket"],
  ["(طن)", "ton"],
])("goods by the «%s» are sold by the %s", (written, unit) => {
  expect(sellingUnitOf(written)).toBe(unit);
});

/**
 * Later tests use this pipe too: its 6 metres are the 600 cm and the `len:6000` they expect.
 */
const pipe = "ماسورة 4 بوصة 6 متر";
const angle = "زاوية حديد 6 متر";

// Name, unit, kg, sides in cm, m³ and longest side in cm. Rows for the same goods check each
// other: tiles weigh 22 kg per m², so one of 60 × 60 cm weighs 0.36 × 22 = 7.92 kg and a dozen
// 95.04. The drum of bitumen follows `bucketFacts`: 1.3 × 200 + 0.04 × 200 = 268 kg. The longest
// side may exceed the other three, since a metre of pipe still travels as a pipe of 6 metres.
test.each([
  [pipe, "متر", 2.53, [100, 12, 12], 0.0144, 600],
  ["صاج 2 مم", "طن", 1000, [244, 122, 21.4], 0.636885, 244],
  ["سلم", "درزن", 129.6, [210, 173.2, 41.6], 1.512, 210],
  [angle, "طن", 1000, [600, 40.8, 40.8], 1, 600],
  ["خرطوم 30 متر", "متر", 0.12, [16.1, 16.1, 3.9], 0.001, 50],
  ["سلك", "كيلو", 1, [21.5, 21.5, 7.4], 0.003387, 35],
  ["بلاط 60*60", "م2", 22, [62, 62, 4.2], 0.016017, 62],
  ["بلاط 60*60", "متر", 22, [62, 62, 4.2], 0.016017, 62],
  ["بلاط 60*60", "حبة", 7.92, [62, 62, 1.5], 0.005766, 62],
  ["بلاط 60*60", "درزن", 95.04, [62, 62, 18], 0.069192, 62],
  ["خلاط", "درزن", 19.2, [68.7, 45.8, 22.9], 0.072, 68.7],
  ["رمل", "م3", 1600, [100, 100, 100], 1, 100],
  ["رمل أبيض", "متر", 1600, [100, 100, 100], 1, 100],
  ["نايلون خرسانة", "متر", 0.5, [54.3, 5.4, 5.4], 0.0016, 200],
  ["رمل", "قلاب", 25600, [500, 240, 133], 15.96, 500],
  ["اسمنت", "طبلية", 2000, [130, 120, 110], 1.716, 130],
  ["اسمنت", "بالتة", 2000, [130, 120, 110], 1.716, 130],
  ["كربونات كالسيوم 25 كجم", "طبلية", 2000, [130, 120, 110], 1.716, 130],
  ["حديد 3 مم", "لوح", 70.1, [244, 122, 1], 0.029768, 244],
  ["لوح رخام", "م2", 54, [169.6, 84.8, 1.4], 0.02, 244],
  ["بيتومين بارد", "برميل", 268, [72, 62, 62], 0.276768, 72],
  ["مانع رطوبة", "سطل", 24.12, [32, 28, 28], 0.025088, 32],
  ["حديد تسليح 16 مم", "ربطة", 2000, [600, 25, 25], 0.375, 600],
  ["خشب 2×4", "متر مكعب", 516, [400, 50, 50], 1, 400],
  ["بلوك", "ألف", 16960, [400, 200, 200], 16, 400],
  ["بلوك", "م2", 212, [92.8, 46.4, 46.4], 0.2, 92.8],
  ["جبس بورد 60×60", "م2", 9.42, [84.3, 84.3, 2.8], 0.02, 84.3],
  ["سلك شائك", "متر", 0.07, [6, 6, 1.8], 0.000064, 40],
  ["انترلوك", "متر", 132, [73.7, 36.8, 22.1], 0.06, 73.7],
  ["شريط لاصق", "كرتون", 12, [45, 35, 30], 0.04725, 45],
  ["برغي", "كرتون", 12, [45, 35, 30], 0.04725, 45],
  ["كوع 160 مم", "كرتون", 12, [45, 35, 30], 0.04725, 45],
  ["كوع 20 كجم", "كرتون", 20, [45, 35, 30], 0.04725, 45],
  ["منظف 20 كجم", "كرتون", 20, [45, 35, 30], 0.04725, 45],
  ["ميزان 40 كيلو", "كرتون", 12, [45, 35, 30], 0.04725, 45],
  ["SPACER 25MM (BAG 500)", "حبة", 0.01, [2.5, 2.5, 1.9], 0.000012, 2.5],
  ["صليب بلاط 3MM (كيس 250)", "حبة", 0.01, [1.6, 1.3, 1], 0.000002, 1.6],
  ["صليب بلاط 3MM (كيس 250)", "كيس", 0.5, [10, 8, 5], 0.0004, 10],
  ["ترويبة 2KG (كرتون 10 حبات)", "كرتون", 20, [53.9, 34.5, 12.9], 0.024, 53.9],
  ["كربونات كالسيوم (كيس 25)", "حبة", 25, [58, 36, 14], 0.029232, 58],
  ["مذيب (كرتون 12 حبة)", "حبة", 1, [20, 20, 15], 0.006, 20],
  ["سلك 2.5 مم (كرتون 100)", "كرتون", 4.34, [35, 35, 12], 0.0147, 35],
  ["ماسورة كهرباء", "ربطة", 20, [300, 15, 15], 0.0675, 300],
  ["خلاط", "كرتون", 1.6, [30, 20, 10], 0.006, 30],
  ["كيبل 4x16", "لفة", 85, [50, 50, 40], 0.1, 50],
  ["ماسورة 6 متر", "لفة", 1.58, [600, 4, 4], 0.0096, 600],
  ["دهان 9001", "جالون", 5.12, [19, 17, 17], 0.005491, 19],
  ["اسمنت", "طن", 1000, [198.2, 122.1, 48.9], 1.1826, 198.2],
])("«%s» by the «%s» weighs %d kg", (nameAr, unit, weightKg, sides, volumeM3, longestCm) => {
  const size = estimateItemSize({ itemCode: "1", nameAr, unit });
  expect(size).toMatchObject({ weightKg, volumeM3, longestCm });
  expect([size.lengthCm, size.widthCm, size.heightCm]).toEqual(sides);
});

const nothing = { weightKg: null, lengthCm: null, widthCm: null, heightCm: null };
/**
 * The null flags leave `fragile` and `stackable` to the rule, and each case adds just the figures
 * it is about.
 */
const recorded = {
  ...nothing,
  source: "supplier",
  unitsPerCarton: null,
  fragile: null,
  stackable: null,
} as const;
const similar = { weightKg: 4, lengthCm: 30, widthCm: 20, heightCm: 10, count: 3 };

// Weight and sides are chosen apart from each other, so one may be recorded while the other comes
// from the rule. Recorded sides also set the longest side, 30 cm here, whereas sides of similar
// items leave it at the pipe's 600.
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
  // The pipe is sold by the piece here, since by the metre the store's weight would be ignored.
  const size = estimateItemSize({ itemCode: "1", nameAr: pipe, unit: "حبة" }, options);
  expect(size).toMatchObject(expected);
  // The schema must accept each estimate and give it back unchanged.
  expect(ItemSizeSchema.parse(size)).toEqual(size);
});

test("the store's weight is not that of a metre", () => {
  // The metre is among the uncountable units, so the 5 kg are dropped and the rule's 2.53 kg from
  // the table above remain.
  expect(estimateItemSize({ itemCode: "1", nameAr: pipe, unit: "م" }, { sallaWeightKg: 5 }).weightKg).toBe(
    2.53,
  );
});

test("a cubic metre of sand weighs no more by the sacks of others", () => {
  const sand = { itemCode: "1", nameAr: "رمل" };
  // `sellingUnitOf` calls a cubic metre a piece, so the key has to take its unit from `soldByOf`.
  // With equal keys the medians would mix sacks with loads of 1600 kg.
  expect(itemSimilarityKey({ ...sand, unit: "م3" })).not.toBe(itemSimilarityKey({ ...sand, unit: "حبة" }));
});

test("similar items lend each other their medians", () => {
  const key = itemSimilarityKey({ itemCode: "1", nameAr: pipe, unit: "متر" });
  expect(key).toBe("pipe;inch:4;len:6000;unit:m");
  // Weights of 2, 4 and 10 have the median 4. Only the first two have all three sides, which are
  // sorted before the medians are taken: 50, 10, 5 and 40, 20, 8 give 45, 15 and 6.5.
  const sizes = [
    { weightKg: 2, lengthCm: 10, widthCm: 50, heightCm: 5 },
    { weightKg: 4, lengthCm: 40, widthCm: 20, heightCm: 8 },
    { weightKg: null, lengthCm: 40 },
    { weightKg: 10 },
  ];
  // A row without a key is skipped, while one without figures still counts as a member of its
  // group.
  const rows = [...sizes.map((size) => ({ key, size })), { key: "other", size: {} }, { key: null, size: {} }];
  expect([...similarSizes(rows)]).toEqual([
    [key, { weightKg: 4, lengthCm: 45, widthCm: 15, heightCm: 6.5, count: 4 }],
    ["other", { ...nothing, count: 1 }],
  ]);
});

test("a weight that the store gives a quarter of its items is only its default", () => {
  // The weights 2 to 16, each given once, so that none but the 1 can be a default.
  const others = Array.from({ length: 15 }, (_, index) => index + 2);
  const ones = [1, 1, 1, 1, 1];
  // Zero and NaN don't count as weights, so the share is 5 of 20, exactly the quarter that is
  // needed. With them it would be 5 of 22.
  expect(sallaDefaultWeights([...ones, ...others, 0, NaN])).toEqual(new Set([1]));
  // One more real weight makes it 5 of 21, just below a quarter.
  expect(sallaDefaultWeights([...ones, ...others, 99])).toEqual(new Set());
  // Here the share is full, but a default needs at least five items.
  expect(sallaDefaultWeights([1, 1, 1, 1])).toEqual(new Set());
});
