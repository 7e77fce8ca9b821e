import { I18nManager } from "react-native";
import { ignore } from "../../async/ignore";
import { type AppLocale, isRtl } from "../../i18n/locales";

/** Android takes the direction up at the next start of the app; until then the views' own one holds. */
export function setPlatformLanguage(locale: AppLocale): void {
  try {
    I18nManager.allowRTL(isRtl(locale));
    I18nManager.forceRTL(isRtl(locale));
  } catch (error) {
    // The views' own direction goes on holding.
    ignore(error);
  }
}
