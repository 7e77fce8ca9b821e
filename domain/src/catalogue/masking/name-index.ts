import { foldSpelling, partNames } from "./fold-name.ts";

export interface NameEntry {
  folded: string;
  /** Of the placeholder that hides the name. */
  kind: string;
  words: number;
}

/** Known names under their first word, those of most words first. */
export type NameIndex = ReadonlyMap<string, readonly NameEntry[]>;

/** Customers leave the rest of a firm's name away: "شركة النور للتجارة" is also "شركة النور". */
const FIRM_WORDS = new Set(["موسسه", "شركه", "مكتب", "مصنع", "محلات", "مجموعه", "مركز"]);

/** Single words and very short names are left out: they are also ordinary words. */
export function indexNames(entries: Iterable<{ name: string; kind: string }>): NameIndex {
  const index = new Map<string, NameEntry[]>();
  const known = new Set<string>();
  const add = (words: string[], kind: string) => {
    const folded = words.join(" ");
    if (words.join("").length < 6 || known.has(folded)) return;
    known.add(folded);
    const entry = { folded, kind, words: words.length };
    const list = index.get(words[0]!);
    if (list) list.push(entry);
    else index.set(words[0]!, [entry]);
  };
  for (const { name, kind } of entries) {
    const spelling = foldSpelling(name);
    if (!spelling.includes(" ")) continue;
    const words = partNames(spelling).split(" ");
    add(words, kind);
    // «شركة عبد» is nobody's name.
    const short = words[1] === "عبد" ? 3 : 2;
    if (words.length > short && FIRM_WORDS.has(words[0]!)) add(words.slice(0, short), kind);
  }
  for (const list of index.values()) list.sort((a, b) => b.words - a.words);
  return index;
}
