/*
 * Guards the table of asking phrases against doubles and against spellings that normalizeArabic
 * would change, then checks through parseLine that filler and openers leave quantity and name
 * alone.
 */
import { normalizeArabic } from "../../../foundation/text.ts";
import { LEADING_FILLER, REQUEST_OPENERS } from "../names/vocabulary.ts";
import { ASKING_PHRASES } from "./asking-words.ts";
import { parseLine } from "./line.ts";

test("each phrase of asking has one role, and is written as requests are compared", () => {
  const phrases = Object.values(ASKING_PHRASES).flat();
  // indexOf gives the first place of a phrase, so a phrase under two roles is listed here as well.
  expect(phrases.filter((phrase, at) => phrases.indexOf(phrase) !== at)).toEqual([]);
  expect(phrases.filter((phrase) => normalizeArabic(phrase) !== phrase)).toEqual([]);
});

test.each([...LEADING_FILLER, ...REQUEST_OPENERS])(
  "%p in front of a quantity belongs to no item",
  (opener) => {
    expect(parseLine(`${opener} 10 كوع`, 1, null)).toMatchObject({ qty: 10, phrase: "كوع" });
  },
);
