const ARABIC_LETTER = /\p{Script=Arabic}/u;

/** The note of a document's reading for a screen's language; Arabic readers get it as the model wrote it. */
export function readingNote(
  reading: { note: string | null; noteEn?: string | null },
  locale: string,
): string | null {
  const { note, noteEn } = reading;
  if (locale === "ar") return note;
  if (noteEn) return noteEn;
  return note !== null && ARABIC_LETTER.test(note)
    ? "Check the original document. The reader flagged a detail for review."
    : note;
}
