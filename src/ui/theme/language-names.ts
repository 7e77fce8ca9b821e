import { type AppLocale } from "../../i18n/locales";

/** Each in itself, so that whoever lost the way in a foreign language finds his own. */
export const languageNames: Readonly<Record<AppLocale, string>> = {
  ar: "العربية",
  en: "English",
  ur: "اردو",
  bn: "বাংলা",
};
