import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { phraseReader } from "../phrases.ts";

interface TradeWord {
  word: string;
  /** What the catalogue calls the goods. */
  system: string;
  english: string;
  forms?: readonly string[];
}

/** What customers and salesmen call goods that the catalogue has under another name. */
export const SYSTEM_LANGUAGE: readonly TradeWord[] = [
  {
    word: "محبس عدم رجوع",
    system: "رداد",
    english: "check valve",
    forms: ["صمام عدم رجوع", "بلف عدم رجوع", "عدم رجوع"],
  },
  { word: "طبة", system: "سدة", english: "pipe plug", forms: ["طبات"] },
  { word: "قسام", system: "تيه", english: "tee", forms: ["قسامات"] },
  { word: "أنبوب", system: "ماسورة", english: "pipe", forms: ["أنابيب"] },
  { word: "كوع 90", system: "كوع زاوية", english: "90-degree elbow", forms: ["كوع 90 درجة"] },
  { word: "كوع 45", system: "كوع فاتح", english: "45-degree elbow", forms: ["كوع 45 درجة"] },
  { word: "سدة تسليك", system: "كوع باب بسدة", english: "cleanout elbow", forms: ["طبة تسليك"] },
  { word: "قفز", system: "قفيز", english: "clamp" },
  {
    word: "تنظيف",
    system: "سدة قلاويز",
    english: "threaded cleanout plug",
    forms: ["سدة تنظيف", "طبة تنظيف", "فتحة تنظيف"],
  },
  { word: "تيش", system: "سيخ حديد", english: "steel rod" },
  {
    word: "سدة باب كلين اوت",
    system: "سدة قلاويز",
    english: "threaded cleanout plug",
    forms: ["طبة باب كلين اوت", "باب كلين اوت", "سدة كلين اوت", "كلين اوت", "clean out", "cleanout"],
  },
  { word: "علبة غسيل", system: "منظف", english: "cleanout" },
  { word: "فيشر حديد", system: "خابور حديد", english: "metal anchor" },
  { word: "كوع عادي", system: "كوع زاوية", english: "90-degree elbow" },
  {
    word: "زاوية س تشينل",
    system: "حديد شنل",
    english: "steel C-channel",
    forms: ["زاوية سي تشينل", "زاوية c تشينل", "سي تشينل", "c channel"],
  },
  {
    word: "لوحة",
    system: "طبلون",
    english: "distribution board",
    forms: ["لوحات", "لوحة توزيع", "لوحة كهرباء"],
  },
];

/** Words that only occur in other goods' names: they are understood, but not worth a line in the glossary. */
const LOOSE_WORDS: readonly Pick<TradeWord, "word" | "system" | "forms">[] = [
  { word: "فيشر", system: "خابور" },
  { word: "تشينل", system: "شنل" },
];

/** One form for all writings of a word, without its article. */
const wordKey = (word: string) => normalizeArabic(normalizeDigits(word)).replace(/^ال(?=.{3})/, "");

const readPhrases = phraseReader(
  [...SYSTEM_LANGUAGE, ...LOOSE_WORDS]
    .flatMap(({ word, forms = [], system }) =>
      [word, ...forms].map((phrase) => ({ words: phrase.split(" ").map(wordKey), system })),
    )
    .sort((a, b) => b.words.length - a.words.length),
);

/** The text in words and trade phrases as written, each phrase with the catalogue's word for it. */
function segmentsOf(text: string): { said: string; system: string | null }[] {
  const words = text.trim().split(/\s+/);
  return readPhrases(words.map(wordKey)).map(({ start, length, phrase }) => ({
    said: words.slice(start, start + length).join(" "),
    system: phrase?.system ?? null,
  }));
}

export const systemLanguageMatches = (text: string): { said: string; system: string }[] =>
  segmentsOf(text).flatMap(({ said, system }) => (system === null ? [] : [{ said, system }]));

const MAX_VARIANTS = 3;

/** The text in the catalogue's words; again where that makes another trade phrase, as "طبات تسليك" does. */
export function systemLanguageVariants(text: string): string[] {
  const variants: string[] = [];
  const seen = new Set([wordKey(text)]);
  let segments = segmentsOf(text);
  while (variants.length < MAX_VARIANTS && segments.some(({ system }) => system !== null)) {
    const variant = segments.map(({ said, system }) => system ?? said).join(" ");
    const key = wordKey(variant);
    if (seen.has(key)) break;
    seen.add(key);
    variants.push(variant);
    segments = segmentsOf(variant);
  }
  return variants;
}

/** The glossary in one line, for the instructions of an AI model. */
export function systemLanguageLine(): string {
  const words = new Map<string, string[]>();
  for (const { word, system } of SYSTEM_LANGUAGE) words.set(system, [...(words.get(system) ?? []), word]);
  return [...words].map(([system, said]) => `${system} (${said.join(" or ")})`).join(", ");
}
