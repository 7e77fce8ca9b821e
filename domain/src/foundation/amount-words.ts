import { wholeHalalas } from "./display-money.ts";

export type AmountInWordsOptions = {
  /** Whether to add the "only" formula of printed money documents. */
  wrap?: boolean;
};

const MAX_AMOUNT = 999_999_999_999.99;

function split(amount: number): { riyals: number; halalas: number } {
  if (!Number.isFinite(amount) || amount < 0 || amount > MAX_AMOUNT) {
    throw new RangeError("SAR amount must be finite and between 0 and 999,999,999,999.99");
  }
  const cents = wholeHalalas(amount);
  return { riyals: Math.floor(cents / 100), halalas: cents % 100 };
}

const UNITS = "zero one two three four five six seven eight nine";
const TEENS = "ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen";
const ONES = `${UNITS} ${TEENS}`.split(" ");
const TENS = "twenty thirty forty fifty sixty seventy eighty ninety".split(" ");
const GROUPS = [
  [1e9, "billion"],
  [1e6, "million"],
  [1e3, "thousand"],
] as const;

export function amountInWordsEn(amount: number, { wrap = false }: AmountInWordsOptions = {}): string {
  const { riyals, halalas } = split(amount);
  const parts: string[] = [];
  if (riyals > 0 || halalas === 0) parts.push(`${numberEn(riyals)} ${riyals === 1 ? "riyal" : "riyals"}`);
  if (halalas > 0) parts.push(`${numberEn(halalas)} ${halalas === 1 ? "halala" : "halalas"}`);
  const words = parts.join(" and ");
  return wrap ? `Only ${words}.` : words.charAt(0).toUpperCase() + words.slice(1);
}

function numberEn(value: number): string {
  const parts: string[] = [];
  let rest = value;
  for (const [size, name] of GROUPS) {
    if (rest >= size) parts.push(`${belowThousandEn(Math.floor(rest / size))} ${name}`);
    rest %= size;
  }
  if (rest > 0 || parts.length === 0) parts.push(belowThousandEn(rest));
  return parts.join(" ");
}

function belowThousandEn(value: number): string {
  if (value < 20) return ONES[value]!;
  if (value < 100) {
    const tens = TENS[Math.floor(value / 10) - 2]!;
    return value % 10 === 0 ? tens : `${tens}-${ONES[value % 10]}`;
  }
  const hundreds = `${ONES[Math.floor(value / 100)]} hundred`;
  return value % 100 === 0 ? hundreds : `${hundreds} ${belowThousandEn(value % 100)}`;
}

type ArabicNoun = {
  singular: string;
  dual: string;
  /** The dual directly before another noun. */
  constructDual: string;
  plural: string;
  /** The singular after 11 to 99. */
  accusative: string;
  feminine?: boolean;
  /** Whether one is said as the noun and the word for one. */
  explicitOne?: boolean;
};

const RIYAL: ArabicNoun = {
  singular: "ريال",
  dual: "ريالان",
  constructDual: "ريالا",
  plural: "ريالات",
  accusative: "ريالاً",
  explicitOne: true,
};
const HALALA: ArabicNoun = {
  singular: "هللة",
  dual: "هللتان",
  constructDual: "هللتا",
  plural: "هللات",
  accusative: "هللة",
  feminine: true,
  explicitOne: true,
};
const GROUPS_AR: readonly (readonly [number, ArabicNoun])[] = [
  [
    1e9,
    {
      singular: "مليار",
      dual: "ملياران",
      constructDual: "مليارا",
      plural: "مليارات",
      accusative: "ملياراً",
    },
  ],
  [
    1e6,
    {
      singular: "مليون",
      dual: "مليونان",
      constructDual: "مليونا",
      plural: "ملايين",
      accusative: "مليوناً",
    },
  ],
  [1e3, { singular: "ألف", dual: "ألفان", constructDual: "ألفا", plural: "آلاف", accusative: "ألفاً" }],
];

/** Number words by what they count. Index 0 is never said. */
const MASCULINE = {
  units: " واحد اثنان ثلاثة أربعة خمسة ستة سبعة ثمانية تسعة عشرة".split(" "),
  eleven: "أحد عشر",
  twelve: "اثنا عشر",
  teen: "عشر",
  beforeTens: {} as Record<number, string>,
};
const FEMININE: typeof MASCULINE = {
  units: " واحدة اثنتان ثلاث أربع خمس ست سبع ثماني تسع عشر".split(" "),
  eleven: "إحدى عشرة",
  twelve: "اثنتا عشرة",
  teen: "عشرة",
  beforeTens: { 1: "إحدى", 8: "ثمان" },
};
const TENS_AR = "  عشرون ثلاثون أربعون خمسون ستون سبعون ثمانون تسعون".split(" ");
const HUNDREDS_AR = " مائة مائتان ثلاثمائة أربعمائة خمسمائة ستمائة سبعمائة ثمانمائة تسعمائة".split(" ");
const AND_AR = " و";

export function amountInWordsAr(amount: number, { wrap = false }: AmountInWordsOptions = {}): string {
  const { riyals, halalas } = split(amount);
  const parts: string[] = [];
  if (riyals > 0 || halalas === 0) parts.push(riyalsAr(riyals));
  if (halalas > 0) parts.push(countAr(halalas, HALALA));
  const words = parts.join(AND_AR);
  return wrap ? `فقط ${words} لا غير` : words;
}

function riyalsAr(riyals: number): string {
  if (riyals === 0) return `صفر ${RIYAL.singular}`;
  const last = riyals % 100;
  if (riyals >= 100 && (last === 1 || last === 2)) {
    return riyalsAr(riyals - last) + AND_AR + countAr(last, RIYAL);
  }
  const parts: string[] = [];
  let rest = riyals;
  for (const [size, noun] of GROUPS_AR) {
    const count = Math.floor(rest / size);
    rest %= size;
    if (count === 0) continue;
    parts.push(rest === 0 ? `${countAr(count, noun, true)} ${RIYAL.singular}` : countAr(count, noun));
  }
  if (rest > 0) parts.push(countAr(rest, RIYAL));
  return parts.join(AND_AR);
}

/** A count from 1 to 999 with its noun; `construct` when another noun follows directly. */
function countAr(count: number, noun: ArabicNoun, construct = false): string {
  const words = noun.feminine ? FEMININE : MASCULINE;
  if (count === 1) return noun.explicitOne ? `${noun.singular} ${words.units[1]}` : noun.singular;
  if (count === 2) return construct ? noun.constructDual : noun.dual;

  const hundreds = Math.floor(count / 100);
  const rest = count % 100;
  if (rest === 0) return `${count === 200 ? "مائتا" : HUNDREDS_AR[hundreds]} ${noun.singular}`;
  if (rest <= 2) return countAr(count - rest, noun) + AND_AR + countAr(rest, noun, construct);

  const number = (hundreds > 0 ? HUNDREDS_AR[hundreds] + AND_AR : "") + belowHundredAr(rest, words);
  if (rest <= 10) return `${number} ${noun.plural}`;
  return `${number} ${construct ? noun.singular : noun.accusative}`;
}

function belowHundredAr(value: number, words: typeof MASCULINE): string {
  const units = value % 10;
  if (value <= 10) return words.units[value]!;
  if (value === 11) return words.eleven;
  if (value === 12) return words.twelve;
  if (value < 20) return `${words.units[units]} ${words.teen}`;
  const tens = TENS_AR[Math.floor(value / 10)]!;
  return units === 0 ? tens : (words.beforeTens[units] ?? words.units[units]) + AND_AR + tens;
}
