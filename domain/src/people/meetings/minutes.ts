import * as z from "zod";
import { clip } from "../../clip.ts";
import { normalizeDigits, singleSpaced } from "../../foundation/text.ts";
import { parseClock } from "./clock.ts";
import { type MeetingMinutes, type MinutesLine } from "./records.ts";

const LIMITS = {
  title: 120,
  summary: 4000,
  line: 600,
  mark: 10,
  topic: 80,
  speaker: 40,
  name: 60,
  reason: 300,
  /** The limit for the person and for the date that an action item names. */
  ownerOrDue: 80,
  /** The most entries of a list. */
  lines: 40,
  topics: 12,
} as const;

const text = z.string().catch("");
const optionalText = z.string().nullable().catch(null);
/** A list in which a malformed element counts as a blank one. */
const list = <Shape extends z.ZodRawShape>(element: z.ZodObject<Shape>) =>
  z.array(element.catch(() => element.parse({}))).catch([]);

const line = z.object({ ar: text, en: text, at: optionalText });

/** The AI model's answer: any object is read, whatever it lacks. */
export const RawMinutesSchema = z.object({
  title_ar: text,
  title_en: text,
  summary_ar: text,
  summary_en: text,
  decisions: list(line),
  open_questions: list(line),
  action_items: list(line.extend({ owner: optionalText, due: optionalText })),
  topics: list(z.object({ ar: text, en: text })),
  speaker_names: list(z.object({ speaker: text, name: text, reason: text })),
});
export type RawMinutes = z.infer<typeof RawMinutesSchema>;

export interface CleanedActionItem {
  taskAr: string;
  taskEn: string;
  owner: string | null;
  due: string | null;
  atMs: number | null;
}

export interface CleaningOptions {
  /** The recording's length, if it is known. */
  durationMs: number | null;
  /** The labels in the transcript. */
  speakers: readonly string[];
  model: string;
  now: Date;
}

/** Minutes that can be kept, out of what the model wrote. */
export function cleanMinutes(
  raw: RawMinutes,
  { durationMs, speakers, model, now }: CleaningOptions,
): { minutes: MeetingMinutes; actionItems: CleanedActionItem[] } {
  const title = bothLanguages({ ar: raw.title_ar, en: raw.title_en }, LIMITS.title);
  const summary = bothLanguages({ ar: raw.summary_ar, en: raw.summary_en }, LIMITS.summary);
  const markOf = (at: string | null) => timeMark(at, durationMs);
  const lines = (entries: RawMinutes["decisions"]): MinutesLine[] =>
    written(entries, LIMITS.line, LIMITS.lines).map(({ ar, en, entry }) => ({
      ar,
      en,
      at: markOf(entry.at),
    }));

  return {
    minutes: {
      titleAr: title.ar,
      titleEn: title.en,
      summaryAr: summary.ar,
      summaryEn: summary.en,
      decisions: lines(raw.decisions),
      openQuestions: lines(raw.open_questions),
      topics: written(raw.topics, LIMITS.topic, LIMITS.topics).map(({ ar, en }) => ({ ar, en })),
      speakerSuggestions: speakerSuggestions(raw.speaker_names, speakers),
      model,
      writtenAt: now.toISOString(),
    },
    actionItems: written(raw.action_items, LIMITS.line, LIMITS.lines).map(({ ar, en, entry }) => ({
      taskAr: ar,
      taskEn: en,
      owner: tidy(entry.owner, LIMITS.ownerOrDue) || null,
      due: tidy(entry.due, LIMITS.ownerOrDue) || null,
      atMs: parseClock(markOf(entry.at)),
    })),
  };
}

/** The text on one line, cut to the given length. */
const tidy = (value: string | null | undefined, length: number) => clip(singleSpaced(value ?? ""), length);

/** Both texts, each replaced by the other where it is missing. */
function bothLanguages(texts: { ar: string; en: string }, length: number) {
  const ar = tidy(texts.ar, length);
  const en = tidy(texts.en, length);
  return { ar: ar || en, en: en || ar };
}

/** The entries that have a text, up to `most` of them. */
function written<Entry extends { ar: string; en: string }>(
  entries: readonly Entry[],
  length: number,
  most: number,
) {
  return entries
    .map((entry) => ({ ...bothLanguages(entry, length), entry }))
    .filter(({ ar }) => ar !== "")
    .slice(0, most);
}

/** The time that a line names; null when it can't be read or lies more than a second behind the recording's end. */
function timeMark(at: string | null, durationMs: number | null): string | null {
  const ms = parseClock(at);
  if (ms === null || (durationMs !== null && ms > durationMs + 1000)) return null;
  return tidy(at, LIMITS.mark);
}

/** The first guess for each speaker of the transcript; the model may write "Speaker 2" for "2". */
function speakerSuggestions(guesses: RawMinutes["speaker_names"], speakers: readonly string[]) {
  const suggestions = new Map<string, { speaker: string; name: string; reason: string }>();
  for (const guess of guesses) {
    const label = normalizeDigits(tidy(guess.speaker, LIMITS.speaker));
    const speaker = [label, /\d+/.exec(label)?.[0]].find((found) => found && speakers.includes(found));
    const name = tidy(guess.name, LIMITS.name);
    if (!speaker || !name || suggestions.has(speaker)) continue;
    suggestions.set(speaker, { speaker, name, reason: tidy(guess.reason, LIMITS.reason) });
  }
  return [...suggestions.values()];
}

const SENTENCE_ENDS = [". ", "。", "؟ "];

/** The beginning of a summary, up to a sentence's end where one comes late enough. */
export function summaryExcerpt(summary: string | null | undefined, max: number = 220): string | null {
  const whole = tidy(summary, LIMITS.summary);
  if (whole === "") return null;
  if (whole.length <= max) return whole;
  const head = clip(whole, max);
  const end = Math.max(...SENTENCE_ENDS.map((mark) => head.lastIndexOf(mark)));
  return `${(end > max / 2 ? head.slice(0, end + 1) : head).trim()}…`;
}
