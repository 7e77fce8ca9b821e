import {
  compatibleForm,
  districtKey,
  maskEmail,
  maskMobile,
  normalizeArabic,
  normalizeDigits,
  normalizeSaudiMobile,
} from "./text.ts";

test("Arabic digits and separators become ASCII, Bengali ones stay", () => {
  expect(normalizeDigits("٣٫٥ ۱۲۳ ١٬٠٠٠ ৫")).toBe("3.5 123 1,000 ৫");
});

test.each([
  ["أحمد", "احمد"],
  ["مدرسة", "مدرسه"],
  ["مستشفى", "مستشفي"],
  ["ـكتابـ", "كتاب"],
  ["مُحَمَّد", "محمد"],
  ["\u0627\u0654حمد", "احمد"],
  ["ﻛﺘﺎﺏ", "كتاب"],
  ["  Hello,\u00A0World! ", "hello world"],
  ["a\u200Eb\uFEFFc", "abc"],
  ["a\u200Cb", "a b"],
  ["مقاس ١٢", "مقاس ١٢"],
  ["؟!،", ""],
])("%p is matched as %p", (text, key) => {
  expect(normalizeArabic(text)).toBe(key);
});

test.each([
  ["  حي  النخيل  ", "النخيل"],
  ["حى العليا", "العليا"],
  ["Al Olaya District", "al olaya"],
  ["حي", "حي"],
  ["district", "district"],
  ["!!!", null],
  ["", null],
  [null, null],
])("the district %p is found under %p", (text, key) => {
  expect(districtKey(text)).toBe(key);
});

test.each([
  ["0501234567", "+966501234567"],
  ["501234567", "+966501234567"],
  ["966501234567", "+966501234567"],
  ["00966 50 123 4567", "+966501234567"],
  ["٠٥٠ ١٢٣ ٤٥٦٧", "+966501234567"],
  ["0112345678", "0112345678"],
  ["+966 11 234 5678", "112345678"],
  ["+966 050 123 4567", "0501234567"],
  ["abc", null],
  [undefined, null],
])("the mobile %p is kept as %p", (text, mobile) => {
  expect(normalizeSaudiMobile(text)).toBe(mobile);
});

test("masks show just enough to recognise", () => {
  expect(["+966 50 123 4567", "1234", "123", ""].map(maskMobile)).toEqual([
    "*********567",
    "*234",
    "***",
    "",
  ]);
  expect(["salem@x.sa", "ab@x.sa", "a@x.sa", '"a@b"@x.sa', "@x.sa", "salem", null].map(maskEmail)).toEqual([
    "sa***@x.sa",
    "a***@x.sa",
    "***@x.sa",
    '"a***@x.sa',
    "***",
    "***",
    "",
  ]);
});

test("a very long text takes no longer than its length", () => {
  const long = "ا ـ!٣".repeat(200_000);
  const started = performance.now();
  districtKey(long);
  normalizeSaudiMobile(long);
  maskEmail(long);
  expect(performance.now() - started).toBeLessThan(10_000);
});

test("a letter under thousands of marks is still read, without most of them", () => {
  const marked = `a${"\u0301\u0316".repeat(10_000)} كوع`;
  expect(compatibleForm(marked)).toHaveLength(1 + 29 + 4);
  expect(normalizeArabic(`ك${"\u0652\u064B".repeat(10_000)}وع`)).toBe("كوع");
});
