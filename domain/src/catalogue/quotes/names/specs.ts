import { round4, sum } from "../../../foundation/statistics.ts";
import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { memoized } from "../../../memo.ts";
import { FAMILY_HEADS } from "./vocabulary.ts";
import { wholeWords } from "./whole-words.ts";
import { joinInitials, prepareName, writtenSizes } from "./written-sizes.ts";

/** What a name tells of a thing, by class: sizes in base units, several numbers joined by "x", and attributes. */
export type SpecMap = ReadonlyMap<string, ReadonlySet<string>>;
export type GrowingSpecMap = Map<string, Set<string>>;

export function addSpec(specs: GrowingSpecMap, cls: string, value: string): void {
  const values = specs.get(cls);
  if (values) values.add(value);
  else specs.set(cls, new Set([value]));
}

/** The sizes in a text. */
export function extractSpecs(text: string): GrowingSpecMap {
  const specs: GrowingSpecMap = new Map();
  for (const { numbers, unit } of writtenSizes(prepareName(text))) {
    if (!unit && numbers.length < 2) continue;
    const { cls, factor } = unit ?? { cls: "dims", factor: 1 };
    const sizes = numbers.map((number) => round4(readNumber(number) * factor));
    if (!sizes.every(Number.isFinite)) continue;
    if (cls === "dims" || cls === "len") sizes.sort((a, b) => a - b);
    addSpec(specs, cls, sizes.join("x"));
  }
  return specs;
}

/** The numbers in a text that have no unit, fractions too: «كوع 3/4». */
export const unitlessNumbers = (text: string): number[] =>
  writtenSizes(prepareName(text))
    .filter(({ numbers, isBare }) => isBare && numbers.length === 1)
    .map(({ numbers }) => readNumber(numbers[0]!));

/** A number with Latin letters behind it, as in "2P" and "2 P", but neither in "2x3" nor in "12V7AH". */
const BEFORE_LETTERS = /(?<![\p{L}\d./])(\d+(?:\.\d+)?)\s*([a-z]+)(?![\p{L}\d])/giu;

/**
 * The numbers that tell a thing from others of its kind, by the Latin letters behind them. Bare numbers and that of
 * «مقاس 2» are kept under no letters, and litres as millilitres.
 */
export function tellingNumbers(text: string): GrowingSpecMap {
  const telling: GrowingSpecMap = new Map();
  // «18000وحدة» has a bare number, too, and «300 مل» of silicone are "300 ml".
  const prepared = prepareName(text)
    .replace(/(?<=\d)(?=[\u0621-\u064A])/g, " ")
    .replace(/(?<=\d )مل(?!\p{L})/gu, "ml");
  for (const { numbers, unit, isBare } of writtenSizes(prepared)) {
    const tells = numbers.length === 1 && (isBare || unit?.cls === "size");
    if (tells) addSpec(telling, "", String(readNumber(numbers[0]!)));
    if (unit?.cls === "litre") addSpec(telling, "ml", String(round4(1000 * readNumber(numbers[0]!))));
  }
  for (const [, number, letters] of prepared.matchAll(BEFORE_LETTERS)) {
    addSpec(telling, letters!.toLowerCase(), String(Number(number)));
  }
  return telling;
}

/**
 * Whether two things differ in a number of one kind, as «3 فاز» and «1 فاز» do: each must have one that the other
 * lacks. A number that only one of them has tells nothing, and neither does a "2P" beside a "6KA".
 */
export function numbersDiffer(some: SpecMap, others: SpecMap): boolean {
  for (const [letters, numbers] of some) {
    const same = others.get(letters);
    if (same && lacksSome(numbers, same) && lacksSome(same, numbers)) return true;
  }
  return false;
}

function lacksSome(numbers: ReadonlySet<string>, wanted: ReadonlySet<string>): boolean {
  for (const number of wanted) if (!numbers.has(number)) return true;
  return false;
}

/** The value of a number such as «2.5», «3/4» or «1 1/2». */
const readNumber = (text: string): number =>
  sum(
    text.split(/\s+/).map((part) =>
      part
        .split("/")
        .map(Number)
        .reduce((whole, parts) => whole / parts),
    ),
  );

const MARKER_WORDS: Record<string, string> = { sch: "ضغط", cls: "كلاس", grit: "خشونة", sz: "مقاس" };

/** The sizes in a text as people write them, each once. */
export function sizePhrases(text: string): string[] {
  const phrases = writtenSizes(prepareName(text))
    .filter(({ numbers, unit }) => unit || numbers.length > 1)
    .map((size) =>
      size.text
        .trim()
        .replace(/\s+/g, " ")
        .replace(/^(\S+)(sch|cls|grit|sz)$/, (_, number, marker) => `${MARKER_WORDS[marker]} ${number}`),
    );
  return [...new Set(phrases)];
}

interface AttributeClass {
  cls: string;
  /** Each value with an expression for its words, as `normalizeArabic` leaves them. */
  values: readonly (readonly [value: string, pattern: string])[];
}

/**
 * Attributes of which a thing should have only one value: it is for the floor or for the wall. Words that one value has
 * taken are gone for the values below it.
 */
export const EXCLUSIVE_ATTRIBUTES: readonly AttributeClass[] = [
  {
    cls: "outlet",
    values: [
      ["floor", "(?:مخرج|تصريف) (?:ال)?ارضي|floor outlet"],
      ["rear", "(?:مخرج|تصريف) (?:ال)?(?:خلفي|جداري)|(?:rear|back|wall) outlet"],
    ],
  },
  {
    cls: "mounting",
    values: [
      ["floor", "(?:ال)?ارضيه?|floor standing|floor"],
      ["wall", "(?:ال)?معلقه?|(?:ال)?علاقيه?|(?:ال)?جداريه?|wall hung|wall mounted"],
      ["ceiling", "(?:ال)?سقفيه?|ceiling"],
    ],
  },
  {
    cls: "thread",
    values: [
      ["male", "سن خارجي|ذكر|male"],
      ["female", "سن داخلي|انثي|نتايه|female"],
    ],
  },
  { cls: "switch", values: [["two_way", "دركسون|دركسيون|ديركسون|ديركسيون|two way|2 way"]] },
  {
    cls: "placement",
    values: [
      ["inside", "مخفيه?|داخليه?|دفن|concealed|built in|interior|indoor"],
      ["outside", "خارجيه?|exposed|exterior|outdoor"],
    ],
  },
  {
    cls: "orientation",
    values: [
      ["vertical", "عموديه?|vertical"],
      ["horizontal", "افقيه?|horizontal"],
    ],
  },
  {
    cls: "count",
    values: [
      ["1", "احاديه?|مفرده?|single"],
      ["2", "مزدوجه?|ثنائيه?|double|twin"],
      ["3", "ثلاثيه?|triple"],
      ["4", "رباعيه?|quadruple"],
    ],
  },
  {
    cls: "height",
    values: [
      ["short", "قصيره?|short"],
      ["tall", "طويله?|tall"],
    ],
  },
  {
    cls: "pipe",
    values: [
      ["pressure", "ضغط|pressure"],
      ["rubber", "ربل|رابر|rubber ring|rubber"],
      ["thermal", "حراري|حار|ppr|pp r|بي بي ار"],
      ["galvanized", "مجلفن|galvanized|galvanised"],
    ],
  },
  {
    cls: "material",
    values: [
      ["stainless", "ستانلس(?: ستيل)?|استانلس(?: ستيل)?|stainless(?: steel)?"],
      ["iron", "حديده?|iron|steel"],
      ["aluminium", "المنيوم|الومنيوم|المونيوم|الومونيوم|aluminium|aluminum"],
      ["wood", "خشبيه?|خشب|wooden|wood"],
      ["plastic", "بلاستيكيه?|بلاستيك|بلاستك|plastic"],
      ["brass", "نحاسيه?|نحاس|brass"],
    ],
  },
];

/** Lets each word also have an article, as in «النحاس» for «نحاس». */
const withArticles = (pattern: string) => `(?:ال)?(?:${pattern.replaceAll(" ", " (?:ال)?")})`;
const attributeWords = EXCLUSIVE_ATTRIBUTES.flatMap(({ cls, values }) =>
  values.map(([value, pattern]) => ({ cls, value, words: wholeWords(withArticles(pattern)) })),
);
/** Finds words that begin with «لل» and say what a thing is for: «للمطبخ» is "for the kitchen". */
const PURPOSE = /(?<=^| )لل\p{L}{2,}/gu;

/** The attributes in a text, and under "purpose" what it says the thing is for. */
export function extractAttributes(text: string): GrowingSpecMap {
  const attributes: GrowingSpecMap = new Map();
  const written = normalizeArabic(normalizeDigits(joinInitials(text))).split(" ");
  let rest = written.map((word) => FAMILY_HEADS.get(word) ?? word).join(" ");
  for (const { cls, value, words } of attributeWords) {
    const others = rest.replace(words, " ");
    if (others === rest) continue;
    rest = others.replace(/ +/g, " ").trim();
    addSpec(attributes, cls, value);
  }
  for (const [word] of rest.matchAll(PURPOSE)) addSpec(attributes, "purpose", word);
  return attributes;
}

export interface NamedItem {
  nameAr: string;
  nameEn: string | null;
}

/**
 * Remembers specs by the Arabic name and then by the English one, since joining both for every look-up would cost more
 * than the look-up.
 */
const specsOfNames = memoized((nameAr) =>
  memoized((nameEn): SpecMap => {
    const arabic = extractSpecs(nameAr);
    const specs = arabic.size > 0 ? arabic : extractSpecs(nameEn);
    for (const [cls, values] of [...extractAttributes(nameAr), ...extractAttributes(nameEn)]) {
      for (const value of values) addSpec(specs, cls, value);
    }
    return specs;
  }),
);

/** All that an item's names tell; the English one is asked for sizes only when the Arabic one has none. */
export const specsOf = ({ nameAr, nameEn }: NamedItem): SpecMap => specsOfNames(nameAr)(nameEn ?? "");
