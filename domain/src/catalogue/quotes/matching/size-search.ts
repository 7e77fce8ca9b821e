import { rounded } from "../../../foundation/statistics.ts";
import { prepareRequest } from "../names/prepare-text.ts";

const MOST_SIZES = 4;
/** «1 1/2», «3/4», and numbers such as «0.75», also joined to «60x60». */
const SIZES = /(?<!\S)(?:(?:\d+ )?\d+\/\d+|\d+(?:\.\d+)?(?:x\d+(?:\.\d+)?)*)(?!\S)/g;

/** The sizes in a text by which to search for it: «1 1/2», «3», «0.75». */
export function sizeNumbers(text: string): string[] {
  const sizes = prepareRequest(text).match(SIZES) ?? [];
  return [...new Set(sizes.flatMap((size) => size.split("x")))].slice(0, MOST_SIZES);
}

/** The fractions that people write for quarters behind a decimal point. */
const QUARTERS: ReadonlyMap<number, string> = new Map([
  [0.5, "1/2"],
  [0.25, "1/4"],
  [0.75, "3/4"],
]);

/**
 * The source of a regular expression that finds a size however it is written; null when the text is no size. That of
 * "1/2" also finds «1 1/2».
 */
export function sizePattern(size: string): string | null {
  const match = /^(?:(\d+(?:\.\d+)?)|(?:(\d+) )?(\d+)\/(\d+))$/.exec(size);
  if (!match) return null;
  const [, plain, whole = "0", over, under] = match;
  const spellings = plain === undefined ? ofFraction(whole, over!, under!) : ofNumber(plain);
  const noFraction = /^\d+$/.test(size) ? "| *[0-9]+/[0-9]" : "";
  return `(^|[^0-9./])(${spellings.join("|").replaceAll(".", "[.]")})(?![0-9/]|[.][0-9]${noFraction})`;
}

function ofFraction(whole: string, over: string, under: string): string[] {
  const value = Number(whole) + Number(over) / Number(under);
  const fraction = behindWhole(whole, `${over}/${under}`);
  return Number.isInteger(value * 1000) ? [fraction, String(value)] : [fraction];
}

function ofNumber(text: string): string[] {
  const value = Number(text);
  const quarter = QUARTERS.get(rounded(value % 1, 2));
  return quarter === undefined ? [text] : [text, behindWhole(String(Math.trunc(value)), quarter)];
}

const behindWhole = (whole: string, fraction: string) =>
  Number(whole) > 0 ? `${whole}[ -]*${fraction}` : fraction;
