import { foldSpelling, partNames } from "./fold-name.ts";

export interface NameEntry {
  folded: string;
  /** The kind of the placeholder that hides the name. */
  kind: string;
  words: number;
}

/** Known names under their first word, those of most words first. */
export type NameIndex = ReadonlyMap<string, readonly NameEntry[]>;

/**
 * Words with which a firm's name begins. Customers often leave out all but such a word and the next: "شركة النور" for
 * "شركة النور للتجارة".
 */
const FIRM_WORDS = new Set(["موسسه", "شركه", "مكتب", "مصنع", "محلات", "مجموعه", "مركز"]);

const SONS = ["بن", "bin"];
/** "عبد الله", "أبو بكر", "آل سعود": such a word and the next are one name. */
const NAME_STARTS = new Set(["عبد", "ابو", "ابا", "با", "ال", "abu", "al", "el", ...SONS]);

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
    for (const form of otherForms(wholeNames(words))) add(form.flat(), kind);
  }
  for (const list of index.values()) list.sort((a, b) => b.words - a.words);
  return index;
}

/**
 * People leave names between the first and the last away, and "son of" in front of them: "محمد بن سالم علي العتيبي" is
 * also "محمد العتيبي" and "محمد سالم العتيبي".
 */
function otherForms(names: readonly string[][]): string[][][] {
  if (FIRM_WORDS.has(names[0]![0]!)) return [names.slice(0, 2)];
  const given = names.slice(0, -1).map((name) => (SONS.includes(name[0]!) ? name.slice(1) : name));
  const family = names.at(-1)!;
  const son = /[a-z]/.test(family[0]!) ? "bin" : "بن";
  return [1, 2, given.length].flatMap((count) => {
    const [first = [], ...fathers] = given.slice(0, count);
    return [
      [first, ...fathers, family],
      [first, ...fathers.map((name) => [son, ...name]), family],
    ];
  });
}

function wholeNames(words: readonly string[]): string[][] {
  const names: string[][] = [];
  words.forEach((word, place) => {
    if (NAME_STARTS.has(words[place - 1] ?? "")) names.at(-1)!.push(word);
    else names.push([word]);
  });
  return names;
}
