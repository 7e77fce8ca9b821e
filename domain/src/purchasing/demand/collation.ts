/** One order of texts for the whole engine, whatever the machine's language: seeded draws follow it. */
export const compareTexts = new Intl.Collator("en").compare;
