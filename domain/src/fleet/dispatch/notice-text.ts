import { normalizeDigits } from "../../foundation/text.ts";

const DIRECTION_AND_JOINING = /[\u200C-\u200F\u202A-\u202E\u2066-\u2069\u061C\uFEFF]/g;
const MARKS_AND_TATWEEL = /[\u064B-\u065F\u0670\u0640]/g;
const DIGITS = /[\u0660-\u0669\u06F0-\u06F9]+/g;

/** An authority's message without what is only there for the eye. Letters and separators stay as written. */
export function normalizeNoticeText(text: string): string {
  return text
    .replace(DIRECTION_AND_JOINING, "")
    .replace(MARKS_AND_TATWEEL, "")
    .replace(DIGITS, normalizeDigits)
    .replace(/\s+/g, " ")
    .trim();
}
