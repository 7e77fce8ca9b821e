import { normalizeArabic } from "../../../foundation/text.ts";
import { memoized } from "../../../memo.ts";
import { type NamedItem } from "./specs.ts";
import { canonicalWord } from "./vocabulary.ts";
import { prepareName, withoutSizes } from "./written-sizes.ts";

const words = (list: string) => list.split(" ");

const STOP_WORDS = new Set(
  words("من مع في علي عدد نوع حبه حبات قطعه كرتون with for and the of pcs pc piece"),
);

/** Colours and finishes. */
export const COLOR_WORDS: ReadonlySet<string> = new Set([
  ...words("ابيض اسود احمر ازرق اصفر اخضر رمادي بني ذهبي فضي كروم برتقالي بيج وردي بنفسجي شفاف مطفي لامع"),
  ...words("جولد سلفر سيلفر نيكل"),
  ...words("white black red blue yellow green grey gray gold silver chrome matt matte glossy brown beige"),
]);

/**
 * Words that qualify a thing without saying what it is. Some also stand here without their first letters, since
 * `nameTokens` takes these for an article: «الماني» becomes «ماني».
 */
export const DESCRIPTIVE_WORDS: ReadonlySet<string> = new Set([
  ...COLOR_WORDS,
  ...words("صيني تركي ايطالي الماني ماني اسباني تايلندي سعودي هندي كوري ياباني برازيلي سوري مصري اماراتي"),
  ...words("اصلي تايواني فرنسي امريكي ماليزي اوروبي محلي"),
  ...words("china chinese turkish italian german spanish indian korean japanese original"),
  ...words("صغير كبير وسط عريض ثقيل خفيف طويل قصير عادي small large medium heavy light long short"),
  ...words("ستانلس استانلس ستيل حديد المنيوم منيوم الومنيوم ومنيوم المونيوم مونيوم"),
  ...words("خشب خشبي بلاستيك بلاستك نحاس نحاسي"),
  ...words("stainless steel iron aluminium aluminum wood plastic brass"),
]);

/** The longest name that is remembered, since whole requests would only fill the memory. */
const LONGEST_REMEMBERED = 200;

/** The words of a name that tell things apart, in order; the first says what the thing is. Read only. */
export function nameTokens(name: string | null | undefined): readonly string[] {
  if (!name) return [];
  return name.length > LONGEST_REMEMBERED ? readTokens(name) : rememberedTokens(name);
}

/** Numbers and single characters, except for letters that tell a shape or grade: a "P trap", a "U bolt". */
const MEANINGLESS = /^(?:\d+|[^b-wyz]?)$/u;

/** Behind these words "cement" is glue. */
const GLUED: ReadonlySet<string | undefined> = new Set(words("pvc upvc pipe tile solvent contact rubber"));

const readTokens = (name: string): readonly string[] =>
  normalizeArabic(withoutSizes(prepareName(name)))
    .split(" ")
    .map((word, at, all) => (word === "cement" && GLUED.has(all[at - 1]) ? "glue" : word))
    .map((word) => (word.length >= 5 && word.startsWith("ال") ? word.slice(2) : word))
    .filter((word) => !MEANINGLESS.test(word) && !STOP_WORDS.has(word));
const rememberedTokens = memoized(readTokens);

/** The first word after the head that says which kind it is; English words and model codes don't. */
export const typeWord = (tokens: readonly string[]): string | null =>
  tokens.find((word, i) => i > 0 && !DESCRIPTIVE_WORDS.has(word) && !/[a-z0-9]/.test(word)) ?? null;

export const familyHead = (name: string | null | undefined): string | null => nameTokens(name)[0] ?? null;

export function canonicalHead(name: string | null | undefined): string | null {
  const head = familyHead(name);
  return head === null ? null : canonicalWord(head);
}

/** Whether two names are of the same kind of goods, whichever words of the trade they use. */
export function sameFamily(a: readonly string[], b: readonly string[]): boolean {
  if (a.length === 0 || b.length === 0 || canonicalWord(a[0]!) !== canonicalWord(b[0]!)) return false;
  const typeA = typeWord(a);
  const typeB = typeWord(b);
  return typeA === null || typeB === null || holdsWord(b, typeA) || holdsWord(a, typeB);
}

const holdsWord = (tokens: readonly string[], word: string): boolean =>
  tokens.some((token) => canonicalWord(token) === canonicalWord(word));

/** How far two names agree word by word, from 0 to 1; earlier words weigh more. */
export function nameFit(a: readonly string[], b: readonly string[]): number {
  const weightsA = tokenWeights(a);
  const weightsB = tokenWeights(b);
  let smaller = 0;
  let larger = 0;
  for (const [word, weight] of weightsA) {
    const other = weightsB.get(word) ?? 0;
    smaller += Math.min(weight, other);
    larger += Math.max(weight, other);
  }
  for (const [word, weight] of weightsB) if (!weightsA.has(word)) larger += weight;
  return larger === 0 ? 0 : smaller / larger;
}

function tokenWeights(tokens: readonly string[]): Map<string, number> {
  const weights = new Map<string, number>();
  tokens.forEach((word, i) => {
    if (!weights.has(word)) weights.set(word, 1 / (i + 1));
  });
  return weights;
}

/** The tokens of an item's two names; an item without an English name has none there. */
export interface ItemTokens {
  arabic: readonly string[];
  english: readonly string[];
}

export const itemTokens = ({ nameAr, nameEn }: NamedItem): ItemTokens => ({
  arabic: nameTokens(nameAr),
  english: nameTokens(nameEn),
});

/**
 * The better fit of the Arabic and the English names; null where neither pair is of one family. English names end with
 * the thing, so they count only where both Arabic names begin with the same thing: "Wood Glue" is no "Wood Screw".
 */
export const familyFit = (a: NamedItem, b: NamedItem): number | null =>
  tokensFit(itemTokens(a), itemTokens(b));

export function tokensFit(a: ItemTokens, b: ItemTokens): number | null {
  const arabic = sameFamily(a.arabic, b.arabic) ? nameFit(a.arabic, b.arabic) : null;
  const isSameThing = canonicalWord(a.arabic[0] ?? "") === canonicalWord(b.arabic[0] ?? "");
  const english = isSameThing && sameFamily(a.english, b.english) ? nameFit(a.english, b.english) : null;
  return arabic === null || english === null ? (arabic ?? english) : Math.max(arabic, english);
}

export function colorsDiffer(a: readonly string[], b: readonly string[]): boolean {
  const colorsA = a.filter((word) => COLOR_WORDS.has(word));
  return colorsA.length > 0 && b.some((word) => COLOR_WORDS.has(word)) && !colorsA.some((c) => b.includes(c));
}
