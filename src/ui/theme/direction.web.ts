import { type AppLocale, isRtl } from "../../i18n/locales";

export function setPlatformLanguage(locale: AppLocale): void {
  document.documentElement.lang = locale;
  document.documentElement.dir = isRtl(locale) ? "rtl" : "ltr";
}
