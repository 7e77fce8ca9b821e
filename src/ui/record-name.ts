import { type BilingualRecord, displayName } from "@tarvo/domain/foundation/names";
import { type AppLocale, sharedLocale } from "../i18n/locales";

/** The name of a truck, a customer or an item, in whichever of its two languages suits the reader better. */
export function recordName(record: BilingualRecord, locale: AppLocale): string {
  return displayName(record, sharedLocale(locale));
}
