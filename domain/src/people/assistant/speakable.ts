/*
 * Turns a Markdown answer into lines for the voice, going through it line by line. Code, tables
 * and other text take separate branches, but each ends in `sentence`, which drops empty text and
 * adds a missing stop. Redaction runs once at the end, on the joined lines.
 */
import { plainText } from "./markdown.ts";
import { redactForSpeech } from "./redaction.ts";
import { SPEECH_PHRASES, type SpeechLanguage, speechLanguageOf } from "./speech-phrases.ts";

export const SPEECH_TABLE_ROWS = 8;

const FENCE = /^\s*(?:```|~~~)/;
const LINE_MARKS = [
  /^\s{0,3}#{1,6}\s+/,
  /^\s*>+ ?/,
  /^\s*(?:[-*+]|\d{1,3}[.)])\s+(?:\[[ xX]\]\s+)?/,
] as const;

/** A Markdown answer as sentences to be spoken, one to a line. */
export function speakableText(text: string, language: SpeechLanguage = speechLanguageOf(text)): string {
  const lines = text.split(/\r\n|\r|\n/);
  const sentences: string[] = [];
  const say = (markdown: string) => sentences.push(...sentence(plainText(markdown), language));
  let isCode = false;
  for (let i = 0; i < lines.length; i += 1) {
    const line = lines[i]!;
    // Code is tested before tables, so a line with pipes inside a fence is read as it stands. A
    // fence that is never closed makes the rest code.
    if (FENCE.test(line)) {
      isCode = !isCode;
    } else if (isCode) {
      say(line);
    } else if (isTableRow(line)) {
      const begin = i;
      // This leaves `i` on the last row of the table, and the loop then moves past it.
      while (isTableRow(lines[i + 1] ?? "")) i += 1;
      sentences.push(...tableSentences(lines.slice(begin, i + 1), language));
    } else if (!/^([-*_])\1{2,}$/.test(withoutSpace(line))) {
      // Marks go in the order of the list, so "> - [x] Pipe" loses the quote sign, then the bullet
      // with its box.
      say(LINE_MARKS.reduce((rest, mark) => rest.replace(mark, ""), line));
    }
  }
  // With the marks gone, a number that was partly bold is one run of digits again and can be
  // recognized.
  return redactForSpeech(sentences.join("\n"), language);
}

const withoutSpace = (line: string) => line.replace(/\s/g, "");

function sentence(text: string, language: SpeechLanguage): string[] {
  if (text === "") return [];
  return [/[.!?؟۔…:;،,]$/.test(text) ? text : text + SPEECH_PHRASES[language].stop];
}

function isTableRow(line: string): boolean {
  const row = line.trim();
  return row.length > 1 && row.startsWith("|") && row.endsWith("|");
}

/** The line below the column names may have one dash to a column; further down that is a row without values. */
const isSeparator = (line: string, position: number) =>
  (position === 1 ? /^\|(?::?-+:?\|)+$/ : /^\|(?::?-{2,}:?\|)+$/).test(withoutSpace(line));

/** Each row with its column names, as far as there are any. */
function tableSentences(lines: readonly string[], language: SpeechLanguage): string[] {
  const { listSep, moreRows } = SPEECH_PHRASES[language];
  const rows = lines.filter((line, position) => !isSeparator(line, position)).map(cellsOf);
  // Without a separator in second place there are no column names, and the first line is spoken
  // like the others.
  const header = isSeparator(lines[1] ?? "", 1) ? (rows.shift() ?? []) : [];
  const sentences = rows.slice(0, SPEECH_TABLE_ROWS).flatMap((cells) => {
    const values = cells.flatMap((cell, column) => {
      // An empty cell takes its column name with it. `column` still counts it, so the cells behind
      // keep their own names.
      if (cell === "" || cell === "-" || cell === "—") return [];
      return [header[column] ? `${header[column]}: ${cell}` : cell];
    });
    return sentence(values.join(listSep), language);
  });
  const more = rows.length - SPEECH_TABLE_ROWS;
  return more > 0 ? [...sentences, moreRows(more)] : sentences;
}

const cellsOf = (line: string) => line.trim().slice(1, -1).split("|").map(plainText);
