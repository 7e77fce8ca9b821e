import { DESCRIPTIVE_WORDS } from "../../catalogue/quotes/names/names.ts";
import { foldLetters } from "../../catalogue/quotes/names/prepare-text.ts";
import { type SpecMap } from "../../catalogue/quotes/names/specs.ts";
import { rounded } from "../../foundation/statistics.ts";
import { withNamedWeight } from "./named-weight.ts";
import { OTHER_GOODS } from "./other-goods.ts";
import { PROFILES_AND_BOARDS } from "./profiles-and-boards.ts";
import { type Sides } from "./sides.ts";
import { fixed } from "./size-by-kind.ts";
import { type SizeFacts, type TypeInput } from "./size-facts.ts";
import { ruleWords } from "./size-readers.ts";
import { SIZE_TYPES, type SizeRule } from "./size-types.ts";
import { type SizeTypeKey } from "./vocabulary.ts";

export interface TypeFacts {
  type: SizeTypeKey | null;
  facts: SizeFacts;
}

/** The typical weight and sides of an item by its name, else by its category. */
export function typeFacts(input: TypeInput): TypeFacts {
  const rule = matchRule(input);
  const facts = rule ? rule.facts(input) : usualFacts(input);
  return { type: rule?.key ?? null, facts: presentable(withNamedWeight(facts, input)) };
}

function usualFacts(input: TypeInput): SizeFacts {
  const usual = GROUP_SIZE_DEFAULTS.find(({ word }) => input.group.includes(word));
  return { ...(usual?.facts ?? GENERAL_SIZE_DEFAULT)(input), assumed: true, basis: [] };
}

function presentable(facts: SizeFacts): SizeFacts {
  const side = (cm: number) => Math.max(1, Math.round(cm));
  const [a, b, c] = facts.dims;
  const dims: Sides = [side(a), side(b), side(c)];
  return { ...facts, weightKg: Math.max(0.01, rounded(facts.weightKg, 2)), dims };
}

/** What goods of a category weigh when their name tells nothing; the first word that it holds decides. */
const GROUP_SIZE_DEFAULTS = [
  { word: "سباك", facts: fixed(1, [22, 15, 10], "box") },
  { word: "كهرب", facts: fixed(0.5, [16, 12, 8], "box") },
  { word: "بناء", facts: fixed(6, [35, 25, 20], "box") },
  { word: "عدد", facts: fixed(1.5, [35, 20, 12], "box") },
  { word: "عوازل", facts: fixed(20, [35, 35, 35], "bucket") },
];
const GENERAL_SIZE_DEFAULT = fixed(1, [20, 20, 15], "box");

export function sizeTypeOf(input: TypeInput): SizeTypeKey | null {
  return matchRule(input)?.key ?? null;
}

const KEY_CLASSES = ["inch", "len", "dims", "area", "kg", "ton", "litre", "gallon", "hp", "watt", "ways"];

/** The same for items of one type and sizes, whoever makes them. */
export const similarityKey = (input: TypeInput): string | null => keyOf(typeFacts(input), input.specs);

export function keyOf({ type, facts }: TypeFacts, specs: SpecMap): string | null {
  if (type === null || (type === "profile" && !hasSection(specs))) return null;
  const sizes = KEY_CLASSES.flatMap((cls) => {
    const values = specs.get(cls);
    return values ? [`${cls}:${[...values].sort().join("|")}`] : [];
  });
  return [type, ...(facts.variant ? [facts.variant] : []), ...sizes].join(";");
}

/** Whether a name tells more of a profile than its length, since profiles of 6 m weigh from 1 to 1,000 kg. */
const hasSection = (specs: SpecMap) =>
  KEY_CLASSES.some((cls) =>
    [...(specs.get(cls) ?? [])].some((size) => cls !== "len" || !(Number(size) >= 500)),
  );

/** What is mounted on other goods or joins them: both a "DOOR HINGE" and a "HINGE DOOR" are hinges. */
const PARTS: ReadonlySet<SizeTypeKey | undefined> = new Set([
  "cable_lug",
  "cable_tray",
  "electrical_small",
  "fastener",
  "fitting",
  "floor_drain",
  "flush_part",
  "hardware_small",
  "mixer",
  "seat_cover",
  "switch_socket",
  "valve",
  "waste",
]);
const isPart = ({ rule }: Phrase) => PARTS.has(rule.key);

/** Tools are named with their own parts: a "shovel steel handle" is a shovel. */
const isTool = ({ rule }: Phrase) => rule.key === "hand_tool" || rule.key === "wheelbarrow";

/**
 * The first word that names goods decides: a «خلاط مغسلة» is a mixer. English puts that word last, so the next one takes
 * over there, also behind a colour or material, unless it only tells what a part is for.
 */
function matchRule(input: TypeInput): SizeRule | null {
  const text = singular(input.text);
  // Rules for words that open a name hold up to here: a "seal for window" is no window.
  const lastOpening = text.search(/[ء-ي]| for /);
  let found: Phrase | null = null;
  for (let start = 0; start < text.length;) {
    const next = phraseAt(text, start, input, lastOpening < 0 || start <= lastOpening);
    const isDescription = DESCRIPTIVE_WORDS.has(text.slice(start, endOfWord(text, start)));
    if (found && !(next ? isEnglish(next) : isDescription && !isTool(found))) break;
    if (!found || (next && (isPart(next) || !isPart(found)))) found = next;
    if (found && !isEnglish(found)) break;
    start = endOfWord(text, start + (next?.text.length ?? 0)) + 1;
  }
  return found?.rule ?? null;
}

const isEnglish = ({ text }: Phrase) => /^(?:\d ?)?[a-z]/.test(text);

/** A plural names the same goods as its singular: "hinges", "boxes". */
const singular = (text: string) => text.replace(/(?<=[a-z]{2})(?:(?<=ch|sh|x)es|(?<!s)s)(?= |$)/g, "");

/** The endings of plurals and of single pieces, which are named after the same goods: «وصلات» and «بلوكة». */
const ARABIC_ENDING = /(?<=[ء-ي]{3})(?:ات|ه)$/;

/** «سلك الرباط» is a «سلك رباط». */
const withoutArticles = (text: string) => text.replace(/ ال(?=[ء-ي]{3})/g, " ");

/** More than any phrase has, so that long texts are read as fast as short ones. */
const LONGEST_PHRASE = 60;

function phraseAt(text: string, start: number, input: TypeInput, mayOpen: boolean): Phrase | null {
  const end = endOfWord(text, start);
  const written = text.slice(start, end);
  const stem = written.replace(ARABIC_ENDING, "");
  const forms = stem === written ? [] : [written, stem, `${stem}ه`];
  const word = forms.find((form) => phrasesByWord.has(form)) ?? written;
  const ahead = `${word}${withoutArticles(text.slice(end, end + LONGEST_PHRASE))} `;
  const phrases = phrasesByWord.get(word);
  return (
    phrases?.find((phrase) => ahead.startsWith(`${phrase.text} `) && applies(phrase.rule, input, mayOpen)) ??
    null
  );
}

function endOfWord(text: string, from: number): number {
  const space = text.indexOf(" ", from);
  return space < 0 ? text.length : space;
}

function applies({ groups, notGroups, opens, when }: SizeRule, input: TypeInput, mayOpen: boolean): boolean {
  const isIn = (word: string) => input.group.includes(word);
  if ((opens && !mayOpen) || (groups && !groups.some(isIn)) || notGroups?.some(isIn)) return false;
  return !when || when(input);
}

interface Phrase {
  text: string;
  rule: SizeRule;
}

/** The phrases of all rules under their first word, the longest first and then in the rules' order. */
const phrasesByWord = phrasesOf([...PROFILES_AND_BOARDS, ...OTHER_GOODS, ...SIZE_TYPES]);

/**
 * Price lists also put the thing before what it is for: a "BIT DRILL" is a drill bit. Phrases in their own order come
 * first, since a "link chain" is no "chain link" fence.
 */
function turned({ text, rule }: Phrase): Phrase[] {
  const [, first, last] = /^([a-z]+) ([a-z]+)$/.exec(text) ?? [];
  return first ? [{ text: `${last} ${first}`, rule }] : [];
}

/** A rule with its words in the form in which `TypeInput` holds names and categories. */
function asInNames(rule: SizeRule): SizeRule {
  const { pattern, groups, notGroups } = rule;
  return {
    ...rule,
    pattern: ruleWords(pattern),
    groups: groups?.map(foldLetters),
    notGroups: notGroups?.map(foldLetters),
  };
}

function phrasesOf(rules: readonly SizeRule[]): Map<string, Phrase[]> {
  const written = rules
    .map(asInNames)
    .flatMap((rule) =>
      rule.pattern.split("|").map((text) => ({ text: withoutArticles(singular(text)), rule })),
    );
  const phrases = [...written, ...written.flatMap(turned)].sort((a, b) => b.text.length - a.text.length);
  const byWord = new Map<string, Phrase[]>();
  for (const phrase of phrases) {
    const word = phrase.text.split(" ", 1)[0]!;
    byWord.set(word, [...(byWord.get(word) ?? []), phrase]);
  }
  return byWord;
}
