import { ARABIC_LETTER, numbersInOrder } from "./numbers-in-order";

const BLANK_OR_LINK = /^\s*(?:https?:\/\/\S+\s*)?$/i;
const BEGINS_LATIN = /^\P{L}*[a-zA-Z]/u;

/** A line that `directed` has turned, or whose first letter, its numbers aside, is Arabic. */
const READS_FROM_RIGHT =
  /^(?:\u2066[^\u2069]*\u2069|[^\p{L}\u2066\u2067])*(?:\u2067|(?=\p{L})[\u0590-\u08ff])/u;

/** Parts of one line, each in the direction of its own words. A part may have several lines, as an agreement does. */
export function dotted(...parts: (string | null | undefined)[]): string {
  // Each line is set apart, since a mark holds only until its line ends.
  const apart = (part: string) => part.replace(/.+/g, (line) => `${directed(line)}\u2069`);
  return parts.flatMap((part) => (part ? apart(part) : [])).join(" · ");
}

/**
 * What somebody wrote, for a screen of any language: each line in the direction of its own words. No mark ends that
 * direction, since the line's end does, and phones would take a mark behind a link for a part of the link.
 *
 * A letter mark at the line's start gives Android's whole paragraph that direction too, or words and numbers would be
 * mixed up from the second row on. Behind a label the mark would mix up the first row: such a text needs a row of its
 * own, or `dotted`.
 */
export function written(text: string): string {
  return text.replace(/.+/g, (line) => {
    if (BLANK_OR_LINK.test(line)) return line;
    const shown = directed(line);
    return (READS_FROM_RIGHT.test(shown) ? "\u200f" : "\u200e") + shown;
  });
}

/** Turns a line the way of its first letter, or of half of its words if the first is Latin, as in «CASH - ابو علي». */
function directed(line: string): string {
  // Links, numbers and codes, which don't count, have a digit or a dot within.
  const counted = line.replace(/[!-~]+/g, (word) => (/\d|\.\w/.test(word) ? "" : word));
  const words = counted.split(/\s+/).filter((word) => /\p{L}/u.test(word));
  const arabic = words.filter((word) => ARABIC_LETTER.test(word));
  const isArabic = arabic.length > 0 && arabic.length >= words.length / 2;
  return (BEGINS_LATIN.test(line) && isArabic ? "\u2067" : "\u2068") + numbersInOrder(line);
}

/** Keeps a name or a time of the other writing direction from reordering the words around it. */
export function isolate(text: string): string {
  return `\u2068${text}\u2069`;
}
