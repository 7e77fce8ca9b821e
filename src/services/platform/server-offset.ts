import { offsetDateTime } from "@tarvo/domain/fields";

const MONTHS = ["jan", "feb", "mar", "apr", "may", "jun", "jul", "aug", "sep", "oct", "nov", "dec"];
const HTTP_DATE = /^[a-z]{3}, (\d{2}) ([a-z]{3}) (\d{4}) (\d{2}):(\d{2}):(\d{2}) GMT$/i;

/** How far the server's clock is ahead of the phone's, from a `Date` header; null when it tells nothing. */
export function serverOffset(header: string | null | undefined, phoneNow: number): number | null {
  const instant = httpDate(header?.trim() ?? "");
  return Number.isFinite(instant) ? instant - phoneNow : null;
}

/**
 * Reads a header's date in its usual form or as ISO 8601, and no others, since engines differ in what they make of
 * those.
 */
function httpDate(text: string): number {
  const parts = HTTP_DATE.exec(text);
  if (!parts) return offsetDateTime.safeParse(text).success ? Date.parse(text) : NaN;
  const [, day, month = "", year, hours, minutes, seconds] = parts;
  const index = MONTHS.indexOf(month.toLowerCase());
  if (index < 0) return NaN;
  return Date.UTC(Number(year), index, Number(day), Number(hours), Number(minutes), Number(seconds));
}
