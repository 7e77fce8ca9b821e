import { clip } from "../../clip.ts";
import { speakableText } from "./speakable.ts";
import { SPEECH_PHRASES, type SpeechLanguage, speechLanguageOf } from "./speech-phrases.ts";

export const SPEECH_MAX_CHARS = 3000;
/** The first part is short, so that the voice begins soon. */
export const SPEECH_FIRST_PART_CHARS = 200;
export const SPEECH_PART_CHARS = 600;
export const SPEECH_MAX_PARTS = 8;

const ENDS = ".!?؟۔…";
/** A dot that ends nothing: before a digit ("12.50", ".5"), and in the short form of riyals. */
const INNER_DOT = String.raw`(?<![${ENDS}])\.(?=\p{Nd})|(?<=(?<!\p{L})ر)\.(?=س(?!\p{L}))`;
const SENTENCE = new RegExp(`(?:[^${ENDS}]|${INNER_DOT})+[${ENDS}]*`, "gu");

export interface SpeechPartOptions {
  first?: number;
  part?: number;
  max?: number;
}

/** A text cut into what the voice service speaks at a time. */
export function speechParts(
  text: string,
  language: SpeechLanguage,
  {
    first = SPEECH_FIRST_PART_CHARS,
    part = SPEECH_PART_CHARS,
    max = SPEECH_MAX_CHARS,
  }: SpeechPartOptions = {},
): string[] {
  const parts: string[] = [];
  for (const piece of piecesWithin(text, Math.min(first, part), max, SPEECH_PHRASES[language].rest)) {
    const current = parts.at(-1);
    const bound = parts.length > 1 ? part : first;
    if (current !== undefined && current.length + 1 + piece.length <= bound) {
      parts[parts.length - 1] = `${current} ${piece}`;
    } else if (parts.length < SPEECH_MAX_PARTS) {
      parts.push(piece);
    } else {
      break;
    }
  }
  return parts;
}

/** The pieces of a text up to `max` characters; where more follows, `rest` says so. */
function* piecesWithin(text: string, longest: number, max: number, rest: string): Generator<string> {
  let total = 0;
  for (const line of text.split("\n")) {
    for (const [sentence] of line.matchAll(SENTENCE)) {
      for (const chunk of chunksOf(sentence.trim(), longest)) {
        if (total + chunk.length > max) return yield rest;
        total += chunk.length + 1;
        yield chunk;
      }
    }
  }
}

function* chunksOf(sentence: string, longest: number): Generator<string> {
  let rest = sentence;
  while (rest.length > longest) {
    const end = cutOf(rest, longest);
    const chunk = rest.slice(0, end).trim();
    if (chunk) yield chunk;
    rest = rest.slice(end).trim();
  }
  if (rest) yield rest;
}

/**
 * Where to cut a text that is too long: behind its last comma, else at its last space, else at the limit. A comma or
 * space in the first third doesn't count.
 */
function cutOf(text: string, longest: number): number {
  const earliest = longest / 3;
  for (let at = longest - 1; at > earliest; at -= 1) {
    if ("،,;".includes(text[at]!) && !isInNumber(text, at)) return at + 1;
  }
  const space = text.lastIndexOf(" ", longest - 1);
  if (space > earliest) return space;
  // A character of two units stays whole even if the limit is one unit.
  return clip(text, longest).length || 2;
}

const isInNumber = (text: string, at: number) =>
  text[at] === "," && /^\p{Nd},\p{Nd}$/u.test(text.slice(at - 1, at + 2));

/** An answer as it is read aloud. Pass the language, since a guess takes Urdu for Arabic and Filipino for English. */
export function answerSpeech(
  text: string,
  language: SpeechLanguage = speechLanguageOf(text),
): { language: SpeechLanguage; parts: string[] } {
  return { language, parts: speechParts(speakableText(text, language), language) };
}
