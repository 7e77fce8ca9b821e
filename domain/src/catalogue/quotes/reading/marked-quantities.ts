import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { countedUnit } from "../names/quote-units.ts";
import { extractSpecs } from "../names/specs.ts";
import { type Asked, askedIn } from "./asked-quantity.ts";
import { columnOf } from "./columns.ts";
import { asksCount, asksFor, parseLine, type RequestLine } from "./line.ts";
import { isCount, RIYALS, startsWithSizeUnit } from "./written-counts.ts";

/** The marks by which lines are alike; dashes of every length count as the first. */
const MARKS = ["-", "=", ":", "("] as const;
type Mark = (typeof MARKS)[number];
const ANY_MARK = "[-–—=:(]";
const markOf = (sign: string): Mark => MARKS.find((mark) => mark === sign) ?? "-";

/** A line with a number behind a mark, such as «كوع - 10». */
interface Marked {
  line: RequestLine;
  mark: Mark;
  /**
   * The number may be the quantity ("open"), or the line begins with another that may be ("either"). It was read as the
   * quantity already ("read"), or is a size or a price ("other").
   */
  kind: "open" | "either" | "read" | "other";
  name: string;
  number: number;
}

/**
 * Gives lines such as «كوع - 10» their quantity where a message has enough of them, since in a single one the number may
 * be a size. Lines in `settled` stay as they are, because a table or the caller has told what they mean.
 */
export function withMarkedQuantities(
  lines: readonly RequestLine[],
  settled: ReadonlySet<RequestLine>,
): RequestLine[] {
  const marked = lines.flatMap((line) => (settled.has(line) ? [] : (readMark(line) ?? [])));
  const changed = new Map<RequestLine, RequestLine | null>();
  for (const mark of MARKS) {
    const alike = marked.filter((found) => found.mark === mark);
    if (!tellQuantities(alike)) continue;
    const isSize = sizesAmong(alike);
    const mayBeSize = !alike.some(({ kind, name }) => kind === "read" || /\d/.test(name));
    for (const found of alike) {
      if (found.kind === "either") changed.set(found.line, withoutQuantity(found));
      const counted = found.kind === "open" && !isSize(found) ? withQuantity(found) : null;
      if (counted) changed.set(found.line, { ...counted, mayBeSize });
    }
  }
  return lines.map((line) => changed.get(line) ?? line);
}

const ofKind = (marked: readonly Marked[], kind: Marked["kind"]) =>
  marked.filter((found) => found.kind === kind);

/** Whether the numbers behind one mark are quantities. */
function tellQuantities(marked: readonly Marked[]): boolean {
  const open = ofKind(marked, "open");
  return (
    open.length + ofKind(marked, "read").length >= 3 &&
    // A few names begin with a number, such as "2 model plate". Where more lines do, they begin with their quantity.
    open.length >= 3 * ofKind(marked, "either").length &&
    ofKind(marked, "other").length === 0 &&
    !open.some((found, at) => at > 0 && differInSize(open[at - 1]!, found))
  );
}

/** Whether two lines in a row name one thing, so that their numbers are its sizes, as of sandpaper. */
const differInSize = (above: Marked, below: Marked): boolean =>
  above.line.index === below.line.index - 1 && normalizeArabic(above.name) === normalizeArabic(below.name);

/** The common sizes of pipes, breakers and sheets of steel. */
const COMMON_SIZES: ReadonlySet<number> = new Set([
  ...[16, 20, 25, 32, 40, 45, 50, 63, 75, 90, 110, 125, 160, 200],
  ...[304, 316],
]);
/** The common sizes that can't be quantities, since hardly anybody orders so many. */
const ONLY_SIZES: ReadonlySet<number> = new Set([63, 110, 304, 316]);

/**
 * Returns a function that tells which numbers are sizes: common sizes are where all numbers are such, or where one can
 * be nothing else, as in "PVC pipe - 110".
 */
function sizesAmong(marked: readonly Marked[]): (found: Marked) => boolean {
  const haveSizes =
    marked.every(({ number }) => COMMON_SIZES.has(number)) ||
    ofKind(marked, "open").some(({ name, number }) => ONLY_SIZES.has(number) && !/\d/.test(name));
  return ({ number }) => haveSizes && COMMON_SIZES.has(number);
}

const withQuantity = ({ line, name, number }: Marked): RequestLine | null =>
  readAgain(line, { qty: number, unit: line.unit, words: name.split(" "), note: "qty_at_end" });

/** Leaves "2 model plate - 5" to a person, since either number may be the quantity. */
const withoutQuantity = ({ line }: Marked): RequestLine | null =>
  readAgain(line, { qty: null, unit: null, words: askedIn(line.raw, true)?.words ?? [] });

const readAgain = ({ raw, index, group, source }: RequestLine, asked: Asked): RequestLine | null =>
  parseLine(raw, index, group, source, undefined, asked);

const ENDS_IN_NUMBER = new RegExp(
  `^(.*[^-–—=:( ]) ?(?:${ANY_MARK} ?)*(${ANY_MARK}) ?(\\d+(?:[./ ]\\d+)*)[).*!, ]*$`,
  "u",
);

function readMark(line: RequestLine): Marked | null {
  const [, name = "", sign = "", written = ""] = ENDS_IN_NUMBER.exec(line.phrase) ?? [];
  if (!written) return readOther(line);
  const digits = written.replace(/\D/g, "");
  if (isCode(digits) || isLabel(name)) return null;
  const found = { line, mark: markOf(sign), name, number: Number(digits) };
  if (digits !== written) return { ...found, kind: "other" };
  // A line with two counts is left to a person: «كوع - 10 = 50», «كوع 10 حبات = 50».
  const isOnlyCount = countsIn(line.raw).join(" ") === digits && !asksFor(name, asksCount);
  if (!isOnlyCount) return null;
  if (line.qty === null) return { ...found, kind: "open" };
  return { ...found, kind: isCount(line.unit) ? "other" : "either" };
}

/** Whether digits are those of a telephone, a model or a year, since from a thousand on people order round numbers. */
const isCode = (digits: string): boolean => /^(?:\d{6,}|\d{3,}[1-9])$/.test(digits);

/** Words for what the number behind them measures. */
const SIDES: ReadonlySet<string> = new Set([
  ...["طول", "عرض", "ارتفاع", "عمق", "قطر", "سماكه", "سمك"],
  ...["length", "width", "height", "depth", "diameter", "thickness"],
]);

/**
 * Whether a name ends in a word that tells what the number is: «المقاس: 4», «العرض: 3», "Total = 9". In "Nails 14 no -
 * 5" that word belongs to the number in front of it.
 */
function isLabel(name: string): boolean {
  const [last = "", before = ""] = name.split(" ").reverse();
  if (SIDES.has(normalizeArabic(last).replace(/^ال/, ""))) return true;
  return !/\d$/.test(before) && ["serial", "detail", "price", "total"].includes(columnOf(last) ?? "");
}

const CURRENCY = `(?:\\p{Sc}|${RIYALS})`;
/** "Cat-6" and "GBH 2-26" are models. */
const MODEL_DASH = /(?<=[a-z\d])-(?=\d)/gi;
const WHOLE_NUMBER = new RegExp(`${ANY_MARK}\\s*(\\d+(?:,\\d{3})*)(?![.,/]?\\d)(?=(.{0,12}))`, "gu");
const IS_NO_COUNT = new RegExp(`^\\s*(?:[x×%"”″]|${CURRENCY})`, "iu");

/** The whole numbers behind a mark, but no prices and none with a unit. */
const countsIn = (raw: string): string[] =>
  [...normalizeDigits(raw).replace(MODEL_DASH, "").matchAll(WHOLE_NUMBER)]
    .filter(([, , rest = ""]) => !IS_NO_COUNT.test(rest) && !startsWithUnit(rest))
    .map(([, number = ""]) => number.replaceAll(",", ""));

const startsWithUnit = (text: string): boolean =>
  startsWithSizeUnit(text) || countedUnit(text.trim().split(/\s/)[0]) !== null;

const QUANTITY = new RegExp(`(${ANY_MARK})\\s*(\\d+)`, "gu");
const PRICE = new RegExp(`(${ANY_MARK})\\s*(?:\\d[\\d.,]*\\s*)?${CURRENCY}`, "iu");
const LAST_PART = new RegExp(`(${ANY_MARK}) ?(\\d[^-–—=:(]*)$`, "u");

/** Finds what else than a bare number stands behind a mark: «كوع - 10 حبات», «كوع - 14 ريال», "elbow - 4 inch". */
function readOther(line: RequestLine): Marked | null {
  const said = normalizeDigits(line.raw);
  const quantity = [...said.matchAll(QUANTITY)].find(([, , number]) => Number(number) === line.qty);
  const [, sign] = quantity ?? PRICE.exec(said) ?? sizeAtEnd(line.phrase) ?? [];
  if (sign === undefined) return null;
  return { line, mark: markOf(sign), name: "", number: 0, kind: quantity ? "read" : "other" };
}

function sizeAtEnd(phrase: string): RegExpExecArray | null {
  const found = LAST_PART.exec(phrase);
  const specs = extractSpecs(found?.[2] ?? "");
  return ["inch", "len", "watt", "amp"].some((cls) => specs.has(cls)) ? found : null;
}
