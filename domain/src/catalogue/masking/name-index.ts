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
const SIGN = /[\p{Nd}\p{Ps}،,:/\\|*_]|(?<![a-z])\p{Pd}|\p{Pd}(?![a-z])|\s\u0640/iu;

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
 * A name as it is recorded, and the forms in which people write it. Each part of several words may be a name, as in
 * «شركة النور - محمد القحطاني», but a mere «نقدي» or "VIP" is none, and «حديد الراجحي» beside a note may also be steel.
 */
function formsOf(name: string): string[][][] {
  const recorded = foldSpelling(name);
  if (!recorded.includes(" ")) return [];
  const mayBeGoods = (part: string) =>
    part !== recorded && !isFirm(part) && nameTokens(part).some(namesGoods);
  const parts = name
    .split(SIGN)
    .map((part) => foldSpelling(part).replace(TITLES, ""))
    .filter((part) => part.includes(" ") && !mayBeGoods(part));
  // Nobody shortens a person's name together with its note: "Ahmed 2" isn't "Ahmed Khan 2".
  const isShortened = isFirm(recorded) || recorded.replace(TITLES, "") === parts[0];
  const shortened = new Set(isShortened ? [recorded, ...parts] : parts);
  return [namesIn(recorded), ...[...shortened].flatMap(withShorterForms)];
}

const isFirm = (name: string): boolean => FIRM_WORDS.has(name.split(" ", 1)[0]!);

function withShorterForms(name: string): string[][][] {
  const names = namesIn(name);
  return [names, ...(isFirm(name) ? beginningsOf(names) : withoutMiddle(names))];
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
