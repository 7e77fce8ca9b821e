import { I18nManager } from "react-native";
import { ignore } from "../../async/ignore";
import { type AppLocale, isRtl } from "../../i18n/locales";

/**
 * Gives the phone the language's reading direction. Android uses it from the app's next start on; until then the views'
 * own direction holds.
 */
export function setPlatformLanguage(locale: AppLocale): void {
  try {
    I18nManager.allowRTL(isRtl(locale));
    I18nManager.forceRTL(isRtl(locale));
  } catch (error) {
    // No matter if this fails, since the views have their own direction.
    ignore(error);
  }
}
