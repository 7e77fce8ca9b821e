import { memoized } from "../../../memo.ts";
import { prepareRequest } from "../names/prepare-text.ts";
import { COUNTED_UNITS, countedUnit, isPieceWord } from "../names/quote-units.ts";
import { type QuoteUnit } from "../names/vocabulary.ts";
import { SIZE_UNITS } from "../names/written-sizes.ts";
import { PRICE_WORDS, QUANTITY_WORDS, UNIT_WORDS } from "./columns.ts";
import { namesGoods } from "./common-goods.ts";

/**
 * Whether a unit counts pieces or packs. Behind an item's name kilograms and tons tell the size of its bag, and metres may
 * tell the length of a piece.
 */
export const isCount = (unit: QuoteUnit | null): boolean =>
  unit !== null && unit !== "kg" && unit !== "ton" && unit !== "m";

/** Whether a unit only measures. Gallons don't, since paint is sold by them, nor outlets, which are items. */
const onlyMeasures = ({ cls, words }: (typeof SIZE_UNITS)[number]) =>
  cls !== "gallon" && cls !== "outlets" && !words.some(countedUnit);
const SIZE_WORDS = [
  ...SIZE_UNITS.filter(onlyMeasures).flatMap(({ words }) => words),
  ...["core", "cores", "pin", "pins", "module", "modules", "phase", "gauge", "awg", "فاز"],
  ...["degree", "degrees", "deg", "درجه"],
  ...["port", "ports", "uf", "mfd"],
  // Packs that hold no fixed amount, so a person tells how much is asked for.
  ...["طبليه", "طبليات", "طبالي", "باليت", "بالت", "بالته", "بالتات"],
  ...["ربطه", "ربطات", "حزمه", "حزم", "شده", "شدات", "عود", "اعواد"],
  ...["pallet", "pallets", "bundle", "bundles", "bdl"],
  "(?:m|met(?:er|re)s?) (?:long|length)",
]
  .filter((word) => word !== "l")
  .join("|");
const SIZE_WORD = new RegExp(`^[-\\s]*(?:['’°]|(?:${SIZE_WORDS})(?![\\p{L}\\d]))`, "iu");

/** Whether a text makes a number in front of it a size: nobody asks for 4 inches, but for a 4-inch elbow. */
export const startsWithSizeUnit = (text: string): boolean => SIZE_WORD.test(text);

const countingWords = COUNTED_UNITS.filter((word) => isCount(countedUnit(word)))
  .map((word) => word.replace(/ه$/, "[هة]"))
  .join("|");
/** The marks in «كوع -40 حبة», «كوع =40 حبة» and «كوع (40 حبة)». */
const MARKS_OF_COUNT = new RegExp(
  `(?<=\\s|\\p{L})[-–—=([]+(?=\\p{Nd}[\\p{Nd}.,]*\\s*(?:${countingWords})(?!\\p{L}))`,
  "giu",
);

/**
 * A count right behind a cross, as in «كوع 4 بوصه ×6» and "elbow 4 inch x6 pcs". In "x6 m" stands a length, and in «برغي 5
 * مم × 50» the cross joins two sides.
 */
export const COUNT_BEHIND_CROSS = new RegExp(`[ (][x×]\\d+(?: (?:${countingWords})(?!\\p{L})|[ )]*$)`, "iu");

/** An L right behind the number in front means litres, as in "3L geyser"; "3 L corner" asks for three. */
const LITRES = /^(\P{L}*\p{Nd})l(?!\p{L})/iu;

const amount = String.raw`(?<![\p{L}\d.])\d+(?:\.\d+)?(?![\d.])`;
/** In «جرس 2 حبه» stands no «رس», but "6xSAR 35" holds a price. */
export const RIYALS = String.raw`(?<![^\P{L}x])(?:ريال\p{L}*|ر\.? ?س|sar|sr)(?!\p{L})`;
const currency = String.raw`(?:\p{Sc}|${RIYALS})`;
/** A price behind its currency: in "10 SR 35" the price is 35, so the 10 is none. */
const priceBehind = String.raw`\.? ?\d+(?:\.\d+)?(?![\d.]|[/-]\d| \d\/| ?(?:\p{L}|\p{Sc}))`;
const money = `(?:${amount} ?${currency}(?!${priceBehind})|${currency}\\.? ?${amount})`;
const anyOf = (words: readonly string[]) => `(?<!\\p{L})(?:${words.join("|")})(?!\\p{L})`;
const price = `(?<!\\p{L})ب?(?:${PRICE_WORDS.join("|")})`;
const marks = "(?:[ ×(:=@–—-]|(?<!\\p{L})x){0,4}";
/** The last number of a line. */
const lastNumber = String.raw`(?=\d+[ ().*]*$)`;
/** A count in front of another, as in «كوع - 10 = 50» and "elbow x 10 = 50"; "ST-03: 5" and "nail 1 inch x 17: 5" are five. */
const countBefore = String.raw`(?:x|x (?=[\d.]+ ?=)|[–—-] |(?<![a-z]|\d )[–—-])[\d.]+`;

const rewrite = (pattern: string, replacement: string) => [new RegExp(pattern, "giu"), replacement] as const;
/** For prepared texts, in this order. */
const REWRITES = [
  // «خزان 1000 لتر × 2 = 900 ريال»
  rewrite(`[x×] ?(?=\\d+ ?= ?${money})`, "qty "),
  // Prices: «35 ريال», «بسعر 28», "@ 12".
  rewrite(`${marks}(?:(?:${price}:? )?${money}|(?:${price}:|(?<!\\p{L})بسعر|@) ?${amount})\\)?`, ""),
  // «30 متر طولي», «الوحدة: كرتون», «عدد: 40»
  rewrite("(?<=\\d (?:متر|م)) (?:طولي|مربع|مكعب)(?!\\p{L})", ""),
  rewrite(`${anyOf(UNIT_WORDS)} ?: ?`, ""),
  rewrite(`(${anyOf(QUANTITY_WORDS)})(?: المطلوبه| required)?[^\\p{L}\\d]*(?=\\d)`, "$1 "),
  // A unit in front of the quantity counts it («كابل متر عدد 100»), unless it belongs to a number («ماسوره 6 متر عدد
  // 10») or is "units" ("kitchen units qty 10").
  rewrite(
    `(?<!(?: |^)[\\d.]+ )(?!units )(${anyOf(COUNTED_UNITS)}) (${anyOf(QUANTITY_WORDS)} \\d+)(?![\\d.])`,
    "$2 $1",
  ),
  // «حبه وحده» is one piece, while a «وحده» of its own is a unit.
  rewrite("(?<!\\p{L}|\\d )(حبه|علبه|كرتونه|لفه) وحده(?!\\p{L})", "1 $1"),
  // "Bars" are pieces only of rebar; elsewhere they are a pressure.
  rewrite("^(?=.*(?<!\\p{L})rebars?(?!\\p{L}))(.*\\d) bars?(?!\\p{L})", "$1 pcs"),
  // "Gloves 5 pair" and "5 length pipe" count, but neither does "100 m 4 pair cable" nor "rebar 12 length 6 m".
  rewrite("(?<=\\d )(pair|length)(?!\\p{L}| \\d|.{0,30} (?:cable|wire))", "$1s"),
  // «100 كابل 4x16 متر» asks for metres.
  rewrite(`^([^\\p{L}\\d]*\\d+) (\\D.*)(?<! [×x]?[\\d.]+) متر$`, "$1 متر $2"),
  // The last number behind "x", ":" or "=" is the quantity («خلاط ×6», «كوع 110: 6»), unless it may be a length
  // («ماسوره طول: 6», "pipe 19 mm x 10").
  rewrite(`(?<!\\d \\S+ )(?<=[^\\d"'] )[x×] ?${lastNumber}`, "qty "),
  rewrite(`^([^:=]*\\d) ?[:=] ${lastNumber}(?<!${countBefore} ?[:=] )`, "$1 qty "),
];

/** List marks and a mere «و», up to the end of a word. */
const LEADING = /^(?:[^\p{L}\d]|و(?![\p{L}\d]))*(?:(?<=^|\s)[-–—•*]*|$)/u;

/** The "in" of "in stock", which would make inches of the number in "1/2 in stock". */
const IN_STOCK = /(?<!\p{L})in(?=\s{1,9}stock(?!\p{L}))/giu;

/**
 * White space and emoji, but no crosses, which strike a line out or stand for an "x" («باب 90✖210»), and no trade marks,
 * which belong to names.
 */
const BLANKS =
  /\s|(?![❌❎✖©®™])\p{Extended_Pictographic}[\p{Emoji_Modifier}\uFE0F\u200D]*|\p{Regional_Indicator}/gu;
const LAST_STOPS = /(?<![.…])[.…]+\s*$/;

/** Puts a plain blank for each emoji and other blank, and drops the stops at the end, since any may hide a quantity. */
export const withoutOrnaments = (text: string): string => text.replace(BLANKS, " ").replace(LAST_STOPS, "");

/** A line prepared, with no mark hiding a quantity. The last is remembered, since several rules in a row read it. */
export const prepareLine = memoized(
  (text) =>
    prepareRequest(
      withoutOrnaments(text)
        .replace(MARKS_OF_COUNT, " $& ")
        .replace(LITRES, "$1 ltr")
        .replace(IN_STOCK, "on"),
    ),
  1,
);

/**
 * The words of a prepared line without prices and without marks in front. Where a mark or word tells that a number is
 * the quantity, the number follows a word for quantity.
 */
export function wordsWithCounts(prepared: string): string[] {
  const plain = REWRITES.reduce(
    (written, [pattern, replacement]) => written.replace(pattern, replacement),
    prepared,
  );
  return plain.trim().replace(LEADING, "").split(" ").filter(Boolean).flatMap(withTwo);
}

/** «كيسين» and «حبتين» are two, and so are «خلاطين» in front. «دولاب بابين» is one. */
function withTwo(word: string, at: number): string | string[] {
  const [one] = /^\p{L}{2,}(?=ين$)/u.exec(word) ?? [];
  const counts = (word: string) => countedUnit(word) || isPieceWord(word) || (at === 0 && namesGoods(word));
  const counted = one && [one, one.replace(/ت$/, "ه")].find(counts);
  return counted ? ["2", counted] : word;
}
