let collator: Intl.Collator | undefined;

/** One order of texts for people and for results that must repeat, whatever the machine's language. */
export function compareTexts(a: string, b: string): number {
  collator ??= new Intl.Collator("en");
  return collator.compare(a, b);
}
