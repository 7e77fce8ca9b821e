/**
 * Holds the fixed wording of the spoken answers for each language and guesses the language of a
 * text. The type is derived from the list, so a new language there doesn't compile until its
 * phrases are added.
 */
export const SPEECH_LANGUAGES = ["ar", "en", "ur", "fil"] as const;
export type SpeechLanguage = (typeof SPEECH_LANGUAGES)[number];

/** What is said in place of, or besides, the text of an answer. */
export const SPEECH_PHRASES: Readonly<
  Record<
    SpeechLanguage,
    {
      /**
       * This and the next two take the place of redacted text in mid-sentence, so they have no
       * full stop.
       */
      number: string;
      email: string;
      link: string;
      /**
       * Called only with one row or more, and spoken as a line of its own, so it brings its own
       * stop.
       */
      moreRows: (rows: number) => string;
      rest: string;
      listSep: string;
      stop: string;
    }
  >
> = {
  ar: {
    number: "الرقم على الشاشة",
    email: "البريد على الشاشة",
    link: "الرابط على الشاشة",
    moreRows: (rows) => (rows === 1 ? "وسطر آخر على الشاشة." : `و${rows} صفوف أخرى على الشاشة.`),
    rest: "وبقية الإجابة على الشاشة.",
    listSep: "، ",
    stop: ".",
  },
  en: {
    number: "the number on the screen",
    email: "the email on the screen",
    link: "the link on the screen",
    moreRows: (rows) =>
      rows === 1 ? "And one more row on the screen." : `And ${rows} more rows on the screen.`,
    rest: "The rest of the answer is on the screen.",
    listSep: ", ",
    stop: ".",
  },
  ur: {
    number: "اسکرین پر موجود نمبر",
    email: "اسکرین پر موجود ای میل",
    link: "اسکرین پر موجود لنک",
    moreRows: (rows) => `اسکرین پر مزید ${rows} قطاریں ہیں۔`,
    rest: "باقی جواب اسکرین پر ہے۔",
    listSep: "، ",
    stop: "۔",
  },
  fil: {
    number: "ang numero sa screen",
    email: "ang email sa screen",
    link: "ang link sa screen",
    moreRows: (rows) => `May ${rows} pang hanay sa screen.`,
    rest: "Nasa screen ang natitirang sagot.",
    listSep: ", ",
    stop: ".",
  },
};

const countOf = (text: string, letters: RegExp) => text.match(letters)?.length ?? 0;

/** Arabic unless Latin letters clearly prevail. */
export function speechLanguageOf(text: string): "ar" | "en" {
  // The ranges cover Arabic script as a whole, so Urdu counts here too.
  const arabic = countOf(text, /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF]/g);
  // Ten Arabic letters hold against 20 Latin ones, as 20 >= 20, but not against 21. A text without
  // letters gives 0 >= 0 and so "ar".
  return 2 * arabic >= countOf(text, /[A-Za-z]/g) ? "ar" : "en";
}
