/*
 * Checks the trade-word table and its matching by example, so the expected Arabic texts and their
 * order change with the table.
 */
import { systemLanguageLine, systemLanguageMatches, systemLanguageVariants } from "./trade-words.ts";

test.each([
  ["طبات  تسليك 4 انش", ["سدة تسليك 4 انش", "كوع باب بسدة 4 انش"]],
  ["كوع ٩٠ درجة، 2 انش", ["كوع زاوية 2 انش"]],
  ["فيشر حديد 10 مم", ["خابور حديد 10 مم"]],
  ["فيشر 8", ["خابور 8"]],
  ["الأنابيب", ["ماسورة"]],
  ["CLEAN OUT 4", ["سدة قلاويز 4"]],
  ["ماسورة 4", []],
  ["", []],
])("%p in the catalogue's words", (text, variants) => {
  expect(systemLanguageVariants(text)).toEqual(variants);
});

test("a match tells what was said, as written", () => {
  expect(systemLanguageMatches("5 الطبّات و محبس عدم رجوع")).toEqual([
    { said: "الطبّات", system: "سدة" },
    { said: "محبس عدم رجوع", system: "رداد" },
  ]);
});

// Words for the same goods share one entry at the place of the first: «كوع عادي» stands beside
// «كوع 90», though the table has it much later. The loose words, such as «فيشر» alone, must stay
// out.
test("the glossary in one line names each word of the catalogue once", () => {
  expect(systemLanguageLine()).toBe(
    "رداد (محبس عدم رجوع), سدة (طبة), تيه (قسام), ماسورة (أنبوب), كوع زاوية (كوع 90 or كوع عادي), " +
      "كوع فاتح (كوع 45), كوع باب بسدة (سدة تسليك), قفيز (قفز), سدة قلاويز (تنظيف or سدة باب كلين اوت), " +
      "سيخ حديد (تيش), منظف (علبة غسيل), خابور حديد (فيشر حديد), حديد شنل (زاوية س تشينل), طبلون (لوحة)",
  );
});
