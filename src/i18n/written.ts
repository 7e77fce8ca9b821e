import { numbersInOrder } from "./numbers-in-order";

const BLANK_OR_LINK = /^\s*(?:https?:\/\/\S+\s*)?$/i;
/** Such a line reads from right to left, although its first letter is the link's. */
const LINK_BEFORE_ARABIC = /^\s*https?:\/\/\S+\s[^a-z]*[\u0620-\u064a]/i;

/** Parts of one line, each in the direction of its own words. A part may have several lines, as an agreement does. */
export function dotted(...parts: (string | null | undefined)[]): string {
  // Each line is set apart, since a mark holds only until its line ends.
  const apart = (part: string) => part.replace(/.+/g, (line) => isolate(numbersInOrder(line)));
  return parts.flatMap((part) => (part ? apart(part) : [])).join(" · ");
}

/**
 * What somebody wrote, for `TextAsWritten` on a screen of any language: each line in the direction of its own words.
 * No mark ends that direction, since the line's end does, and phones would take a mark behind a link for a part of
 * the link.
 */
export function written(text: string): string {
  return text.replace(/.+/g, (line) => {
    if (BLANK_OR_LINK.test(line)) return line;
    return (LINK_BEFORE_ARABIC.test(line) ? "\u2067" : "\u2068") + numbersInOrder(line);
  });
}

/** Keeps a name or a time of the other writing direction from reordering the words around it. */
export function isolate(text: string): string {
  return `\u2068${text}\u2069`;
}
