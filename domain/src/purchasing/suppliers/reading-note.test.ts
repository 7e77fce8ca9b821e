/*
 * Checks which note a screen shows: Arabic gets the original, other languages the English one, and
 * a fixed sentence replaces an Arabic note that has no English.
 */
import { readingNote } from "./reading-note.ts";

const fallback = "Check the original document. The reader flagged a detail for review.";

test.each([
  ["ar", "ختم غير واضح", "Faint stamp", "ختم غير واضح"],
  ["en", "ختم غير واضح", "Faint stamp", "Faint stamp"],
  ["en", "ختم غير واضح", null, fallback],
  ["ur", "Faint stamp", undefined, "Faint stamp"],
  ["en", null, null, null],
])("for %s the notes %j and %j show as %j", (locale, note, noteEn, shown) => {
  expect(readingNote({ note, noteEn }, locale)).toBe(shown);
});
