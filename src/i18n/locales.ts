import { DEFAULT_LOCALE, type Locale } from "@tarvo/domain/foundation/vocabularies";

/** The app's languages, in the order in which the language button goes through them. */
export const APP_LOCALES = ["ar", "en", "ur", "bn"] as const;
export type AppLocale = (typeof APP_LOCALES)[number];

const RTL_LOCALES: readonly AppLocale[] = ["ar", "ur"];

/** Tags for the platform's date and number formatters, all with Latin digits. */
export const formatLocale: Readonly<Record<AppLocale, string>> = {
  ar: "ar-SA-u-nu-latn",
  en: "en-GB",
  ur: "ur-PK-u-nu-latn",
  bn: "bn-BD-u-nu-latn",
};

export function isLocale(value: unknown): value is AppLocale {
  return (APP_LOCALES as readonly unknown[]).includes(value);
}

/** The value if it is a locale, else the language of the tag if the app speaks it, else Arabic. */
export function parseLocale(value: unknown, tag?: string): AppLocale {
  if (isLocale(value)) return value;
  const language = tag?.split(/[-_]/)[0]?.toLowerCase();
  return isLocale(language) ? language : DEFAULT_LOCALE;
}

/** The stored choice, else the phone's language. */
export function preferredLocale(stored?: unknown): AppLocale {
  if (isLocale(stored)) return stored;
  try {
    return parseLocale(stored, new Intl.DateTimeFormat().resolvedOptions().locale);
  } catch {
    return DEFAULT_LOCALE;
  }
}

export function nextLocale(locale: AppLocale): AppLocale {
  return APP_LOCALES[APP_LOCALES.indexOf(locale) + 1] ?? APP_LOCALES[0];
}

const sharedLocales: Readonly<Record<AppLocale, Locale>> = { ar: "ar", en: "en", ur: "ar", bn: "en" };

/** The language in which records carry their names: they know Arabic and English only. */
export function sharedLocale(locale: AppLocale): Locale {
  return sharedLocales[locale];
}

/** The language in which a session shows the app: only drivers may use all four, others have Arabic and English. */
export function workspaceLocale(locale: AppLocale, allFour: boolean): AppLocale {
  return allFour ? locale : sharedLocale(locale);
}

export function nextWorkspaceLocale(locale: AppLocale, allFour: boolean): AppLocale {
  if (allFour) return nextLocale(locale);
  return sharedLocale(locale) === "en" ? "ar" : "en";
}

export function isRtl(locale: AppLocale): boolean {
  return RTL_LOCALES.includes(locale);
}
