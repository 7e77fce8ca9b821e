import { groupedNumberAt } from "./grouped-number";

export interface NotePart {
  /** A phrase is a size with the Latin words behind it, as "60x60 beige matt"; an island is already set apart. */
  kind: "number" | "phrase" | "word" | "link" | "island";
  /** The text before the part: blanks, Arabic, and signs that belong to neither side. */
  gap: string;
  text: string;
}

/** The numbers, Latin words and links of a note, and the rest behind the last of them. */
export function notePartsOf(note: string): { parts: NotePart[]; rest: string } {
  const parts: NotePart[] = [];
  let end = 0;
  let isQuoted = false;
  for (;;) {
    BEGINNING.lastIndex = end;
    const beginning = BEGINNING.exec(note);
    if (!beginning) return { parts, rest: note.slice(end) };
    const start = phoneStart(note, beginning.index, end);
    const gap = note.slice(end, start);
    if (gap.split(QUOTE).length % 2 === 0) isQuoted = !isQuoted;
    const { kind, text } = partAt(note, start);
    // Within a quotation the sign ends that quotation and means no inches, as behind the 2 of «مخزن "الفهد 2"».
    parts.push({ kind, gap, text: isQuoted ? text.replace(QUOTE_AT_END, "") : text });
    end = start + parts.at(-1)!.text.length;
  }
}

const QUOTE = /["“”]/;
const QUOTE_AT_END = /["”]$/;

/** Where a part begins: at a letter or digit, at the signs before a number, or at what is already set apart. */
const BEGINNING =
  /\u2066(?=[^\u2066\u2069]*\u2069)|(?:(?<![a-z\d\u0620-\u06d3])[+−*#.$€£∅⌀-]{1,2})?[a-z\døφ]/gi;
const ISLAND = /\u2066[^\u2066\u2069]*\u2069/y;
const LINK = /https?:\/\/\S+/iy;
const ADDRESS = /@[a-z]|[a-z\d]\.[a-z]{2,}(?:\/|$)/i;

/**
 * Everything up to the next blank or Arabic, without the signs at the end, unless they belong to a measure, a price or
 * a code.
 */
const WORD =
  /[^\s~|\u0600-\u0669\u066d-\u06ff\u200e\u200f\u202a-\u202e\u2066-\u2069]*[a-z\døφ](?:[%\u066a°²³"”″#*+$€£]|''){0,2}/iy;

/** The few places where a number goes on behind a blank. */
const BLANKS = [
  // "1 1/2".
  /(?<=(?<![!-~])[1-9])\s(?=[1357]\/[248](?!\d))/y,
  // "30 x 60".
  /\s?[x×]\s?(?=\d)|(?<=\dx)\s(?=\d)|\s\*\s(?=\d)/iy,
  // "24.7136, 46.6753", "24.7136° N 46.6753° E" and «24.7136، 46.6753», with the comma of an Arabic keyboard.
  /(?<=\.\d{4,9}°?|[\d"°]\s?[NS])(?:[,،]\s?|\s)(?=E?\d+(?:°|\.\d{4}))/iy,
  /(?<=°)\s(?=[NSEW](?![a-z]))/iy,
];

const UNIT = /\s[a-z%\u066a°]+[23²³]?(?![a-z\d+])/iy;
const UNITS = new Set(
  [
    "mm cm m km mtr in inch inches ft g kg t ton tons l ltr ml",
    "w kw v kv kva a amp amps hp btu bar °c % \u066a am pm",
    "pc pcs set sets bag bags box boxes roll rolls drum drums",
  ].flatMap((line) => line.split(" ")),
);

/**
 * A letter or a currency belongs to the number before it unless more follows: "12 B" and "1250 SR", but "5 B 12" and
 * "1023 SR 350".
 */
const LETTER_OR_CURRENCY = /\s(?:[a-z]|SAR?|SR)(?![a-z\d]|[\s-]?[a-z1-9])/iy;

const LATIN_WORDS = /(?:\s[a-z]+(?!\.?[a-z\d@/:#&_-]))+/iy;

/** The last digit of a second phone number, as in "0501234567/8". */
const OTHER_LAST_DIGIT = /\/\d(?!\d)/y;

/**
 * Where the phone number begins whose first digit is at `digit`, since "(011) 443 2194" and "+ 966 50 123 4567" begin
 * before their first digit.
 */
function phoneStart(note: string, digit: number, from: number): number {
  const signs = /\+\s$|\+?\($/.exec(note.slice(Math.max(from, digit - 2), digit))?.[0] ?? "";
  const start = digit - signs.length;
  return signs && groupedNumberAt(note, start) ? start : digit;
}

function partAt(note: string, start: number): Pick<NotePart, "kind" | "text"> {
  const island = textAt(ISLAND, note, start);
  if (island) return { kind: "island", text: island };
  const link = textAt(LINK, note, start);
  if (link) return { kind: "link", text: link };
  const phone = groupedNumberAt(note, start);
  if (phone) return { kind: "number", text: phone + textAt(OTHER_LAST_DIGIT, note, start + phone.length) };
  const word = textAt(WORD, note, start);
  if (ADDRESS.test(word)) return { kind: "link", text: word };
  if (!/\d/.test(word)) return { kind: "word", text: word };
  const number = word + restOfNumber(note, start + word.length);
  const words = /[a-z]/i.test(number) ? textAt(LATIN_WORDS, note, start + number.length) : "";
  return { kind: words ? "phrase" : "number", text: number + words };
}

/** The unit behind the first word of a number, and the other words that belong to the number. */
function restOfNumber(note: string, start: number): string {
  let rest = unitAt(note, start);
  for (;;) {
    const at = start + rest.length;
    const blank = BLANKS.map((pattern) => textAt(pattern, note, at)).find(Boolean);
    if (!blank) return rest;
    const word = textAt(WORD, note, at + blank.length);
    rest += blank + word + unitAt(note, at + blank.length + word.length);
  }
}

function unitAt(note: string, at: number): string {
  const unit = textAt(UNIT, note, at);
  const name = unit.slice(1).replace(/[23²³]$/, "");
  return UNITS.has(name.toLowerCase()) ? unit : textAt(LETTER_OR_CURRENCY, note, at);
}

/** What a sticky pattern finds at this place, or an empty text. */
function textAt(pattern: RegExp, text: string, at: number): string {
  pattern.lastIndex = at;
  return pattern.exec(text)?.[0] ?? "";
}
