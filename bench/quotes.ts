import { prepareEntry } from "../domain/src/catalogue/quotes/matching/entries.ts";
import { entryFinder } from "../domain/src/catalogue/quotes/matching/entry-index.ts";
import { rankEntries } from "../domain/src/catalogue/quotes/matching/match.ts";
import { canonicalTokens } from "../domain/src/catalogue/quotes/names/item-phrase.ts";
import { nameTokens } from "../domain/src/catalogue/quotes/names/names.ts";
import { extractAttributes, extractSpecs, sizePhrases } from "../domain/src/catalogue/quotes/names/specs.ts";
import {
  analyseDeadStock,
  profileItem,
  type StockedItem,
} from "../domain/src/catalogue/quotes/offers/dead-stock.ts";
import { parseRequest } from "../domain/src/catalogue/quotes/reading/request.ts";
import { normalizeArabic } from "../domain/src/foundation/text.ts";
import { mulberry32 } from "../domain/src/purchasing/demand/statistics.ts";
import { type Measure, medianMs } from "./measure";

export function benchQuotes(): Measure[] {
  const catalogue = largeCatalogue(20_000);
  return [deadStock(catalogue), matching(catalogue), ...hostileTexts()];
}

const words = (list: string) => list.split(" ");
const HEADS = words(
  "كوع تي جلبه محبس ماسوره سلك قاطع مضخه مغسله بلاط مسمار خلاط صفايه شريط مفتاح لمبه دهان غراء مروحه سخان",
);
const TYPES = words("ضغط صرف كروي زاويه معلقه ارضي مخفي خارجي حديد نحاس كهرباء مطبخ حمام سقفي عادي");
const COLORS = words("ابيض اسود رمادي كروم احمر");
const SIZES = [
  "1/2 بوصه",
  "3/4 بوصه",
  "1 بوصه",
  "2 بوصه",
  "4 بوصه",
  "20 مم",
  "25 مم",
  "50 مم",
  "60x60",
  "32 امبير",
];
const GRADES = ["standard", "heavy duty", "deluxe"];

/** A thousand items of each kind, half of them selling and half of them not: many more pairs than in a real shop. */
function largeCatalogue(size: number): StockedItem[] {
  const random = mulberry32(1);
  const pick = (values: readonly string[]) => values[Math.floor(random() * values.length)]!;
  return Array.from({ length: size }, (_, i) => {
    const price = Math.round(500 * 40 ** random()) / 100;
    const isSelling = random() < 0.5;
    return {
      itemCode: `I-${i}`,
      nameAr: `${pick(HEADS)} ${pick(TYPES)} ${pick(SIZES)} ${pick(COLORS)} موديل${i % 50}`,
      nameEn: i % 2 === 0 ? null : `item ${pick(GRADES)} model${i % 50}`,
      category: "مواد بناء",
      unit: "حبة",
      status: "active",
      price,
      cost: Math.round(price * 70) / 100,
      s6: isSelling ? 100 : 0,
      stagnantQty: isSelling ? 0 : 10,
      lastSaleMonth: isSelling ? "2026-03" : "2025-03",
    };
  });
}

function deadStock(catalogue: StockedItem[]): Measure {
  const start = performance.now();
  const { summary } = analyseDeadStock(catalogue, "2026-03");
  return {
    name: "dead stock among 20,000 items",
    ms: performance.now() - start,
    limitMs: 10_000,
    baseline: "telling what each item is",
    baselineMs: medianMs(() => catalogue.forEach(profileItem)),
    holds: summary.ready > 5000,
  };
}

function matching(catalogue: StockedItem[]): Measure {
  const entries = catalogue.map(prepareEntry);
  const request = catalogue.slice(0, 200).map(({ nameAr }, i) => `${i + 1} ${nameAr}`);
  const { lines } = parseRequest(request.join("\n"));
  const find = entryFinder(entries);
  const match = () => lines.map((line) => rankEntries(line, find(line)));
  return {
    name: "200 lines against 20,000 prepared items",
    ms: medianMs(match),
    limitMs: 500,
    baseline: "one line without the index",
    baselineMs: medianMs(() => rankEntries(lines[0]!, entries)),
    holds: match().filter((found) => found.length > 0).length === 200,
  };
}

const TEXT_LENGTH = 20_000;
/** Repeated, these make careless expressions go over the same text again and again. */
const HOSTILE = [
  " ",
  "1",
  "1 ",
  "1x",
  "1-",
  "- 1 ",
  "1/",
  "1,",
  "م",
  "و ",
  "مقاس ",
  "ضغط 40 ",
  "مخرج ",
  "[",
  "(",
  "\n",
  "+ ",
  "@",
  "🙂",
  "\u0652\u064B",
  "\u0301\u0316",
  "today ",
  "price and ",
  "can i 5 pcs ",
  "يا ابو ",
  "السلام عليكم ورحمة الله ",
  "ثلاث ",
  "مية وعشرين ",
];
const BEFORE_A_GAP = ["1", "مقاس", "1 و", "10 كوع"];

const TEXT_FUNCTIONS: Record<string, (text: string) => unknown> = {
  extractSpecs,
  extractAttributes,
  sizePhrases,
  nameTokens,
  canonicalTokens,
  parseRequest: (text) => parseRequest(text, 100),
};

/** The slowest answer of each function to texts that mean no good. */
function hostileTexts(): Measure[] {
  const texts = [
    ...HOSTILE.map((part) => part.repeat(TEXT_LENGTH).slice(0, TEXT_LENGTH)),
    ...BEFORE_A_GAP.map((start) => `${start.padEnd(TEXT_LENGTH - 1)}z`),
  ];
  const slowest = (read: (text: string) => unknown) =>
    Math.max(...texts.map((text) => medianMs(() => read(text))));
  const baselineMs = slowest(normalizeArabic);
  return Object.entries(TEXT_FUNCTIONS).map(([name, read]) => ({
    name: `${name} of 20,000 characters`,
    ms: slowest(read),
    limitMs: 100,
    baseline: "folding the letters",
    baselineMs,
  }));
}
