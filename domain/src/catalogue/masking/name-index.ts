import { TITLES } from "../../titles.ts";
import { nameTokens } from "../quotes/names/names.ts";
import { namesGoods } from "../quotes/reading/common-goods.ts";
import { foldSpelling, partNames } from "./fold-name.ts";

export interface NameEntry {
  folded: string;
  /** The kind of the placeholder that hides the name. */
  kind: string;
  words: number;
}

/** Known names under their first word, those of most words first. */
export type NameIndex = ReadonlyMap<string, readonly NameEntry[]>;

/** Words with which a firm's name begins. */
const FIRM_WORDS = new Set(["موسسه", "شركه", "مكتب", "مصنع", "محلات", "مجموعه", "مركز"]);

const SONS = ["بن", "bin"];
/** "عبد الله", "أبو بكر", "آل سعود": such a word and the next are one name. */
const NAME_STARTS = new Set(["عبد", "ابو", "ابا", "با", "ال", "abu", "al", "el", ...SONS]);

/**
 * Parts a recorded name from its title and note: "م/ محمد القحطاني (نقدي)", "Ahmed Khan 2". A hyphen between Latin
 * letters, as in "Al-Harbi", belongs to the name; a «ـ» behind a space is a dash.
 */
const SIGN = /[\p{Nd}\p{Ps}،,:/_]|(?<![a-z])\p{Pd}|\p{Pd}(?![a-z])|\s\u0640/iu;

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
  for (const { name, kind } of entries) for (const form of formsOf(name)) add(form.flat(), kind);
  for (const list of index.values()) list.sort((a, b) => b.words - a.words);
  return index;
}

/**
 * A name as it is recorded, and the shorter forms in which people write it. A name with a word for goods and a note is
 * hidden only whole: short for «حديد الراجحي - جدة» are «حديد الراجحي» and «حديد جدة», which may also be steel.
 */
function formsOf(name: string): string[][][] {
  const recorded = foldSpelling(name);
  if (!recorded.includes(" ")) return [];
  const whole = namesIn(recorded);
  if (FIRM_WORDS.has(whole[0]![0]!)) return [whole, ...beginningsOf(whole)];
  // Without title and note: the first part of several words, since a mere «نقدي» or "VIP" is no name.
  const parts = name.split(SIGN).map((part) => foldSpelling(part).replace(TITLES, ""));
  const bare = parts.find((part) => part.includes(" "));
  if (!bare || (bare !== recorded && nameTokens(bare).some(namesGoods))) return [whole];
  // Nobody shortens a name together with its note: "Ahmed 2" isn't "Ahmed Khan 2", and «حديد الراجحي» isn't the customer
  // «حديد - محمد الراجحي», but steel.
  const plain = recorded.replace(TITLES, "") === bare ? [recorded, bare] : [bare];
  return [whole, ...plain.map(namesIn).flatMap((names) => [names, ...withoutMiddle(names)])];
}

/**
 * Customers often write only the beginning of a firm's name: "شركة النور" for "شركة النور للتجارة". Beginnings of more
 * than eight names would only fill the memory.
 */
const beginningsOf = (names: readonly string[][]) =>
  [2, 3, 4, 5, 6, 7, 8].map((count) => names.slice(0, count));

/**
 * People leave names between the first and the last away, and "son of" in front of them: "محمد بن سالم علي العتيبي" is
 * also "محمد العتيبي" and "محمد سالم العتيبي".
 */
function withoutMiddle(names: readonly string[][]): string[][][] {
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

/** The names in a folded spelling, each with all its words. */
function namesIn(spelling: string): string[][] {
  const names: string[][] = [];
  const words = partNames(spelling).split(" ");
  words.forEach((word, place) => {
    if (NAME_STARTS.has(words[place - 1] ?? "")) names.at(-1)!.push(word);
    else names.push([word]);
  });
  return names;
}
