import { calendarDate } from "../../fields.ts";
import { SPEECH_PHRASES, type SpeechLanguage } from "./speech-phrases.ts";

const LONG_NUMBER_DIGITS = 9;

/** Matched as a whole run, so that a long one without an address is walked through once. */
const EMAIL = /[\w.+-]+(@[\w-]+(?:\.[\w-]+)+)?/g;
const LINK = /\b(?:https?:\/\/|www\.)[^\s)\]>]+/gi;
const ACCOUNT = /\b[A-Z]{2}\d{2}[\s-]?(?:\d[\s-]?){10,30}\d\b/g;
const DIGIT_RUN = /\+?\d(?:[\s-]?\d)*/g;
const DATE = /(?<![\d-])(?:19|20)\d{2}-\d{2}-\d{2}(?![\d-])/g;

/** What must not be read aloud is pointed to on the screen: addresses, links and long numbers. */
export function redactForSpeech(text: string, language: SpeechLanguage): string {
  const { email, link, number } = SPEECH_PHRASES[language];
  const redacted = text
    .replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) & 0xf))
    .replace(EMAIL, (run, domain?: string) => (domain ? email : run))
    .replace(LINK, link);
  return betweenDates(redacted, (part) =>
    part.replace(ACCOUNT, number).replace(DIGIT_RUN, (run: string, at: number, around: string) => {
      // Letters behind the last group make it a code, such as the "5kg" in "12 5kg".
      const isCode = /[A-Za-z_]/.test(around[at + run.length] ?? "");
      const end = isCode ? Math.max(0, run.search(/[\s-]\d*$/)) : run.length;
      const digits = run.slice(0, end).match(/\d/g)?.length ?? 0;
      return digits < LONG_NUMBER_DIGITS ? run : number + run.slice(end);
    }),
  );
}

/** A date is no part of a long number, so what stands around dates is changed piece by piece. */
function betweenDates(text: string, change: (part: string) => string): string {
  let changed = "";
  let done = 0;
  for (const { 0: date, index } of text.matchAll(DATE)) {
    if (!calendarDate.safeParse(date).success) continue;
    changed += change(text.slice(done, index)) + date;
    done = index + date.length;
  }
  return changed + change(text.slice(done));
}
