import { memoized } from "../../../memo.ts";
import { SAME_WORDS } from "./customers-words.ts";

/**
 * The words of customers' quote requests and of the catalogue's item names: building materials, plumbing and
 * electrical supplies in Gulf Arabic with some English. All are written as `normalizeArabic` leaves them.
 */

/** Each unit with its words, in the order of quote drafts. More ways to write one go into `WRITTEN_UNITS`. */
// Take a new unit's words out of `SIZE_WORDS` in `written-counts.ts`, which win silently.
export const QUOTE_UNITS = {
  pc: ["حبه", "حبات", "حب", "قطعه", "قطع", "عدد", "pcs", "pc", "piece", "pieces"],
  carton: ["كرتون", "كراتين", "كرتونه", "ctn", "carton", "cartons"],
  box: ["علبه", "علب", "box", "boxes"],
  bag: ["كيس", "اكياس", "شكاره", "bag", "bags"],
  roll: ["لفه", "لفات", "رول", "roll", "rolls"],
  m: ["متر", "امتار", "م", "m", "meter", "metre", "meters", "metres"],
  set: ["طقم", "اطقم", "set", "sets"],
  dozen: ["درزن", "دزينه", "dozen"],
  pack: ["باكيت", "باكت", "بكت", "pack", "packet"],
  bucket: ["سطل", "جردل", "bucket"],
  kg: ["كيلو", "كجم", "كغ", "kg"],
  ton: ["طن", "ton"],
} as const satisfies Record<string, readonly string[]>;
export type QuoteUnit = keyof typeof QUOTE_UNITS;
export const QUOTE_UNIT_KEYS = Object.keys(QUOTE_UNITS) as QuoteUnit[];

export const UNIT_INDEX: ReadonlyMap<string, QuoteUnit> = new Map(
  QUOTE_UNIT_KEYS.flatMap((unit) => QUOTE_UNITS[unit].map((word) => [word, unit] as const)),
);

export const NUMBER_WORDS: ReadonlyMap<string, number> = new Map([
  ["واحد", 1],
  ["واحده", 1],
  ["اثنين", 2],
  ["اثنان", 2],
  ["ثنين", 2],
  ["ثلاث", 3],
  ["ثلاثه", 3],
  ["اربع", 4],
  ["اربعه", 4],
  ["خمس", 5],
  ["خمسه", 5],
  ["ست", 6],
  ["سته", 6],
  ["سبع", 7],
  ["سبعه", 7],
  ["ثمان", 8],
  ["ثمانيه", 8],
  ["تسع", 9],
  ["تسعه", 9],
  ["عشر", 10],
  ["عشره", 10],
]);

/** Words of asking and politeness that may stand before an item. */
export const LEADING_FILLER: ReadonlySet<string> = new Set([
  "ابغي",
  "ابغا",
  "ابي",
  "نبي",
  "نبغي",
  "اريد",
  "نريد",
  "محتاج",
  "محتاجين",
  "مطلوب",
  "ارسل",
  "ارسلي",
  "ممكن",
  "لو",
  "سمحت",
  "please",
]);

/** Words that never tell what the item is. */
export const FILLER: ReadonlySet<string> = new Set([
  ...LEADING_FILLER,
  "مشروع",
  "نوع",
  "ماركه",
  "brand",
  "لون",
  "طول",
  "مقاس",
  "عدد",
  "حجم",
  "الي",
  "او",
  "و",
  "فتحه",
  "حق",
  "من",
  "مع",
  "في",
  "ونص",
  "ونصف",
  "وربع",
]);

/** The phrases with which a request or a line opens. */
export const REQUEST_OPENERS: readonly string[] = [
  "تسعيره",
  "تسعير",
  "عرض سعر",
  "عرض اسعار",
  "سعر",
  "اسعار",
  "الطلب",
  "الطلبيه",
  "للطلب",
  "للطلبيه",
  "هذا",
  "هذي",
  "هذه",
];

/** Chat that is no item when it carries no quantity. Each is the start of a text, not a whole word. */
export const NON_ITEM_PREFIXES: readonly string[] = [
  "السلام",
  "سلام",
  "مرحبا",
  "هلا",
  "صباح",
  "مساء",
  "شكرا",
  "يعطيك",
  "الله",
  "تحياتي",
  "تم ارسال",
  "تنزل",
  "ان شاء",
  "انشاء",
  "اليوم",
  "بكره",
  "غدا",
  "عاجل",
  "التوصيل",
  "توصيل",
  "طلبات",
  "الدور",
  ...REQUEST_OPENERS,
  "التالي",
  "كالتالي",
];

/**
 * What consecutive words mean together; the first that fits wins. Their words match by canonical form.
 * A token with "_" names a compound for which there is no single word.
 */
export const PHRASES: readonly (readonly [phrase: string, token: string])[] = [
  ["مفتاح طبلون", "قاطع"],
  ["طبلون توزيع", "طبلون"],
  ["طبلون كهرباء", "طبلون"],
  ["كتم صوت", "كتم_صوت"],
  ["عازل صوت", "كتم_صوت"],
  ["تي تي", "تي"],
  ["طبه تسليك", "تسليك"],
  ["غطاء تسليك", "تسليك"],
  ["فتحه تسليك", "تسليك"],
  ["غطاء صيانه", "غطاء_صيانه"],
  ["فتحه صيانه", "غطاء_صيانه"],
  ["محبس زاويه", "محبس_زاويه"],
  ["سلك كهرباء", "سلك"],
  ["electrical سلك", "سلك"],
  ["سلك رباط", "سلك_رباط"],
  ["مربط سلك", "مربط"],
  ["رباط سلك", "مربط"],
  ["شريط عازل", "شطرطون"],
  ["شريط لاصق كهرباء", "شطرطون"],
  ["جلبه مرنه", "لي_مرن"],
  ["لي مرن", "لي_مرن"],
  ["مضخه غطاس", "غطاس"],
  ["تي واي", "واي"],
  ["تي سنتر", "تي"],
  ["راس هواء", "تنفيس_هواء"],
  ["راس هوائي", "تنفيس_هواء"],
  ["محبس هواء", "تنفيس_هواء"],
  ["غراء بلاط", "غراء_بلاط"],
  ["صفايه طوليه", "صفايه_طوليه"],
  ["محبس عدم رجوع", "رداد"],
  ["عدم رجوع", "رداد"],
  ["كوع باب بسده", "تسليك"],
  ["طبه قلاويز", "تنظيف"],
  ["طبه باب كلين اوت", "تنظيف"],
  ["طبه كلين اوت", "تنظيف"],
  ["باب كلين اوت", "تنظيف"],
  ["كلين اوت", "تنظيف"],
  ["طبه تنظيف", "تنظيف"],
  ["فتحه تنظيف", "تنظيف"],
  ["سيخ حديد", "تيش"],
  ["علبه منظف", "منظف"],
  ["حديد شنل", "شنل"],
  ["زاويه سي شنل", "شنل"],
  ["زاويه شنل", "شنل"],
  ["سي شنل", "شنل"],
];

/**
 * Abbreviations as people write them by ear, and in Latin letters: both are one word. Of two ways by ear the usual one
 * comes last.
 */
export const SPOKEN_ABBREVIATIONS: readonly (readonly [spoken: string, written: string])[] = [
  ["يو بي في سي", "upvc"],
  ["سي بي في سي", "cpvc"],
  ["بي في سي", "pvc"],
  ["بي بي ار", "ppr"],
  ["ام دي اف", "mdf"],
  ["ليدات", "led"],
  ["ليد", "led"],
];

/** Families of words for one thing: spellings, plurals and English. The first word is the head. */
export const SYNONYMS: readonly (readonly string[])[] = [
  ["غطاس", "غاطس", "غاطسه", "غطاسات", "submersible"],
  ["مضخه", "طرمبه", "دينمو", "pump"],
  ["عوامه", "عوامات", "فلوت", "float"],
  ["طبلون", "طبالين", "بورد", "board", "لوحه", "لوحات"],
  ["قاطع", "قواطع", "بريكر", "breaker", "mcb"],
  ["سلك", "اسلاك", "كيبل", "كابل", "كوابل", "wire", "cable"],
  ["لي", "ليات", "خرطوم", "هوز", "conduit", "hose"],
  ["شطرطون", "شطرتون", "تيب", "tape"],
  ["جلبه", "جلب", "وصله", "coupling", "socket"],
  ["كوع", "اكواع", "كيعان", "elbow"],
  ["واي", "y", "wye"],
  ["تي", "تيه", "tee", "قسام", "قسامات"],
  ["صفايه", "صفايات", "بالوعه", "drain"],
  ["محبس", "محابس", "صمام", "بلف", "valve"],
  ["غراء", "غرا", "لاصق", "glue", "cement"],
  ["منظف", "منضف", "cleaner", "primer", "غسيل"],
  ["مسمار", "مسامير", "برغي", "براغي", "screw", "screws"],
  ["مربط", "مرابط", "ties"],
  ["شحم", "جريس", "grease", "lubricant"],
  ["ماسوره", "مواسير", "انبوب", "انابيب", "pipe"],
  ["زاويه", "زوايه"],
  ["تفلون", "تفيلون", "تيفلون", "teflon", "ptfe"],
  ["طبه", "طبات", "سده", "سداده", "سدادات", "cap"],
  ["نبل", "نيبل", "nipple"],
  ["نقاص", "مسلوب", "reducer"],
  ["رداد", "ردادات", "رداده"],
  ["قفيز", "قفز", "قفايز"],
  ["خابور", "خوابير", "فيشر", "فشر", "fischer"],
  ["شنل", "تشينل", "شانل", "channel"],
  ["سيخ", "اسياخ"],
];

export const SYNONYM_INDEX: ReadonlyMap<string, string> = new Map(
  SYNONYMS.flatMap((family) => family.map((word) => [word, family[0]!] as const)),
);

/** The head of each word's family. Of a word in both tables the customers' meaning counts: "cement" is rarely glue. */
export const FAMILY_HEADS: ReadonlyMap<string, string> = new Map(
  [...SYNONYMS, ...SAME_WORDS].flatMap((family) => family.map((word) => [word, family[0]!] as const)),
);

/** The plural ending of "elbows" and "brushes"; "brass" and "gas" have none. */
const ENGLISH_PLURAL = /(?<=ss|x|ch|sh)es$|(?<=[a-z]{2}[b-hj-np-rtv-z])s$/;
/** The plural ending of «لمبات», whose singular is «لمبه», and of «كيبلات», whose singular is «كيبل». */
const ARABIC_PLURAL = /(?<=\p{L}{2})ات$/u;

/**
 * The head of a word's family, or the word itself when it has none, in the singular. Outside the families every «ات»
 * becomes «ه», also that of «خلاطات», as `bestHit` knows.
 */
export const canonicalWord = memoized((word): string => {
  const single = word.replace(ENGLISH_PLURAL, "").replace(ARABIC_PLURAL, "ه");
  const stem = word.replace(ARABIC_PLURAL, "");
  return FAMILY_HEADS.get(word) ?? FAMILY_HEADS.get(single) ?? FAMILY_HEADS.get(stem) ?? single;
});

/** The catalogue's own spelling of some canonical words. */
export const CATALOG_SPELLING: ReadonlyMap<string, string> = new Map([
  ["بيدرولو", "بدرولو"],
  ["جوانت", "جوانات"],
]);

export interface QuoteAttribute {
  cls: string;
  /** Heads of the families to whose lines the class belongs; without them it belongs to every line. */
  families?: readonly string[];
  values: readonly (readonly [value: string, words: readonly string[]])[];
}

export const QUOTE_ATTRIBUTES: readonly QuoteAttribute[] = [
  {
    cls: "colour",
    values: [
      ["black", ["اسود", "سوداء", "سودا", "black"]],
      ["red", ["احمر", "حمراء", "حمرا", "red"]],
      ["yellow", ["اصفر", "صفراء", "صفرا", "yellow"]],
      ["blue", ["ازرق", "زرقاء", "زرقا", "blue"]],
      ["green", ["اخضر", "خضراء", "خضرا", "green"]],
      ["white", ["ابيض", "بيضاء", "بيضا", "white"]],
      ["grey", ["رمادي", "رصاصي", "grey", "gray"]],
      ["brown", ["بني", "brown"]],
    ],
  },
  {
    cls: "temperature",
    values: [
      ["hot", ["حار", "ساخن", "hot"]],
      ["cold", ["بارد", "cold"]],
    ],
  },
  {
    cls: "angle",
    families: ["كوع"],
    values: [
      ["90", ["زاويه", "قائم", "عادي", "90"]],
      ["45", ["مفتوح", "فاتح", "منفرج", "45"]],
    ],
  },
];
