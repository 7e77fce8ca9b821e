import { type AppLocale } from "../../i18n/locales";

/** Each language's name in that language, so that people find their own among foreign ones. */
export const languageNames: Readonly<Record<AppLocale, string>> = {
  ar: "العربية",
  en: "English",
  ur: "اردو",
  bn: "বাংলা",
};
