import { ar } from "./ar";
import { bn } from "./bn";
import { en, type TranslationKey } from "./en";
import { dayAndHour } from "./gregorian";
import { type AppLocale } from "./locales";
import { ur } from "./ur";
import { isolate } from "./written";

export type TranslationParams = Readonly<Record<string, string | number | boolean | null | undefined>>;

/** `translate` in the language of a screen. */
export type Translate = (key: TranslationKey, params?: TranslationParams) => string;

/** The texts of each language, behind a function so that a language is loaded only when it is first shown. */
const dictionaries: Record<AppLocale, () => Readonly<Record<string, string>>> = {
  ar: () => ar,
  en: () => en,
  ur: () => ur,
  bn: () => bn,
};

const PLAIN_NUMERAL = /^[+-]?\d+([.,]\d+)*$/;

/** The key's text, in Arabic where the locale has none, with its placeholders filled. */
export function translate(locale: AppLocale, key: TranslationKey, params?: TranslationParams): string {
  const text = textOf(locale, key) ?? textOf("ar", key) ?? key;
  if (!params) return text;
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
    const value = Object.hasOwn(params, name) ? params[name] : undefined;
    if (value === undefined) return placeholder;
    if (typeof value !== "string" || value === "") return String(value);
    if (locale === "en" && PLAIN_NUMERAL.test(value)) return value;
    return key.startsWith("driver.") ? isolate(value) : value;
  });
}

/** Date and short time in the phone's own time zone; what is no time comes back as it is. */
export function formatDateTime(locale: AppLocale, time: string | number): string {
  const instant = new Date(time);
  return Number.isNaN(instant.getTime())
    ? String(time)
    : dayAndHour(instant, locale, { dateStyle: "medium" });
}

function textOf(locale: AppLocale, key: string): string | undefined {
  const texts = dictionaries[locale]();
  return Object.hasOwn(texts, key) ? texts[key] : undefined;
}
