import { compatibleForm, normalizeDigits } from "../../../foundation/text.ts";

export interface SizeUnit {
  words: readonly string[];
  cls: string;
  /** Turns a number into the base unit of the class: millimetres, inches, amperes, watts, kilograms. */
  factor: number;
}

const unit = (cls: string, factor: number, ...words: string[]): SizeUnit => ({ words, cls, factor });

const INCHES = unit(
  "inch",
  1,
  ...["بوصة", "بوصه", "بوصات", "بوصا", "انش", "إنش", "انشات", "اينش", "هنش", "انج", "inch", '"'],
);
const METRES = unit("len", 1000, "متر", "م", "meters", "metres", "meter", "metre", "mtrs", "mtr", "m");
const KILOGRAMS = unit("kg", 1, ...["كجم", "كغ", "كلغ", "كيلوجرام", "كيلوغرام", "كيلو", "كلو", "kgs", "kg"]);
const TONS = unit("ton", 1, "طن", "اطنان", "tons", "ton");

/** The first unit that fits is taken, so longer words stand before their own beginnings. */
export const SIZE_UNITS: readonly SizeUnit[] = [
  unit("area", 1, "مم2", "ملم2", "mm2", "sqmm"),
  unit("amp", 0.001, "مللي أمبير", "مللي امبير", "ma"),
  unit("len", 1, "مم", "ملم", "ملي", "مللي", "ميلي", "مل", "مليمتر", "ملليمتر", "ميليمتر", "mm"),
  unit("len", 10, "سم", "سنتي", "سانتي", "سنتمتر", "سنتيمتر", "سانتيمتر", "cm"),
  METRES,
  unit("len", 914.4, "ياردة", "ياردات", "يارده", "yards", "yard"),
  unit("len", 304.8, "قدم", "feet", "foot", "ft"),
  INCHES,
  unit("amp", 1, "أمبير", "امبير", "امبيرات", "امبر", "amps", "amp", "a"),
  unit("watt", 1000, "كيلو واط", "kw"),
  unit("watt", 1, "واط", "واطات", "وات", "watts", "watt", "w"),
  unit("volt", 1, "فولت", "volts", "volt", "v"),
  unit("litre", 1, "لتر", "ليتر", "لترات", "ltr", "litres", "liters", "litre", "liter", "l"),
  unit("gallon", 1, "جالون", "قالون", "غالون", "جوالين", "قوالين", "gallons", "gallon", "gal"),
  KILOGRAMS,
  unit("kg", 0.001, "جرام", "غرام", "جم", "grams", "gram", "gm", "g"),
  unit("micron", 1, "ميكرون", "مايكرون", "ميكرو", "microns", "micron"),
  TONS,
  unit("hp", 1, "حصان", "hp"),
  unit("bar", 1, "بار", "bar"),
  unit("ways", 1, "خطوط", "خط", "ways", "way"),
  unit("gang", 1, "gangs", "gang"),
  unit("pole", 1, "أقطاب", "اقطاب", "قطب", "poles", "pole"),
  unit("outlets", 1, "مخارج", "مخرج", "outlets", "outlet"),
  unit("hours", 1, "ساعات", "ساعة", "ساعه", "hours", "hour", "h"),
];

/**
 * The units that `prepareName` puts behind a number whose meaning the word in front of it tells: «ضغط 80» becomes
 * «80sch».
 */
const MARKERS: readonly SizeUnit[] = [
  unit("schedule", 1, "sch"),
  unit("class", 1, "cls"),
  unit("grit", 1, "grit"),
  unit("size", 1, "sz"),
];

/** All words for a unit, such as those for millimetres, whose class is "len" and whose factor is 1. */
export const wordsForUnit = (cls: string, factor: number): readonly string[] =>
  SIZE_UNITS.flatMap((row) => (row.cls === cls && row.factor === factor ? row.words : []));

const anyWordOf = (units: readonly SizeUnit[]) => units.flatMap(({ words }) => words).join("|");
const wordEnd = "(?![\\p{L}\\d])";

/**
 * The units that always belong to the number in front. Metres, kilograms and tons may also tell how much is sold: in
 * «ضغط 80 متر» the 80 is the pressure.
 */
const measuringUnits = SIZE_UNITS.filter((row) => ![METRES, KILOGRAMS, TONS].includes(row));
const measures = `[\\s-]*(?:${anyWordOf(measuringUnits)})${wordEnd}`;
const times = "[×xX*]\\s*\\d";

/** A number behind one of the words, unless it has a unit or a second side of its own. */
const numberBehind = (words: string, number: string, unlessFollowedBy: string) =>
  new RegExp(`(?=\\d)(?<=(?:${words})\\s*)(${number})(?!${unlessFollowedBy}|${measures})`, "giu");

/**
 * The sign between the sides of «60 × 60». In «4 مم2 × 50» the digit in front belongs to the unit, so nothing is
 * joined.
 */
export const BETWEEN_SIDES = /(?<=(?<!م|mm)\d)\s*[×x*]\s*(?=\d)/gi;

/**
 * The sign behind the unit of the first side, as in «20 مم × 1/2» and "6MMX100MM". It must have as many spaces behind
 * it as in front, since «20 مم ×10» asks for ten.
 */
const TIMES_BEHIND_UNIT = new RegExp(
  `(?=(\\s{0,2})[×x*]\\1\\p{Nd})(?<=\\p{Nd}\\s?(?:${anyWordOf(measuringUnits)}))\\s*[×x*]\\s*`,
  "giu",
);

/** The letter that stands for a count's sign: «مفصلة 4 بوصة x5» means «×5». */
const COUNTING_X = new RegExp(`(?<=\\s)x(?=\\d+(?!${measures})(?:$| \\p{L}))`, "giu");

/** Separates numbers from the words and numbers that people write right beside them, in names and requests alike. */
export const partNumbers = (text: string): string =>
  text
    // «1⁄2» and «1\2».
    .replace(/\u2044|(?<=\d)\\(?=\d)/g, "/")
    // «ماسورة110» and «محبس1/2», but not «م2».
    .replace(/(?<=[\u0621-\u064A])(?=\d{2}|\d[./x×*]\d)/g, " ")
    // «20 ملي متر» and «5 كيلو جرام» have one unit.
    .replace(/(?<=\p{Nd} ?(?:ملل?ي|ميلي|سا?نتي)) (?=متر(?!\p{L}))|(?<=\p{Nd} ?كيلو) (?=[جغ]رام)/gu, "")
    // «1.1/2», «1-1/2» and «1+1/2» are one and a half.
    .replace(/(?<![\d./-])(\d+)(?:[.+]| ?-)(?=\d+\/\d)/g, "$1 ")
    .replace(TIMES_BEHIND_UNIT, " x ")
    .replace(COUNTING_X, "×");

/** Joins initials to one word, as in «P.V.C» and «S/S». */
export const joinInitials = (text: string): string =>
  text.replace(/(?<=(?<![a-z])[a-z])[./]\s?(?=[a-z](?![a-z]))/gi, "");

/** A pipe's millimetres in front of the inches of a thread, as in «كوع 50×1 بوصة». A duct of "24x8 inch" has only inches. */
const PIPE_AND_THREAD = new RegExp(
  `(?<![\\d./])(20|25|32|40|50|63|75|90|110)\\s*[×x*]\\s*(?=[1-4]\\s*(?:${anyWordOf([INCHES])})${wordEnd})`,
  "giu",
);

/** Rewrites sizes row by row; each row gets the whole text as the row before it left it. */
const REWRITES: readonly (readonly [RegExp, string])[] = [
  // «1/2 1» is one and a half, too.
  [/(?<![\d./])(\d+\/\d+)\s+(\d)(?![\d./x×*])/g, "$2 $1"],
  [numberBehind("خشونه|خشونة|grit", "\\d+", `[\\d.]|${times}`), "$1grit"],
  [numberBehind("مقاس|size", "\\d+(?:\\.\\d+)?", `[\\d./x×*]|\\s*${times}|\\s+\\d+\\/\\d`), "$1sz"],
  [/(?<!\p{L})half(?= inch)/giu, "1/2"],
  [/(?<!\p{L})one(?= gang)/giu, "1"],
  [/(?<!\p{L})خطين(?!\p{L})/gu, "2 خط"],
  [/(?<!\p{L})خط واحد(?!\p{L})/gu, "1 خط"],
  [/(?=و)(?<=\d\s*)و\s+ا\s*ط(?!\p{L})/gu, "واط"],
  [numberBehind("ضغط", "40|80|120|160", `[\\d.]|${times}`), "$1sch"],
  [numberBehind("كلاس|class", "\\d+", `[\\d.]|${times}`), "$1cls"],
  // «20 1/2» and «20×1/2» join millimetres and inches.
  [/(?<![\d./])(\d{2,3})(?:\s*[×xX*]\s*|\s+)(?=\d\/\d)/g, "$1 mm x "],
  [PIPE_AND_THREAD, "$1 mm x "],
  [BETWEEN_SIDES, "x"],
  // A comma before exactly three digits parts thousands; any other is a decimal point.
  [/(?<=\d),(?=\d{3}(?!\d))/g, ""],
  [/(\d),(\d)/g, "$1.$2"],
  // In "110 L=6M" stands no litre, but a length. "18 L=5" asks for five tins.
  [/(?<!\p{L})l=(?=[\d.]+ ?m)/giu, " "],
];

/**
 * The place between a number and a fraction sign, where a space must go in, since «1½» would otherwise become eleven
 * halves.
 */
const BEFORE_FRACTION_SIGN = /(?<=\p{Nd})(?=[\u00BC-\u00BE\u2150-\u215E])/gu;

/** An item's name with its numbers and sizes written in one way. */
export function prepareName(name: string): string {
  const folded = normalizeDigits(compatibleForm(name.replace(BEFORE_FRACTION_SIGN, " ")));
  const sized = withReadSlashes(partNumbers(joinInitials(folded)));
  return REWRITES.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), sized);
}

const REDUCER = /نقاص|مسلوب|reducer/i;
const SLASHED = new RegExp(`(?<![\\d./])([1-9]\\d*)\\/([1-9]\\d*)(?![\\d./])(?=(${measures})?)`, "giu");
const INCH_FRACTION = /^(?:1\/2|[13]\/4|[1357]\/8|(?:[13579]|1[135])\/16)$/;

/** «63/2» is two sizes, as is a reducer's «4/3», while «2/1» is a half that was typed from right to left. */
function withReadSlashes(text: string): string {
  const isReducer = REDUCER.test(text);
  return text.replace(SLASHED, (size, first: string, second: string, unit?: string) => {
    const isPart = Number(first) < Number(second) && Number(second) < 20;
    if (INCH_FRACTION.test(`${first}/${second}`) || (isPart && unit)) return size;
    const mirrored = `${second}/${first}`;
    return !isReducer && INCH_FRACTION.test(mirrored) ? mirrored : `${first}x${second}`;
  });
}

const allUnits = [...SIZE_UNITS, ...MARKERS];
const unitOfWord = new Map(allUnits.toReversed().flatMap((row) => row.words.map((word) => [word, row])));

const number = "\\d+(?:\\s+\\d+\\/\\d+|\\/\\d+|\\.\\d+)?";
/**
 * A free-standing number, or several joined by "x", with the unit if there is one. Looking ahead for the numbers takes
 * them whole or not at all.
 */
const SIZE = new RegExp(
  `(?<![\\p{L}\\d./])(?=(${number}(?:x${number})*))\\1(?:[\\s-]*(${anyWordOf(allUnits)})${wordEnd}|${wordEnd})`,
  "giu",
);

export interface WrittenSize {
  /** As it stands in the prepared name. */
  text: string;
  numbers: readonly string[];
  unit: SizeUnit | undefined;
  /** Whether no unit is written behind the numbers. A half counts as bare, too, though it is in inches. */
  isBare: boolean;
}

/** The sizes and bare numbers of a prepared name, in order. */
export function writtenSizes(prepared: string): WrittenSize[] {
  return Array.from(prepared.matchAll(SIZE), ([text, joined, word]) => {
    const numbers = joined!.split("x");
    const unit = word === undefined ? bareUnit(numbers) : unitOfWord.get(word.toLowerCase());
    return { text, numbers, unit, isBare: word === undefined };
  });
}

/** Halves, quarters, eighths and sixteenths are inches, and so is what stands beside them: «1x3/4». */
const bareUnit = (numbers: readonly string[]): SizeUnit | undefined =>
  numbers.some((size) => INCH_FRACTION.test(size.replace(/^\d+\s+/, ""))) ? INCHES : undefined;

export const withoutSizes = (prepared: string): string => prepared.replace(SIZE, " ");
