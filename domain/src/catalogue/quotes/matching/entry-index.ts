import { memoized } from "../../../memo.ts";
import { type CatalogueItem, catalogueSpelling, type PreparedEntry } from "./entries.ts";
import { quoteNameDetails } from "./match.ts";
import { otherReading } from "./other-reading.ts";
import { type MatchLine } from "./score-entry.ts";
import { canHit } from "./word-hits.ts";

/** How many words the index remembers, since one word may belong to a large part of the catalogue. */
const REMEMBERED_WORDS = 1000;

/**
 * Finds the few entries of a catalogue that share enough words with a line for `rankEntries` to rank, in catalogue
 * order. It leaves out none that ranking would keep. Where no entry has all words, it finds those with the
 * most of them, or one fewer.
 */
export function entryFinder<Item extends CatalogueItem>(
  entries: readonly PreparedEntry<Item>[],
): (line: MatchLine) => PreparedEntry<Item>[] {
  const byCanon = new Map<string, Set<number>>();
  const byNameWord = new Map<string, Set<number>>();
  for (const [place, { tokens, english, nameWords }] of entries.entries()) {
    for (const { canon } of [...tokens, ...(english?.tokens ?? [])]) addPlace(byCanon, canon, place);
    for (const word of nameWords) addPlace(byNameWord, word, place);
  }
  const placesOf = memoized((canon): ReadonlySet<number> => {
    const places = new Set(byNameWord.get(catalogueSpelling(canon)));
    for (const [other, found] of byCanon) {
      if (canHit(canon, other)) for (const place of found) places.add(place);
    }
    return places;
  }, REMEMBERED_WORDS);

  const placesFor = (line: MatchLine): number[] => {
    const details = quoteNameDetails(line);
    const [fewest, ...others] = details.map(({ canon }) => placesOf(canon)).sort((a, b) => a.size - b.size);
    return fewest
      ? [...fewest].filter((place) => others.every((other) => other.has(place)))
      : line.tokens.flatMap(({ canon }) => [...placesOf(canon)]);
  };

  /** The places with the most words of a line, or one fewer. */
  const nearestPlaces = ({ tokens }: MatchLine): number[] => {
    const words = new Map<number, number>();
    for (const { canon } of tokens) {
      for (const place of placesOf(canon)) words.set(place, (words.get(place) ?? 0) + 1);
    }
    const most = [...words.values()].reduce((max, count) => Math.max(max, count), 0);
    return [...words].flatMap(([place, count]) => (count >= most - 1 ? place : []));
  };

  return (line) => {
    const other = otherReading(line);
    const found = [...placesFor(line), ...(other ? placesFor(other) : [])];
    const places = new Set(found.length > 0 ? found : nearestPlaces(line));
    return [...places].sort((a, b) => a - b).map((place) => entries[place]!);
  };
}

function addPlace(index: Map<string, Set<number>>, word: string, place: number): void {
  const places = index.get(word);
  if (places) places.add(place);
  else index.set(word, new Set([place]));
}
