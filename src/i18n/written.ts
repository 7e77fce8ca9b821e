/** Parts of one line, each in the direction of its own words. */
export function dotted(...parts: (string | null | undefined)[]): string {
  return parts.flatMap((part) => (part ? isolate(part) : [])).join(" · ");
}

/** What somebody wrote, whatever the language of the screen: each line in the direction of its own words. */
export function written(text: string): string {
  return text.replace(/.*\S.*/g, (line) => isolate(line));
}

const isolate = (text: string) => `\u2068${text}\u2069`;
