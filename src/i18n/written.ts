/** Parts of one line, each in the direction of its own words. */
export function dotted(...parts: (string | null | undefined)[]): string {
  return parts.flatMap((part) => (part ? isolate(part) : [])).join(" · ");
}

/** What somebody wrote, whatever the language of the screen: each line in the direction of its own words. */
export function written(text: string): string {
  return text.replace(/.+/g, (line) => (line.trim() ? isolate(line) : line));
}

/** Keeps a name or a time of the other writing direction from reordering the words around it. */
export function isolate(text: string): string {
  return `\u2068${text}\u2069`;
}
