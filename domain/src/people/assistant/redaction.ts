import { replaceSaudiPhones } from "../../catalogue/masking/personal-numbers.ts";
import { SPEECH_PHRASES, type SpeechLanguage } from "./speech-phrases.ts";

const LONG_NUMBER_DIGITS = 9;

/**
 * Finds e-mail addresses. Characters without an "@" behind them are matched as well, so that a long run is walked
 * through only once.
 */
const EMAIL = /[\w.+-]+(@[\w-]+(?:\.[\w-]+)+)?/g;
const LINK = /\b(?:https?:\/\/|www\.)[^\s)\]>]+/gi;
/** The number of a bank account. It ends before an amount that follows, whose first digits would fit as well. */
const ACCOUNT = /\b[A-Z]{2}\d{2}[\s-]?(?:\d[\s-]?){10,30}\d\b(?![.,]\d)/g;
const DIGIT_RUN = /\+?\d(?:[\s-]?\d)*/g;
const DATE = /(?<![\d-])((?:19|20)\d{2}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01]))(?![\d-])/;
/** An amount has up to three decimals, since more digits behind a full stop are a number of their own. */
const AMOUNT = /(?<![\d.,\u066B\u066C]|\d-)(\d{1,8}(?:[.,\u066C]\d{3})*[.,\u066B\u066C]\d{1,3})(?![.,-]?\d)/;

/** Replaces addresses, links and long numbers, which must not be read aloud, by a hint that they are on the screen. */
export function redactForSpeech(text: string, language: SpeechLanguage): string {
  const { email, link, number } = SPEECH_PHRASES[language];
  const redacted = text
    .replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) & 0xf))
    .replace(EMAIL, (run, domain?: string) => (domain ? email : run))
    .replace(LINK, link);
  // Phones become plain digits first, so that however they are written they are found as long numbers.
  const withPlainPhones = (part: string) =>
    replaceSaudiPhones(part.replace(ACCOUNT, number), (phone) => phone.replace(/[^\d+]/g, ""));
  const withoutLongNumbers = (part: string) =>
    part.replace(DIGIT_RUN, (run: string, at: number) => {
      // Letters behind the last group make it a code, such as the "5kg" in "12 5kg".
      const isCode = /[A-Za-z_]/.test(part[at + run.length] ?? "");
      const end = isCode ? Math.max(0, run.search(/[\s-]\d*$/)) : run.length;
      const digits = run.slice(0, end).match(/\d/g)?.length ?? 0;
      return digits < LONG_NUMBER_DIGITS ? run : number + run.slice(end);
    });
  return around(DATE, redacted, (part) => around(AMOUNT, withPlainPhones(part), withoutLongNumbers));
}

/** Dates and amounts are no part of a long number, so what stands around them is changed piece by piece. */
const around = (whole: RegExp, text: string, change: (part: string) => string): string =>
  text
    .split(whole)
    .map((part, place) => (place % 2 === 0 ? change(part) : part))
    .join("");
