/*
 * Runs the matching of store listings and file names against a real index from `buildMatchIndex`,
 * so its reading of names, brands and codes is tested along with the decisions. Model codes and
 * the splitting of names by script are checked on their own first, as a wrong code there would
 * also upset matches by model. Listings then end as "auto" with an item, "suggested" for a person
 * to decide, or "unmatched". Scores are compared exactly, so a change in weighting shows up here
 * even where the decision stays the same.
 */
import { buildMatchIndex } from "./match-index.ts";
import { modelCodes } from "./model-codes.ts";
import { itemForFileName, matchSallaListing, splitScripts, type StoreListing } from "./store-match.ts";

// A code needs at least five characters and three digits once its separators are gone, and six
// digits if it has no letters: "AB-12-3" becomes AB123 and 123456 stays, but 12345 goes. "2000W"
// is dropped as a measure, yet "PN16-2000W" stays, because the joined PN162000W fits none of the
// patterns. "600.12.34" looks like a decimal but has more than six characters, so it is kept.
// "abc-1234" and "ABC1234" give one code, since separators and case are removed before duplicates
// are.
test.each([
  ["PN16 2000W 1/2 AB-12-3 123456 12345", ["AB123", "123456"]],
  ["DN110 20x30cm SDR11 GU10 12000BTU", []],
  ["PN16-2000W abc-1234 ABC1234 ١٢٣٤٥٦٧", ["PN162000W", "ABC1234", "1234567"]],
  ["220V-240V 2.50MM2 5HP-2000WATT 20MMX30MM 4MM2X100M 220-240 450/750 SUS304 RAL-9016 EN60898-1", []],
  ["5566-12 600.12.34", ["556612", "6001234"]],
  [null, []],
])("the model codes of %p are %j", (text, codes) => {
  expect(modelCodes(text)).toEqual(codes);
});

test("a bilingual name is split by script, and numbers go with both", () => {
  // The inch is written in Arabic only, so the Latin half keeps its 4 without a unit.
  expect(splitScripts("كوع elbow 4 بوصة")).toEqual({ arabic: "كوع 4 بوصة", latin: "elbow 4" });
});

/**
 * The cases below share this catalogue, and items compete for a listing, so a new item can change
 * the result of an old case. Some entries clash on purpose: 1002 and 1003 have one barcode, 1003
 * and 1004 one model code, and 1001 and 1002 differ only in size. The barcode of 1005 is a rounded
 * number, which the index leaves out. Item 00123 has its model code in `codes` and not in its
 * name, and its leading zeros show that item codes are texts.
 */
const index = buildMatchIndex(
  [
    { itemCode: "1001", nameAr: "كوع ضغط 4 بوصه", nameEn: "pressure elbow 4 inch", barcode: "96385074" },
    { itemCode: "1002", nameAr: "كوع ضغط 6 بوصه", nameEn: "pressure elbow 6 inch", barcode: "111" },
    { itemCode: "1003", nameAr: "مضخه غطاس ساكو XQ-500", barcode: "111" },
    { itemCode: "1004", nameAr: "مضخه غطاس بدرولو XQ-500" },
    { itemCode: "1005", nameAr: "شريط احمر", barcode: "6.28101E+12" },
    { itemCode: "1006", nameAr: "قاطع 1 فاز", nameEn: "Breaker" },
    { itemCode: "1007", nameAr: "خزان", nameEn: "Tank 50 L" },
    { itemCode: "1008", nameAr: "جلبه لحام 1/2" },
    { itemCode: "1009", nameAr: "خلاط مطبخ 5566-12" },
    { itemCode: "1010", nameAr: "Timer 2P" },
    { itemCode: "1011", nameAr: "سلك 4 مم كابلات الرياض" },
    { itemCode: "1012", nameAr: "منشار Crown" },
    { itemCode: "1013", nameAr: "سخان فوري 220V-240V" },
    { itemCode: "1014", nameAr: "شمعة فلتر قطن", nameEn: "Cotton filter" },
    { itemCode: "1015", nameAr: "صامولة M10" },
    { itemCode: "1016", nameAr: "لمبة 9 واط", unit: "حبة" },
    { itemCode: "1017", nameAr: "براغي كرتون 100 حبة", unit: "حبة" },
    { itemCode: "1018", nameAr: "مكيف 24000 وحدة" },
    { itemCode: "1019", nameAr: "تيوب 40×40 6 متر" },
    { itemCode: "1020", nameAr: "ورق صنفرة 120", unit: "حبة" },
    { itemCode: "1021", nameAr: "بورسلان 60×60 بيج" },
    { itemCode: "1022", nameAr: "لوح جبس 12 مم 120×240 سم" },
    { itemCode: "1023", nameAr: "ماسورة 25×4.2" },
    { itemCode: "1024", nameAr: "سبوت GU10" },
    { itemCode: "1025", nameAr: "محبس PPR 20 مم" },
    { itemCode: "1026", nameAr: "دواية E 27" },
    { itemCode: "1027", nameAr: "زاوية 50×50" },
    { itemCode: "1028", nameAr: "غراء 0.5 لتر" },
    { itemCode: "1029", nameAr: "غطاء مغسلة", nameEn: "Basin cover" },
    { itemCode: "1030", nameAr: "Soap dish Crown" },
    { itemCode: "1031", nameAr: "Toilet cover Crown" },
    { itemCode: "00123", nameAr: "خلاط حوض", unit: "حبة", codes: ["MX-7788"] },
  ],
  ["ساكو", "بدرولو", "كابلات الرياض", "كابلات جدة", "Crown", "Hammer", null],
);

// Expected are the status, item code, basis and score; a suggestion has a score but neither code
// nor basis. The score alone does not decide: a carton of the lamp scores 1 and is only suggested,
// as it may be another quantity, while glue of 500 ml scores 0.816 and is linked to the item of
// 0.5 litres. Numbers weigh by what they measure: a tank of 24 litres is unmatched against one of
// 50, but M12 is still suggested for M10.
test.each<[string, StoreListing, [string, string | null, string | null, number | null]]>([
  ["the SKU before the barcode", { name: "x", sku: " 1001 ", barcode: "111" }, ["auto", "1001", "sku", 1]],
  ["a barcode", { name: "x", barcode: "96385074" }, ["auto", "1001", "barcode", 1]],
  ["a barcode that two items have", { name: "x", barcode: "111" }, ["unmatched", null, null, null]],
  [
    "a barcode that a spreadsheet cut",
    { name: "x", barcode: "6.28101E+12" },
    ["unmatched", null, null, null],
  ],
  ["a model code", { name: "خلاط MX7788" }, ["auto", "00123", "model", 0.97]],
  ["a model of two brands", { name: "مضخه غطاس XQ500", brand: "ساكو" }, ["auto", "1003", "model", 0.97]],
  ["its name and size", { name: "كوع ضغط 4 بوصه" }, ["auto", "1001", "name", 1]],
  ["a size in one language", { name: "Tank 50 لتر خزان" }, ["auto", "1007", "name", 1]],
  ["another size in one language", { name: "Tank 24 لتر خزان" }, ["unmatched", null, null, null]],
  ["another bare number", { name: "قاطع 3 فاز Breaker" }, ["unmatched", null, null, null]],
  ["a count for a bare number", { name: "قاطع فاز 3 اقطاب" }, ["unmatched", null, null, null]],
  ["another number before a letter", { name: "Timer 1P" }, ["unmatched", null, null, null]],
  ["another fraction", { name: "جلبه لحام 3/4" }, ["unmatched", null, null, null]],
  ["a whole number for a fraction", { name: "جلبه لحام 1" }, ["unmatched", null, null, null]],
  ["a model of digits", { name: "خلاط 5566-12 فتحة 1" }, ["auto", "1009", "model", 0.97]],
  ["a number that only the listing has", { name: "خزان Tank 50 L 2024" }, ["auto", "1007", "name", 1]],
  ["its maker", { name: "سلك 4 مم", brand: "كابلات الرياض" }, ["auto", "1011", "name", 0.992]],
  ["another maker of cables", { name: "سلك 4 مم", brand: "كابلات جدة" }, ["suggested", null, null, 0.756]],
  ["another maker named after a tool", { name: "منشار", brand: "Hammer" }, ["suggested", null, null, 0.72]],
  ["the rating of another thing", { name: "مكيف شباك 220V-240V" }, ["suggested", null, null, 0.567]],
  ["a name with praise", { name: "شمعة فلتر قطن ممتازة" }, ["auto", "1014", "name", 0.916]],
  ["another kind", { name: "شمعة فلتر كربون" }, ["suggested", null, null, 0.818]],
  [
    "another kind in both languages",
    { name: "شمعة فلتر كربون Carbon filter" },
    ["suggested", null, null, 0.818],
  ],
  ["another letter", { name: "شمعه فلتر قطنن" }, ["auto", "1014", "name", 0.955]],
  ["what may be another thing", { name: "حنفية حوض" }, ["suggested", null, null, 0.833]],
  ["another digit", { name: "صامولة M12" }, ["suggested", null, null, 0.917]],
  ["a carton of it", { name: "لمبة 9 واط كرتون" }, ["suggested", null, null, 1]],
  ["some pieces of it", { name: "لمبة 9 واط", optionValue: "10pcs" }, ["suggested", null, null, 1]],
  ["a model with some parts", { name: "خلاط MX7788 مع 5 قطع" }, ["auto", "00123", "model", 0.97]],
  ["the tin of one", { name: "لمبة 9 واط علبة 1 حبة" }, ["auto", "1016", "name", 1]],
  ["one piece behind its size", { name: "ورق صنفرة 120 (حبة)" }, ["auto", "1020", "name", 1]],
  ["one piece behind a dash", { name: "ورق صنفرة 120 - حبة" }, ["auto", "1020", "name", 1]],
  ["one piece as its option", { name: "ورق صنفرة 120", optionValue: "حبة" }, ["auto", "1020", "name", 1]],
  [
    "some pieces behind two blanks",
    { name: "ورق صنفرة 120", optionValue: "10  حبات" },
    ["suggested", null, null, 1],
  ],
  ["its code with a dash", { name: "سبوت GU-10" }, ["auto", "1024", "name", 0.9]],
  ["its letters joined to its size", { name: "محبس PPR20 مم" }, ["auto", "1025", "name", 0.96]],
  ["another code with a blank", { name: "سبوت GU 5" }, ["suggested", null, null, 0.9]],
  ["another code without the item's blank", { name: "دواية E14" }, ["suggested", null, null, 0.9]],
  ["a carton that is sold as one", { name: "براغي كرتون 100 حبة" }, ["auto", "1017", "name", 1]],
  ["another number before a word", { name: "مكيف 18000وحدة" }, ["unmatched", null, null, null]],
  ["another number apart from its letter", { name: "Timer 1 P" }, ["unmatched", null, null, null]],
  ["sides that may be millimetres", { name: "تيوب 40×40 سم 6 متر" }, ["suggested", null, null, 0.694]],
  ["its sides in centimetres", { name: "بورسلان 60×60 سم بيج" }, ["auto", "1021", "name", 1]],
  ["each side in centimetres", { name: "بورسلان 60 سم × 60 سم بيج" }, ["auto", "1021", "name", 0.816]],
  [
    "its sides with a thickness in centimetres",
    { name: "بورسلان 60×60×2 سم بيج" },
    ["auto", "1021", "name", 0.816],
  ],
  [
    "its sides with a thickness in millimetres",
    { name: "زاوية 50×50×5 مم" },
    ["auto", "1027", "name", 0.816],
  ],
  ["other sides with a thickness", { name: "بورسلان 60×120×2 سم بيج" }, ["suggested", null, null, 0.694]],
  ["other sides in centimetres", { name: "بورسلان 60×120 سم بيج" }, ["suggested", null, null, 0.694]],
  ["other sides in inches", { name: "بورسلان 12×12 بوصة بيج" }, ["suggested", null, null, 0.694]],
  ["other sides behind its thickness", { name: "لوح جبس 12 مم 120×300" }, ["suggested", null, null, 0.722]],
  ["its diameter and a length", { name: "ماسورة 25 مم 4 متر" }, ["auto", "1023", "name", 0.816]],
  ["its litres in millilitres", { name: "غراء 500 مل" }, ["auto", "1028", "name", 0.816]],
  ["other millilitres", { name: "غراء 250ml" }, ["unmatched", null, null, null]],
  ["the thing for which it is", { name: "مغسلة" }, ["suggested", null, null, 0.9]],
  ["the thing in front of its maker", { name: "Soap dish", brand: "Crown" }, ["auto", "1030", "name", 0.992]],
  ["its maker alone", { name: "Toilet", brand: "Crown" }, ["suggested", null, null, 0.907]],
  ["another colour", { name: "شريط ازرق" }, ["unmatched", null, null, null]],
  ["nothing", { name: "" }, ["unmatched", null, null, null]],
])("a listing is matched by %s", (_, listing, expected) => {
  const { status, itemCode, basis, score } = matchSallaListing(listing, index);
  expect([status, itemCode, basis, score]).toEqual(expected);
});

// Both pumps have the model code XQ500, and without a brand nothing prefers one of them. The case
// above with a brand links the same model to 1003.
test("where two items fit alike, a person gets both", () => {
  const { status, score, candidates } = matchSallaListing({ name: "مضخه غطاس XQ-500" }, index);
  expect(status).toBe("suggested");
  expect(candidates.map(({ itemCode, basis }) => [itemCode, basis])).toEqual([
    ["1003", "model"],
    ["1004", "model"],
  ]);
  // The listing's score is that of its first candidate. The assertion above has shown that there
  // is one, which the `!` relies on.
  expect(score).toBe(candidates[0]!.score);
});

// A file gets an item only if its name points to a single one: 1001 with ١٠٠٢, which is 1002,
// gives null, but 1001 twice is fine. XQ500 gives null because two items have that model. In
// "photo.1001" the digits stand in the place of the extension and do not count.
test.each([
  ["IMG_00123.jpeg", { itemCode: "00123", basis: "item_code" }],
  ["1001 و ١٠٠٢.jpg", null],
  ["1001-1001.jpg", { itemCode: "1001", basis: "item_code" }],
  ["product-555.png", { itemCode: "1005", basis: "salla_id" }],
  ["mixer_MX-7788_front.png", { itemCode: "00123", basis: "model" }],
  ["XQ500.png", null],
  ["photo.1001", null],
])("the file %s shows %j", (name, expected) => {
  // The map leads from a listing's id in the online store to an item code, so 555 finds 1005.
  expect(itemForFileName(name, index, new Map([["555", "1005"]]))).toEqual(expected);
});
