import { normalizeArabic, normalizeDigits } from "../../foundation/text.ts";
import { type MeetingSegment } from "./records.ts";

const QUERY_WORDS_MAX = 8;

/** The one form in which the texts of a search are compared. */
export const fold = (text: string) => normalizeArabic(normalizeDigits(text));

/** The text by which a meeting is found. */
export function meetingSearchText(meeting: {
  title?: string | null;
  notes?: string | null;
  speakers?: Readonly<Record<string, string>> | null;
  segments?: readonly Pick<MeetingSegment, "text">[] | null;
  extra?: readonly (string | null | undefined)[] | null;
}): string {
  const { title, notes, speakers, segments, extra } = meeting;
  const texts = [title, notes, ...Object.values(speakers ?? {}), ...(segments ?? []).map(({ text }) => text)];
  return fold([...texts, ...(extra ?? [])].filter(Boolean).join("\n"));
}

export function searchWords(query: string | null | undefined): string[] {
  return fold(query ?? "")
    .split(" ")
    .filter(Boolean)
    .slice(0, QUERY_WORDS_MAX);
}

/** The first turns that hold every word of the query, also inside longer words. */
export function matchingTurns<Segment extends Pick<MeetingSegment, "text">>(
  segments: readonly Segment[],
  query: string | null | undefined,
  limit: number = 3,
): Segment[] {
  const words = searchWords(query);
  const found: Segment[] = [];
  if (words.length === 0) return found;
  for (const segment of segments) {
    const text = fold(segment.text);
    if (!words.every((word) => text.includes(word))) continue;
    found.push(segment);
    if (found.length >= limit) break;
  }
  return found;
}
