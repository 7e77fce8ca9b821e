/** Matches one invisible mark of text direction, as a part of longer patterns. */
export const DIRECTION_MARK = "[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]";
const DIRECTION_MARKS = new RegExp(DIRECTION_MARK, "g");

/**
 * Text copied from a phone's contacts or a right-to-left page often carries invisible marks of its direction. Leave
 * them out before judging whether it is a number, a code or an address.
 */
export const withoutDirectionMarks = (text: string): string => text.replace(DIRECTION_MARKS, "");
