import { amountInWordsAr, amountInWordsEn } from "./amount-words.ts";

test.each([
  [0, "Zero riyals", "صفر ريال"],
  [0.004, "Zero riyals", "صفر ريال"],
  [0.005, "One halala", "هللة واحدة"],
  [0.5, "Fifty halalas", "خمسون هللة"],
  [1.005, "One riyal and one halala", "ريال واحد وهللة واحدة"],
  [2, "Two riyals", "ريالان"],
  [3, "Three riyals", "ثلاثة ريالات"],
  [11, "Eleven riyals", "أحد عشر ريالاً"],
  [12.12, "Twelve riyals and twelve halalas", "اثنا عشر ريالاً واثنتا عشرة هللة"],
  [18.18, "Eighteen riyals and eighteen halalas", "ثمانية عشر ريالاً وثماني عشرة هللة"],
  [20.1, "Twenty riyals and ten halalas", "عشرون ريالاً وعشر هللات"],
  [28.28, "Twenty-eight riyals and twenty-eight halalas", "ثمانية وعشرون ريالاً وثمان وعشرون هللة"],
  [100, "One hundred riyals", "مائة ريال"],
  [101, "One hundred one riyals", "مائة ريال وريال واحد"],
  [110, "One hundred ten riyals", "مائة وعشرة ريالات"],
  [200, "Two hundred riyals", "مائتا ريال"],
  [1_000, "One thousand riyals", "ألف ريال"],
  [1_001, "One thousand one riyals", "ألف ريال وريال واحد"],
  [1_200, "One thousand two hundred riyals", "ألف ومائتا ريال"],
  [2_000, "Two thousand riyals", "ألفا ريال"],
  [2_002, "Two thousand two riyals", "ألفا ريال وريالان"],
  [2_500, "Two thousand five hundred riyals", "ألفان وخمسمائة ريال"],
  [11_000, "Eleven thousand riyals", "أحد عشر ألف ريال"],
  [11_500, "Eleven thousand five hundred riyals", "أحد عشر ألفاً وخمسمائة ريال"],
  [102_000, "One hundred two thousand riyals", "مائة ألف وألفا ريال"],
  [3_000_005, "Three million five riyals", "ثلاثة ملايين وخمسة ريالات"],
  [
    1_234.56,
    "One thousand two hundred thirty-four riyals and fifty-six halalas",
    "ألف ومائتان وأربعة وثلاثون ريالاً وست وخمسون هللة",
  ],
])("%p in words", (amount, english, arabic) => {
  expect(amountInWordsEn(amount)).toBe(english);
  expect(amountInWordsAr(amount)).toBe(arabic);
});

test("the formula of printed documents keeps anyone from adding words", () => {
  expect(amountInWordsEn(3, { wrap: true })).toBe("Only three riyals.");
  expect(amountInWordsAr(3, { wrap: true })).toBe("فقط ثلاثة ريالات لا غير");
});

test("amounts up to a thousand billion can be said, and no others: a missing one is not zero", () => {
  expect(amountInWordsEn(999_999_999_999.99)).toMatch(
    /nine hundred ninety-nine riyals and ninety-nine halalas$/,
  );
  for (const amount of [999_999_999_999.995, -0.01, NaN, Infinity, null as unknown as number]) {
    expect(() => amountInWordsEn(amount)).toThrow(RangeError);
    expect(() => amountInWordsAr(amount)).toThrow(RangeError);
  }
});
