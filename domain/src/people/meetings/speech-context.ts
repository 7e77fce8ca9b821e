import { maskIdentifiers } from "../../catalogue/masking/vault.ts";
import { clip } from "../../clip.ts";
import { normalizeDigits, singleSpaced } from "../../foundation/text.ts";
import { fold } from "./search.ts";

/** The longest context that the speech service takes, as compact JSON. */
export const SPEECH_CONTEXT_MAX_CHARS = 9000;
const NOTES_MAX = 3000;

/** A meeting's notes as a hint for the speech service, without contact details and numbers of people. */
export function notesForSpeech(notes: string | null | undefined): string | null {
  if (!notes?.trim()) return null;
  const text = maskIdentifiers(notes)
    .text.replace(/\[\[[A-Z]+_\d+\]\]/g, "")
    .replace(/[ \t]+/g, " ")
    .trim();
  return text === "" ? null : clip(text, NOTES_MAX);
}

export interface SpeechContext<General = unknown> {
  general: General[];
  terms: string[];
  text?: string;
}

type Terms = readonly (string | null | undefined)[];

/** What helps the speech service to recognise names: as many as it takes, in the order of the lists. */
export function buildSpeechContext<General>(input: {
  general: readonly General[];
  notes?: string | null;
  linked?: Terms;
  people?: Terms;
  other?: Terms;
}): SpeechContext<General> {
  const { general, notes, linked = [], people = [], other = [] } = input;
  const context: SpeechContext<General> = { general: [...general], terms: [] };
  const text = notesForSpeech(notes);
  if (text !== null) context.text = text;

  let size = JSON.stringify(context).length;
  const taken = new Set<string>();
  for (const candidate of [...linked, ...people, ...other]) {
    const term = acceptedTerm(candidate ?? "");
    const folded = term && fold(term);
    if (!term || !folded || taken.has(folded)) continue;
    if (size + term.length + 3 > SPEECH_CONTEXT_MAX_CHARS) break;
    size += JSON.stringify(term).length + (context.terms.length > 0 ? 1 : 0);
    taken.add(folded);
    context.terms.push(term);
  }
  return context;
}

/** The candidate when it is a name or a word; null for an address, a path or a number. */
function acceptedTerm(candidate: string): string | null {
  const term = singleSpaced(candidate);
  const digits = normalizeDigits(term).match(/\d/g)?.length ?? 0;
  const isName =
    term.length >= 2 &&
    term.length <= 60 &&
    /\p{L}/u.test(term) &&
    !/[@/\\]|https?:/i.test(term) &&
    digits <= 3;
  return isName ? term : null;
}
