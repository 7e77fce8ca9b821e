/*
 * Turns the loose tokens of a speech service into transcript segments, and segments into labelled
 * lines of text. Each token that counts as speech is read through `labelOf` and `timeOf`, then
 * either joins the latest turn or opens a new one, as `beginsTurn` decides. Tokens must come in
 * spoken order, since just the latest turn is compared and changed.
 */
import { singleSpaced } from "../../foundation/text.ts";
import { formatClock } from "./clock.ts";
import { type MeetingSegment } from "./records.ts";

/**
 * A silence this long splits the same speaker's words even in mid-sentence.
 */
const LONG_GAP_MS = 4000;
/** A gap that is enough for a new turn once a sentence has ended. */
const SHORT_GAP_MS = 1500;
/**
 * Looked at only once a sentence has ended, so a turn can run past this length.
 */
const LONG_TURN_MS = 90_000;

interface Turn {
  speaker: string | null;
  startMs: number;
  endMs: number;
  text: string;
  languages: Map<string, number>;
  endsSentence: boolean;
}

interface Token {
  text: string;
  start_ms?: unknown;
  end_ms?: unknown;
  speaker?: unknown;
  language?: unknown;
}

/** The turns of a transcript, out of the pieces of text that the speech service delivers. */
export function segmentsFromTokens(tokens: readonly unknown[]): MeetingSegment[] {
  const turns: Turn[] = [];
  for (const token of tokens) {
    if (!isSpoken(token)) continue;
    const last = turns.at(-1);
    const speaker = labelOf(token.speaker);
    // A token without a usable start is placed at the end of the latest turn, which makes its gap
    // 0.
    const startMs = timeOf(token.start_ms) ?? last?.endMs ?? 0;
    const endMs = Math.max(startMs, timeOf(token.end_ms) ?? startMs);
    let turn = last;
    if (!turn || beginsTurn(turn, speaker, startMs)) {
      turn = { speaker, startMs, endMs, text: "", languages: new Map(), endsSentence: false };
      turns.push(turn);
    }
    turn.text += token.text;
    // Overlapping tokens must not move the end backwards, or the next gap would come out too long.
    turn.endMs = Math.max(turn.endMs, endMs);
    const ending = token.text.trimEnd().at(-1);
    // A token of nothing but white space leaves the flag alone, so "Done." followed by " " still
    // counts as ended.
    if (ending !== undefined) turn.endsSentence = ".!?؟。…".includes(ending);
    if (typeof token.language === "string" && token.language !== "") {
      turn.languages.set(token.language, (turn.languages.get(token.language) ?? 0) + 1);
    }
  }
  return turns.flatMap(({ speaker, startMs, endMs, text, languages }) => {
    const spoken = singleSpaced(text);
    return spoken === ""
      ? []
      : [{ speaker, startMs, endMs, text: spoken, language: mostFrequent(languages) }];
  });
}

/** Whether a piece was spoken: translations, sounds and empty pieces were not. */
function isSpoken(token: unknown): token is Token {
  if (typeof token !== "object" || token === null) return false;
  const { text, translation_status, is_audio_event } = token as Record<string, unknown>;
  return typeof text === "string" && text !== "" && translation_status !== "translation" && !is_audio_event;
}

/**
 * Numbers and strings share one form, so 1 and "1" are the same speaker; 0 becomes "0" and an
 * empty string null.
 */
const labelOf = (speaker: unknown) =>
  typeof speaker === "number" || typeof speaker === "string" ? String(speaker) || null : null;

const timeOf = (ms: unknown) =>
  typeof ms === "number" && Number.isFinite(ms) ? Math.max(0, Math.round(ms)) : null;

/**
 * For a turn that ends at 10,000 ms, the same speaker starts a new one from 11,500 after a full
 * stop, but from 14,000 without it. An overlap gives a negative gap, which is below both limits.
 */
function beginsTurn(turn: Turn, speaker: string | null, startMs: number): boolean {
  const gap = startMs - turn.endMs;
  return (
    speaker !== turn.speaker ||
    gap >= LONG_GAP_MS ||
    (turn.endsSentence && (gap >= SHORT_GAP_MS || turn.endMs - turn.startMs >= LONG_TURN_MS))
  );
}

/** The value with the highest count; of equal ones the first. */
function mostFrequent(counts: ReadonlyMap<string, number>): string | null {
  let best: string | null = null;
  for (const [value, times] of counts) if (best === null || times > counts.get(best)!) best = value;
  return best;
}

/**
 * Lists each label once, in order of first appearance, without the unlabelled segments.
 */
export function speakersIn(segments: readonly Pick<MeetingSegment, "speaker">[]): string[] {
  return [...new Set(segments.flatMap(({ speaker }) => (speaker === null ? [] : [speaker])))];
}

export function speakerLabel(
  speaker: string | null,
  names: Readonly<Record<string, string>>,
  language: string = "ar",
): string {
  if (speaker === null) return "?";
  // A blank name counts as none, so the numbered label takes over.
  const name = Object.hasOwn(names, speaker) ? names[speaker]!.trim() : "";
  return name || (language === "ar" ? `المتحدث ${speaker}` : `Speaker ${speaker}`);
}

/** The transcript as the AI model reads it; its labels stay Arabic whatever the reader's language. */
export function transcriptLines(
  segments: readonly MeetingSegment[],
  names: Readonly<Record<string, string>>,
): string[] {
  return segments.map(
    ({ startMs, speaker, text }) => `[${formatClock(startMs)}] ${speakerLabel(speaker, names)}: ${text}`,
  );
}
