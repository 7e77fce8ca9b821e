import { normalizeArabic } from "../../../foundation/text.ts";
import { countedUnit, isPieceWord } from "../names/quote-units.ts";
import { NUMBER_WORDS } from "../names/vocabulary.ts";
import { QUANTITY_WORDS } from "./columns.ts";
import { isCount } from "./written-counts.ts";

const words = (list: string) => list.split(" ");

const TENS: ReadonlyMap<string, number> = new Map(
  words("عشرين ثلاثين اربعين خمسين ستين سبعين ثمانين تسعين").map((word, at) => [word, 10 * at + 20]),
);
const SCALES: ReadonlySet<string> = new Set([
  ...words("ميه مئه مائه ميات مئات الف الاف"),
  ...words("ثلاثميه اربعميه خمسميه ستميه سبعميه ثمانميه تسعميه"),
  ...words("ثلاثمئه اربعمئه خمسمئه ستمئه سبعمئه ثمانمئه تسعمئه"),
  ...words("ثلاثمائه اربعمائه خمسمائه ستمائه سبعمائه ثمانمائه تسعمائه"),
]);
/** Any word of a number, each as it may follow a «و». */
const NUMBERS: ReadonlySet<string> = new Set([
  ...NUMBER_WORDS.keys(),
  ...TENS.keys(),
  ...SCALES,
  ...words("عشرون ثلاثون اربعون خمسون ستون سبعون ثمانون تسعون ميتين مئتين مائتين الفين"),
]);

const ENGLISH: ReadonlyMap<string, number> = new Map([
  ...words("one two three four five six seven eight nine ten eleven twelve").map(
    (word, at) => [word, at + 1] as const,
  ),
  ...words("twenty thirty forty fifty sixty seventy eighty ninety").map(
    (word, at) => [word, 10 * at + 20] as const,
  ),
]);

/** Whether a word in front of an item may tell how many. */
export const isNumberWord = (word: string): boolean =>
  NUMBER_WORDS.has(normalizeArabic(word)) || ENGLISH.has(word.toLowerCase());

/**
 * How many words behind a number belong to it: all three of «ميه و عشرين» behind «ثلاث». Without «و» only a ten,
 * hundreds and thousands do, since «واحد ثلاث فاز قاطع» is one breaker.
 */
export function restOfNumber(behind: readonly string[]): number {
  let end = 0;
  for (;;) {
    const word = withoutSigns(behind[end]);
    if (word === "و" && NUMBERS.has(withoutSigns(behind[end + 1]))) end += 2;
    else if (SCALES.has(word) || isAdded(word) || (end === 0 && /^عشره?$/.test(word))) end++;
    else return end;
  }
}

const withoutSigns = (word = "") => word.replace(/\P{L}{1,3}$/u, "");
const isAdded = (word: string) => word.startsWith("و") && NUMBERS.has(word.slice(1));

/** A closet of «قطعه واحده» and a mixer of «ثلاث قطع» are kinds. */
const countsPieces = (word = "") =>
  isPieceWord(word) || (isCount(countedUnit(word)) && !/^قطعه?$/.test(word));

/**
 * How many "two pumps" or "one box" are. A "two door cabinet" and "two sides tape" are kinds, and a person tells how many
 * "twenty five bags" are.
 */
function englishCount(words: readonly string[], at: number): number | undefined {
  const wordAt = (place: number) => words[place]?.toLowerCase() ?? "";
  const count = ENGLISH.get(wordAt(at));
  const before = wordAt(at - 1);
  if (count === undefined || /^(?:hundred|thousand|and)$/.test(before) || ENGLISH.has(before))
    return undefined;
  const next = wordAt(at + 1);
  const isPlural = at === 0 && /[^s]s$/.test(next) && /^(?:\P{L}.*|of|for|with|)$/u.test(wordAt(at + 2));
  return isPlural || (next !== "piece" && countsPieces(next)) ? count : undefined;
}

/**
 * «كوع خمس حبات», «عشرين حبه», «كوع عدد خمسه» and «كوع حبه واحده» in digits. «مفتاح اتجاه واحد» is a kind, too, and a
 * person tells how many «خمسه عشر حبه» are.
 */
export function withSpokenCounts(words: readonly string[]): readonly string[] {
  const written: string[] = [];
  for (const [at, word] of words.entries()) {
    const english = englishCount(words, at);
    if (english !== undefined) {
      written.push(String(english));
      continue;
    }
    const count = TENS.get(word) ?? (at > 0 ? NUMBER_WORDS.get(word) : undefined);
    const before = words[at - 1] ?? "";
    if (count === undefined || before === "و" || NUMBERS.has(before) || isAdded(before)) written.push(word);
    else if (QUANTITY_WORDS.includes(before)) {
      written.push(restOfNumber(words.slice(at + 1, at + 3)) > 0 ? word : String(count));
    } else if (count > 1) written.push(countsPieces(words[at + 1]) ? String(count) : word);
    else if (countsPieces(before)) written.splice(-1, 1, "1", before);
    else written.push(word);
  }
  return written;
}
