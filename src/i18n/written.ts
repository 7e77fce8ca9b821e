import { numbersInOrder } from "./numbers-in-order";

const BLANK_OR_LINK = /^\s*(?:https?:\/\/\S+\s*)?$/i;

/** Parts of one line, each in the direction of its own words. */
export function dotted(...parts: (string | null | undefined)[]): string {
  return parts.flatMap((part) => (part ? isolate(numbersInOrder(part)) : [])).join(" · ");
}

/**
 * What somebody wrote, for `TextAsWritten` on a screen of any language: each line in the direction of its own words.
 * No mark ends that direction, since the line's end does, and phones would take a mark behind a link for a part of
 * the link.
 */
export function written(text: string): string {
  return text.replace(/.+/g, (line) => (BLANK_OR_LINK.test(line) ? line : `\u2068${numbersInOrder(line)}`));
}

/** Keeps a name or a time of the other writing direction from reordering the words around it. */
export function isolate(text: string): string {
  return `\u2068${text}\u2069`;
}
