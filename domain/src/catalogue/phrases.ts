/** One word of a text, or the words of a phrase; `phrase` is null for a word that begins none. */
export interface Segment<Phrase> {
  start: number;
  length: number;
  phrase: Phrase | null;
}

/**
 * Cuts a text's words into phrases and single words, from the left. Of the phrases that fit at a place the first
 * in the list is taken, so a list that wants the longest puts it first.
 */
export function phraseReader<Phrase extends { words: readonly string[] }>(
  phrases: readonly Phrase[],
): (words: readonly string[]) => Segment<Phrase>[] {
  const byFirstWord = new Map<string, Phrase[]>();
  for (const phrase of phrases) {
    const others = byFirstWord.get(phrase.words[0]!);
    if (others) others.push(phrase);
    else byFirstWord.set(phrase.words[0]!, [phrase]);
  }
  return (words) => {
    const segments: Segment<Phrase>[] = [];
    for (let start = 0; start < words.length; start += segments.at(-1)!.length) {
      const phrase = byFirstWord
        .get(words[start]!)
        ?.find((candidate) => candidate.words.every((word, offset) => word === words[start + offset]));
      segments.push({ start, length: phrase?.words.length ?? 1, phrase: phrase ?? null });
    }
    return segments;
  };
}
