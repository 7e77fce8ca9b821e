import { normalizeArabic } from "../../../foundation/text.ts";
import { ASKING_PHRASES } from "./asking-words.ts";

test("each phrase of asking has one role, and is written as requests are compared", () => {
  const phrases = Object.values(ASKING_PHRASES).flat();
  expect(phrases.filter((phrase, at) => phrases.indexOf(phrase) !== at)).toEqual([]);
  expect(phrases.filter((phrase) => normalizeArabic(phrase) !== phrase)).toEqual([]);
});
