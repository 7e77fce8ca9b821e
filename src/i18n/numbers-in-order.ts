const NATIVE_DIGITS = "٠١٢٣٤٥٦٧٨٩۰۱۲۳۴۵۶۷۸۹০১২৩৪৫৬৭৮৯";

export const ARABIC_LETTER = /[\u0620-\u063f\u0641-\u064a\u066e\u066f\u0671-\u06d3]/;

/** Arabic-Indic, Urdu and Bengali digits as ASCII digits. */
export function foldDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9\u09e6-\u09ef]/g, (digit) =>
    String(NATIVE_DIGITS.indexOf(digit) % 10),
  );
}

/**
 * What somebody wrote, with ASCII digits: Arabic in it doesn't turn the groups of a number around. Latin words keep the
 * order of what follows them by themselves, and no mark is closed behind them: it would be copied with a link.
 */
export function numbersInOrder(text: string): string {
  const folded = foldDigits(text);
  if (!ARABIC_LETTER.test(folded)) return folded;
  return folded.replace(NUMBER_OR_LATIN, (run: string, number?: string, latin = "") => {
    // "12A Tower 3" stays in one piece, "12 Tower 3" doesn't.
    const isLatin = !number || (latin && /[a-z]/i.test(number));
    return isLatin ? run.replace(/^\d/, "\u200e$&") : island(number) + latin;
  });
}

/** Reads from left to right, whatever stands around it; what is already set apart stays as it is. */
export function island(run: string): string {
  return run.startsWith("\u2066") ? run : `\u2066${run}\u2069`;
}

/** People group a phone number as they like. */
const GAP = String.raw`[ \u00a0/\u2013-]{0,3}`;

/** How a number in groups begins and how many digits follow, which alone tells its end: "050 123 4567 25 bags". */
const GROUPED = [
  // "(011) 443 2194" and "+966 (11) 443 2194".
  [String.raw`(?:(?:(?:\+|00)\d+|966) ?\(|\(0)\d+\)`, "{7,9}?"],
  // "(966) 50 123 4567".
  [String.raw`\+?\(\+?966\)`, "{9}"],
  [String.raw`(?:(?:\+|00) ?)?966(?:${GAP}0)?`, "{9}"],
  // No date with a number after it: "05-12-2026 50", "10/05/2026 1500".
  [String.raw`(?!\d\d ?[/-] ?(?:\d\d? ?[/-]|20\d\d ))0(?=5|1[1-7])`, "{9}"],
  // "50 123 4567", but not the sizes "50 100 3000".
  [String.raw`(?:0 )?(?=5\d \d{3} \d\d(?!00)\d\d)5`, "{8}"],
  ["92 ?0 ?0", "{5}"],
  ["800", "{7}"],
  // Of other countries.
  [String.raw`(?:\+|00)`, "{11,13}?"],
  // Bank accounts: "SA03 8000 0000 6080 1016 7519".
  [String.raw`(?<![a-z])(?:sa\d|ae)`, "{21}"],
];
const IN_GROUPS = `(?:${GROUPED.map(([start, more]) => `${start}(?:${GAP}\\d)${more}`).join("|")})(?!\\d)`;

/** As in «1 1/2 بوصة». */
const WHOLE_BEFORE_FRACTION = String.raw`[1-9][ \u00a0](?=[1357]/[248](?![\d/]))`;

/** What stands before the digits of "AX200", "SO-2024", "Ø 12" and "-5". */
const BEFORE_DIGITS = String.raw`(?:(?<![a-z])[a-z]+[-#]?|[ø\u03a6\u03c6\u2205\u2300][ \u00a0]?)?[+\u2212-]?`;

/** What is joined to a digit: "60x60", "12A", "12/5/2026", "5%-10%", "1P+E". */
const JOINED = String.raw`[a-z\d\u00b0\u00b2\u00b3]|[%\u066a]?[.,:/_%\u066a\u066b\u066c\u2013-](?:${IN_GROUPS}|(?=[a-z\d]))|\+(?=[a-z])`;

/** "30 x 60". */
const TIMES = String.raw`(?:[ \u00a0]|(?<=\d))x[ \u00a0]?(?=\d)`;

const UNITS =
  "[cmk]?m[23]?|mtr|inch|in|ft|kg|tons?|ltr|ml|kw|kva|hp|btu|amps?|bar|pcs?|bags?|box|(?:sar?|sr)(?! [1-9])|[ap]m";

/**
 * The blank in "25 kg", "7:00 AM", "1250 SR", "63 A" and "46.6753° E", but not in the plate "1234 A B J", before the
 * flats of "5 C-12" and "5 B 12" or the price of "20 SR 350".
 */
const BEFORE_UNIT = String.raw`(?<=[\d\u00b0])[ \u00a0](?=(?:${UNITS}|(?![b-f] \d{1,3}\b)[a-wyz](?! [a-z]\b|-\d))(?![a-z\d+]))`;

/** «خرسانة C 30», «المبنى:B 12», and the plate "A B J 1234". */
const AFTER_LETTER = String.raw`(?<![a-z\d]|[ -~][!-')-~])(?:[a-z][ \u00a0]){0,3}[a-wyz][ \u00a0]\d(?:${JOINED})*`;

/** The code of a gate: "1234#", "*1234#". */
const KEYED = String.raw`(?<![a-z\d*#])(?=[*\d]*#)[*#]*\d[\d*#]*`;

/** A place as maps write it: "RGH4+5J". */
const PLUS_CODE = String.raw`(?<![a-z\d])(?=\d*[a-z])[2-9cfghjmpqrvwx]{4,8}\+[2-9cfghjmpqrvwx]{2,3}(?![a-z\d])`;

const NUMBER = String.raw`${KEYED}|${PLUS_CODE}|${AFTER_LETTER}|(?:[\u2212-]?${IN_GROUPS}|${WHOLE_BEFORE_FRACTION}|${BEFORE_DIGITS}\d)(?:${TIMES}|${JOINED}|${BEFORE_UNIT})*[%\u066a]?`;

/**
 * "Gate 3, call 0501234567": a word of two letters or more that touch no digit, or an address as "ali.2@example.com" and
 * "a-1.com/b", with all that follows up to the next Arabic.
 */
const LATIN = String.raw`(?:(?<![\w.+-])[\w.+-]+(?:@(?=[a-z])|\.[a-z]{2,}/)|(?<![a-z\d])[a-z]{2,}(?![a-z\d]|[-#]\d))[ -~]*`;

/** «العنوان RHMA3184 حي»: alone among Arabic it keeps its order by itself, and a mark would be copied with it. */
const LONE_CODE = String.raw`(?<=[\u0620-\u06d3][ :]{0,2})[a-z][a-z\d+-]*(?=[^a-z\d\u0620-\u06d3]*(?:[\u0620-\u06d3]|$))`;

/** Or what is already set apart, or the plus of "20+5". */
const NUMBER_OR_LATIN = new RegExp(
  String.raw`\u2066[^\u2066\u2069]*\u2069|${LONE_CODE}|(?<=[a-z\d%\u066a])\+(?=\d)|${LATIN}|(${NUMBER})([ \u00a0]?${LATIN})?`,
  "gi",
);
