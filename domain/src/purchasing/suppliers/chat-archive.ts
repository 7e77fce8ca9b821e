import { offsetDateTime } from "../../fields.ts";
import { riyadhMidnight } from "../../foundation/riyadh-time.ts";
import { composedForm, normalizeDigits } from "../../foundation/text.ts";
import { documentDate } from "./days.ts";

/** Marks that steer the direction of text: exports scatter them, and nobody sees them. */
const FORMAT_CHARACTERS = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069\uFEFF]/g;

const withoutFormatting = (text: string) => text.replace(FORMAT_CHARACTERS, "").trim();

/** One form for a file's name in the export's folder and in the text of the chat. */
export const whatsappAttachmentName = (name: string) => composedForm(withoutFormatting(name));

export type ChatAttachment = { name: string; sentAt: string };

/** The attachment that a line of an exported chat speaks of; null for any other line. */
export function parseWhatsappAttachment(line: string): ChatAttachment | null {
  const text = withoutFormatting(line);
  const parts = text.startsWith("[") ? bracketedParts(text) : dashedParts(text);
  if (!parts) return null;
  const name = whatsappAttachmentName(parts.name);
  const sentAt = sentTime(parts.timestamp);
  return name && sentAt ? { name, sentAt } : null;
}

type LineParts = { timestamp: string; name: string };

// Lines are cut at fixed marks, since one pattern for a whole line would try every way to share out a long run of
// blanks.

/**
 * Reads a line such as `[15/03/2024, 10:22:33 pm] Sami: <attached: invoice.pdf>`, also with a title, pages or a caption
 * before the tag.
 */
function bracketedParts(text: string): LineParts | null {
  const close = text.indexOf("]");
  const message = close < 0 ? null : messageAfterSender(text.slice(close + 1));
  const tag = /<(?:attached|(?:ال)?م\u064F?رفق):/i.exec(message ?? "");
  if (!message || !tag) return null;
  const start = tag.index + tag[0].length;
  const end = message.indexOf(">", start);
  return end < 0 ? null : { timestamp: text.slice(1, close), name: message.slice(start, end) };
}

/** Reads a line such as `15/03/24, 9:05 am - Sami: invoice.pdf (file attached)`. */
function dashedParts(text: string): LineParts | null {
  const dash = text.search(/\s-\s/);
  const message = dash < 0 ? null : messageAfterSender(text.slice(dash + 2));
  const end = message?.search(/\s\((?:file attached|ملف مرفق|الملف مرفق)\)/i) ?? -1;
  return !message || end < 0
    ? null
    : { timestamp: text.slice(0, dash).trimEnd(), name: message.slice(0, end) };
}

/** The message that follows " sender: "; null where there is no sender. */
function messageAfterSender(text: string): string | null {
  const colon = text.indexOf(":");
  return colon > 1 && /^\s/.test(text) ? text.slice(colon + 1).trimStart() : null;
}

const TIMESTAMP =
  /^(\d{1,2})\/(\d{1,2})\/(\d{4}|\d{2})[,،]?\s+(\d{1,2}):(\d{2})(?::(\d{2}))?\s*(am|pm|ص|م)?$/i;

/** When a message was sent. The chat shows Riyadh's time, always with the day before the month. */
function sentTime(timestamp: string): string | null {
  const parts = TIMESTAMP.exec(normalizeDigits(timestamp));
  if (!parts) return null;
  const [, day, month, year, hour, minute, second = "00", marker] = parts;
  const date = [year!.padStart(4, "20"), twoDigits(month!), twoDigits(day!)].join("-");
  const hours = marker ? hourOfDay(Number(hour), marker) : Number(hour);
  if (hours === null || !documentDate.safeParse(date).success) return null;
  const time = `${date}T${twoDigits(String(hours))}:${minute}:${second}+03:00`;
  return offsetDateTime.safeParse(time).success ? new Date(time).toISOString() : null;
}

function hourOfDay(hour: number, marker: string): number | null {
  if (hour < 1 || hour > 12) return null;
  return (hour % 12) + (/^(?:pm|م)$/i.test(marker) ? 12 : 0);
}

const twoDigits = (text: string) => text.padStart(2, "0");

const DATE_IN_NAME = /(?:^|[^0-9])((?:19|20)[0-9]{2})(-?)([0-9]{2})\2([0-9]{2})(?![0-9])/;

/** The start of the Riyadh day in a file name such as IMG-20240315-WA0001.jpg; only its first date counts. */
export function whatsappFileDate(name: string): string | null {
  const parts = DATE_IN_NAME.exec(normalizeDigits(name));
  if (!parts) return null;
  const [, year, , month, day] = parts;
  const date = `${year}-${month}-${day}`;
  return documentDate.safeParse(date).success ? riyadhMidnight(date).toISOString() : null;
}
