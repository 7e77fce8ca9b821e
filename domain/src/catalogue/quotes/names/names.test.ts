/*
 * Checks how item names are cut into telling words and how two names are then compared by head,
 * type word, weighted fit and colour. The comparing functions mostly take token lists, so their
 * cases pass words already in normalized spelling.
 */
import {
  canonicalHead,
  colorsDiffer,
  familyFit,
  familyHead,
  nameFit,
  nameTokens,
  sameFamily,
  typeWord,
} from "./names.ts";
import { mayMeanSame } from "./similar-words.ts";
import { canonicalWord } from "./vocabulary.ts";

// An article is cut only from words of five letters or more, so «الله» with its four stays whole.
test.each([
  ["الماسوره 1/2 بوصه", ["ماسوره"]],
  ["كوع 90 درجه", ["كوع", "درجه"]],
  ["الحبات مع غطاء", ["غطاء"]],
  ["الله البلاط", ["الله", "بلاط"]],
  ["برغي M8 / PPR20", ["برغي", "m8", "ppr20"]],
  ["P.V.C pipe S/S A4", ["pvc", "pipe", "ss", "a4"]],
  ["U.P.V.C cement", ["upvc", "glue"]],
  ["White cement", ["white", "cement"]],
  ["4 مم", []],
  [null, []],
])("the words that tell %p apart are %p", (name, tokens) => {
  expect(nameTokens(name)).toEqual(tokens);
});

test("the head is found by its family's name or as written", () => {
  expect([canonicalHead("كيبل 4 مم"), familyHead("كيبل 4 مم")]).toEqual(["سلك", "كيبل"]);
  expect([canonicalHead("4 مم"), familyHead("4 مم")]).toEqual([null, null]);
});

// The first word is the head and is skipped, so a lone «معلقه» gives null.
test("colours, materials, English words and model codes name no type", () => {
  expect(typeWord(["مغسله", "ابيض", "حديد", "deluxe", "m8", "معلقه"])).toBe("معلقه");
  expect(typeWord(["معلقه"])).toBeNull();
});

// One shared type word is enough, and a name without one fits any name with the same head.
test.each([
  ["مضخه غطاس", "طرمبه غاطس", true],
  ["محبس زاويه", "محبس عوامه", false],
  ["محبس زاويه نحاس", "محبس كروي زوايه", true],
  ["كوع ابيض", "كوع", true],
  ["كوع", "", false],
])("%p and %p are of one family: %p", (a, b, same) => {
  // Splitting "" gives one empty word, which must go to leave a name without tokens.
  expect(sameFamily(a.split(" ").filter(Boolean), b.split(" ").filter(Boolean))).toBe(same);
});

// Weights are 1, 1/2 and so on: sharing only «غطاس» gives 0.5 / (0.5 + 1 + 1) = 0.2. A repeated
// word counts at its first place.
test("the fit weighs words by their place and compares them as written", () => {
  expect(nameFit(["ماسوره", "ضغط"], ["ماسوره"])).toBeCloseTo(1 / 1.5);
  expect(nameFit(["مضخه", "غطاس"], ["طرمبه", "غطاس"])).toBeCloseTo(0.2);
  expect(nameFit(["كوع", "كوع"], ["كوع"])).toBe(1);
  expect(nameFit([], [])).toBe(0);
});

test("two items fit as well as the better pair of their names", () => {
  const pump = { nameAr: "مضخه غطاس", nameEn: "submersible pump" };
  expect(familyFit(pump, { nameAr: "طرمبه غطاس", nameEn: "submersible pump" })).toBe(1);
  expect(familyFit(pump, { nameAr: "طرمبه غطاس", nameEn: null })).toBeCloseTo(0.2);
  expect(familyFit(pump, { nameAr: "كوع", nameEn: "elbow" })).toBeNull();
});

test("colours differ only when both names have some and share none", () => {
  expect(colorsDiffer(["كوع", "ابيض"], ["كوع", "اسود"])).toBe(true);
  expect(colorsDiffer(["كوع", "ابيض"], ["كوع"])).toBe(false);
  expect(colorsDiffer(["كوع", "ابيض", "اسود"], ["اسود"])).toBe(false);
});

// Likeness doesn't carry over: «سوكت» shares a row with «جلبه» and another with «فيش», yet these
// two stay apart.
test.each([
  ["قواعد", "قاعده", true],
  ["ابواب", "باب", true],
  ["اقفال", "قفل", true],
  ["سلالم", "سلم", true],
  ["مكاتب", "مكتب", true],
  ["مكاتب", "مكتبه", true],
  ["صناديق", "صندوق", true],
  ["شفاطات", "مروحه", true],
  ["سوكت", "جلبه", true],
  ["سوكت", "فيش", true],
  ["جلبه", "فيش", false],
  ["بلاط", "بلط", false],
])("%p may mean %p: %p", (word, other, may) => {
  expect(mayMeanSame(canonicalWord(word), canonicalWord(other))).toBe(may);
});
