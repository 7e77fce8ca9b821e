/*
 * Checks how item names become specs: sizes in base units, attributes, the sizes as people write
 * them, and the merge of an Arabic and an English name. `shown` flattens a spec map into one
 * string in insertion order, so the expected strings also fix the order in which classes and
 * values are found.
 */
import { extractAttributes, extractSpecs, sizePhrases, type SpecMap, specsOf } from "./specs.ts";

/** «len:600x600 inch:4», in the order found. */
const shown = (specs: SpecMap) => [...specs].map(([cls, values]) => `${cls}:${[...values]}`).join(" ");

// Only "len" and "dims" are sorted: «60x30 سم» becomes 600 and 300, then "300x600", while a duct
// keeps 24x8. A lone number without a unit is dropped, so "10-20 مم" leaves 20, and "1/0" goes
// because it isn't finite.
test.each([
  ["ماسوره 1/2 بوصه", "inch:0.5"],
  ["1/2 1 بوصه", "inch:1.5"],
  ["نبل 1/2 10 سم", "inch:0.5 len:100"],
  ["1.1/2 بوصه", "inch:1.5"],
  ["١½ بوصه", "inch:1.5"],
  ["بلاط 60 * 60", "dims:60x60"],
  ["60x30 سم", "len:300x600"],
  ["سلك 3×2.5 مم²", "area:3x2.5"],
  ["سلك 4 مم² × 50", "area:4"],
  ["قاطع ٣٢A", "amp:32"],
  ["16 مللي امبير", "amp:0.016"],
  ["3 مللي 20 ملي متر 4 سنتي", "len:3,20,40"],
  ["4 انج 3 بوصات 20 ليتر", "inch:4,3 litre:20"],
  ["half inch one gang 3 mtr", "inch:0.5 gang:1 len:3000"],
  ["paint 18 L=5", "litre:18"],
  ["1,000 واط", "watt:1000"],
  ["1,000,000 لتر", "litre:1000000"],
  ["2,5 مم", "len:2.5"],
  ["2 و ا ط", "watt:2"],
  ["طبلون خطين 4 خط", "ways:2,4"],
  ["10-20 مم", "len:20"],
  ["1/0 بوصه", ""],
  // Bare halves, quarters and eighths are inches, also typed from right to left.
  ["محبس 3/4", "inch:0.75"],
  ["ريشة 5/16 مشترك 2/3", "inch:0.3125 dims:2x3"],
  ["محبس 2/1 بوصه و 1\\2", "inch:0.5"],
  ["كوع 1 2/1", "inch:1.5"],
  ["جلبه 1*3/4", "inch:1x0.75"],
  ["جلبه 25x3/4 او 25 1/2", "len:25 inch:0.75,0.5"],
  ["كوع 50×1 بوصة", "len:50 inch:1"],
  ["duct 24x8 inch", "inch:24x8"],
  ["مضخه 1/3 حصان", "hp:0.3333"],
  ["chain block 3 tons", "ton:3"],
  // Of a reducer, and where they are no such fraction, the numbers are two sizes.
  ["نقاص 4/3", "dims:3x4"],
  ["نقاص 3/4", "inch:0.75"],
  ["نقاص 3/4 × 1/2", "inch:0.75x0.5"],
  ["راس خط 63\\2", "dims:2x63"],
  ["ماسورة110 مم 1/2", "len:110 inch:0.5"],
  ["ماسوره 25", ""],
  ["PPR20", ""],
  ["5 متري", ""],
])("the sizes in %p are %p", (text, specs) => {
  expect(shown(extractSpecs(text))).toBe(specs);
});

// `prepareName` turns «ضغط 80» into "80sch", but only for 40, 80, 120 and 160, so 100 stays bare
// and is dropped. Metres don't count as a unit of its own here, while millimetres do.
test.each([
  ["ماسوره ضغط 80", "schedule:80"],
  ["ماسوره ضغط 40 متر", "schedule:40"],
  ["ضغط 40 1/2 بوصه", "schedule:40 inch:0.5"],
  ["ضغط 100", ""],
  ["جلبه ضغط 40 مم", "len:40"],
  ["حذاء مقاس 42", "size:42"],
  ["كوع مقاس 4 - بوصه", "inch:4"],
  ["مقاس 1 1/2 بوصه", "inch:1.5"],
  ["مقاس 60 × 60 سم", "len:600x600"],
  ["ورق خشونة 120 كلاس 5", "grit:120 class:5"],
])("a word in front tells what the number in %p is, unless it has a unit of its own", (text, specs) => {
  expect(shown(extractSpecs(text))).toBe(specs);
});

// Both spellings of 60x60 are the same once prepared, so one remains. The 90 has no known unit.
test.each([
  ["كوع  4   بوصه 90 درجه", ["4 بوصه"]],
  ["بلاط 60*60 - ابيض 60x60", ["60x60"]],
  ["ماسوره ضغط 80 مقاس 3", ["ضغط 80", "مقاس 3"]],
])("the sizes in %p are shown as %p", (text, phrases) => {
  expect(sizePhrases(text)).toEqual(phrases);
});

// Classes come in the order of `EXCLUSIVE_ATTRIBUTES`, not of the text, with "purpose" last.
// "outlet" takes «ارضي» away before "mounting" can match it.
test.each([
  ["صفايه مخرج أرضي", "outlet:floor"],
  ["Stainless steel basin", "material:stainless"],
  ["مغسلة معلقة للمطبخ", "mounting:wall purpose:للمطبخ"],
  ["مفتاح ٢ way", "switch:two_way"],
  ["حديدي", ""],
  ["كوع مقلفن دبل", "count:2 pipe:galvanized"],
  ["المحبس النحاس السن الداخلي P.P.R", "thread:female pipe:thermal material:brass"],
])("the attributes in %p are %p", (text, attributes) => {
  expect(shown(extractAttributes(text))).toBe(attributes);
});

// Material stands before thread because the Arabic name's attributes are added first.
test("the English name gives its sizes only where the Arabic one has none, and always its attributes", () => {
  const nameEn = "male elbow 25 mm";
  expect(shown(specsOf({ nameAr: "كوع 1 بوصه حديد", nameEn }))).toBe("inch:1 material:iron thread:male");
  expect(shown(specsOf({ nameAr: "كوع حديد", nameEn }))).toBe("len:25 material:iron thread:male");
  expect(shown(specsOf({ nameAr: "كوع حديد", nameEn: null }))).toBe("material:iron");
});
