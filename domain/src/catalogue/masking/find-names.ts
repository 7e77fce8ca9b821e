import { memoized } from "../../memo.ts";
import { foldSpelling, partNames } from "./fold-name.ts";
import { type NameEntry, type NameIndex } from "./name-index.ts";

export interface FoundName {
  kind: string;
  start: number;
  end: number;
}

/** "And", "for", "with", "so" and "like" are written as one letter on the word that follows. */
const PARTICLES = new Set("ولبفك");

/** The known names in a line, from left to right; where two overlap, the one that begins with the earlier word. */
export function findNames(line: string, names: NameIndex): FoundName[] {
  const { text, sources } = foldWithSources(line);
  const order = new Map<readonly NameEntry[], number>();
  const hits: (FoundName & { rank: [list: number, place: number] })[] = [];
  const words = text.split(" ");
  /** Where each word ends. */
  const ends: number[] = [];
  for (const word of words) ends.push((ends.at(-1) ?? -1) + 1 + word.length);
  const findFrom = (at: number, start: number, firstWord: string) => {
    const entries = names.get(firstWord);
    if (!entries) return;
    if (!order.has(entries)) order.set(entries, order.size);
    const { places, wordCounts } = lookupOf(entries);
    for (const count of wordCounts) {
      const end = ends[at + count - 1];
      if (end === undefined) continue;
      const place = places.get(text.slice(start, end));
      if (place === undefined) continue;
      hits.push({
        kind: entries[place]!.kind,
        start: sources[start]!,
        end: afterMarks(line, sources[end - 1]! + 1),
        rank: [order.get(entries)!, place],
      });
    }
  };
  for (const [at, word] of words.entries()) {
    const start = ends[at]! - word.length;
    findFrom(at, start, word);
    if (PARTICLES.has(word[0]!)) findFrom(at, start + 1, word.slice(1));
  }
  const taken = new Uint8Array(line.length);
  return hits
    .sort((a, b) => a.rank[0] - b.rank[0] || a.rank[1] - b.rank[1])
    .filter(({ start, end }) => {
      const isFree = !taken.subarray(start, end).includes(1);
      if (isFree) taken.fill(1, start, end);
      return isFree;
    })
    .sort((a, b) => a.start - b.start);
}

interface NameLookup {
  /** The place of each name in the list. */
  places: ReadonlyMap<string, number>;
  /** The numbers of words that names in the list have. */
  wordCounts: ReadonlySet<number>;
}

const lookups = new WeakMap<readonly NameEntry[], NameLookup>();

/**
 * Prepares a list of names for look-ups only once, since thousands of firms begin with the same word and a text may
 * repeat that word as often.
 */
function lookupOf(entries: readonly NameEntry[]): NameLookup {
  let lookup = lookups.get(entries);
  if (!lookup) {
    lookup = {
      places: new Map(entries.map(({ folded }, place) => [folded, place])),
      wordCounts: new Set(entries.map(({ words }) => words)),
    };
    lookups.set(entries, lookup);
  }
  return lookup;
}

const MARK = /^[\p{M}\u0640]/u;
const VANISHES = /^[\p{M}\u0640\u200E\u200F\uFEFF]/u;

/** A sign that stands for a whole phrase, such as "ﷺ", is in no name and only parts words. */
const foldUnit = memoized((unit) => {
  const folded = foldSpelling(unit);
  if (folded.includes(" ")) return " ";
  return folded || (VANISHES.test(unit) ? "" : " ");
});

/** The folded line, and for each of its characters the place in the line that it came from. */
function foldWithSources(line: string): { text: string; sources: number[] } {
  let text = "";
  let last = " ";
  const sources: number[] = [];
  for (let place = 0; place < line.length; place += 1) {
    const folded = foldUnit(line[place]!);
    if (folded === "" || (folded === " " && last === " ")) continue;
    text += folded;
    last = folded;
    for (let count = folded.length; count > 0; count -= 1) sources.push(place);
  }
  const parted = partNames(text);
  // A space that was put in has the place of the letter behind it.
  let at = 0;
  return {
    text: parted,
    sources: Array.from(parted, (character) => sources[character === text[at] ? at++ : at]!),
  };
}

/** Vowel marks and stretching behind a name's last letter belong to it. */
function afterMarks(line: string, end: number): number {
  let after = end;
  while (after < line.length && MARK.test(line[after]!)) after += 1;
  return after;
}
