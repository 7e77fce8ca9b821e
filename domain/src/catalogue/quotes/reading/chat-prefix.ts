import { DIRECTION_MARK } from "../../../direction-marks.ts";
import { normalizeDigits } from "../../../foundation/text.ts";

const DATE = String.raw`(?:\d{1,2}[/.-]\d{1,2}[/.-]\d{2,4}|\d{4}[/.-]\d{1,2}[/.-]\d{1,2})`;
const TIME = String.raw`\d{1,2}:\d{2}(?::\d{2})?`;

/** «[12/03/2025, 10:15:07] Customer: » of a copied chat; «[PVC 110] كوع 45: » names goods. */
export const CHAT_PREFIX = new RegExp(
  String.raw`^\[(?=[^\]\n]{0,40}(?:${DATE}|${TIME}))[^\]\n]{4,40}\]\s*[^:\n]{1,60}:(?:\s+|$)`,
);

const exportPrefix = (halfOfDay: string) =>
  new RegExp(String.raw`^\s*${DATE},?\s+${TIME}(?:\s?${halfOfDay})?\s+[-–]\s+[^:\n]{1,60}:(?:\s+|$)`, "i");
/** «12/03/2025, 10:15 pm - Customer: » of an exported chat. */
export const EXPORT_PREFIX = exportPrefix(String.raw`[ap]\.?m\.?`);
const ARABIC_EXPORT_PREFIX = exportPrefix(String.raw`(?:[ap]\.?m\.?|[صم])`);

const DIRECTION_MARKS = new RegExp(`${DIRECTION_MARK}|\uFEFF`, "g");

/** Without the time and sender in front, however a phone marks directions and writes digits, commas and am or pm. */
export const withoutSender = (line: string): string =>
  [CHAT_PREFIX, ARABIC_EXPORT_PREFIX].reduce((text, prefix) => text.slice(prefixLength(text, prefix)), line);

function prefixLength(line: string, prefix: RegExp): number {
  if (!line.includes(":")) return 0;
  const plain = normalizeDigits(line.replace(DIRECTION_MARKS, "")).replaceAll("،", ",");
  let left = prefix.exec(plain)?.[0].length ?? 0;
  let length = 0;
  // Only marks of direction were taken out, so they are counted again to find the place in the line as written.
  for (; left > 0; length++) if (line[length]!.search(DIRECTION_MARKS) < 0) left--;
  return length;
}
