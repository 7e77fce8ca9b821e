/**
 * Builds the bridge's paths under one version prefix. Only inserted parts are encoded, so a slash
 * in a ref becomes %2F while the template's own slashes and ?journal= stay as written.
 */
const at = (strings: TemplateStringsArray, ...parts: string[]) =>
  `/tarvo/v1/${String.raw({ raw: strings.raw }, ...parts.map(encodeURIComponent))}`;

/** The paths of the bridge to the tax engine. */
export const BRIDGE_PATHS = {
  documents: at`documents`,
  document: (ref: string) => at`documents/${ref}`,
  retry: (ref: string) => at`documents/${ref}/retry`,
  payments: at`payments`,
  journals: at`journals`,
  customerBalance: (customer: string) => at`customers/${customer}/balance`,
  day: (date: string, journal: string) => at`days/${date}?journal=${journal}`,
  health: at`health`,
} as const;
