/** One order of texts for people and for results that must repeat, whatever the machine's language. */
export const compareTexts = new Intl.Collator("en").compare;
