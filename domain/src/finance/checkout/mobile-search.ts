import { withoutDirectionMarks } from "../../direction-marks.ts";
import { normalizeDigits, normalizeSaudiMobile } from "../../foundation/text.ts";

/** How many searches by mobile number are allowed in a day; they are limited, since such a number leads to a person. */
export const COUNTER_MOBILE_SEARCHES_PER_DAY = 100;

/** "+9665" and eight digits when a search text is a Saudi mobile number; null for any other text. */
export function counterMobileOf(text: string): string | null {
  if (!/^[\d\s()+-]+$/.test(normalizeDigits(withoutDirectionMarks(text)))) return null;
  const mobile = normalizeSaudiMobile(text);
  return mobile !== null && /^\+9665\d{8}$/.test(mobile) ? mobile : null;
}
