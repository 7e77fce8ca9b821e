import { answerSpeech } from "@tarvo/domain/people/assistant/speech-parts";
import { segmentsFromTokens } from "@tarvo/domain/people/meetings/transcript";
import { type Measure, medianMs } from "./measure";

const TOKENS = 45_000;
const MOST_MS = 200;

/** What a five-hour meeting and a very long answer take, against a bare pass over the same text. */
export function benchMeetings(): Measure[] {
  const tokens = Array.from({ length: TOKENS }, (_, i) => ({
    text: i % 12 === 11 ? " حديد." : " حديد",
    start_ms: i * 400,
    end_ms: i * 400 + 350,
    speaker: Math.floor(i / 400) % 4,
    language: i % 5 === 0 ? "en" : "ar",
  }));
  const row = "| ماسورة 4 بوصه | 12.50 | [السعر](https://example.com/a) |\n";
  const unlucky = ["[".repeat(20_000), "<a".repeat(10_000), "a.".repeat(10_000)].join("\n");
  const answer = row.repeat(400) + unlucky.slice(0, 60_000 - row.length * 400);
  const pass = (text: string) => medianMs(() => text.split(" ").join(""));
  return [
    {
      name: `transcript of ${TOKENS} tokens`,
      ms: medianMs(() => segmentsFromTokens(tokens)),
      baseline: "splitting its text",
      baselineMs: pass(tokens.map(({ text }) => text).join("")),
      limitMs: MOST_MS,
    },
    {
      name: `speech of an answer of ${answer.length} characters`,
      ms: medianMs(() => answerSpeech(answer)),
      baseline: "splitting its text",
      baselineMs: pass(answer),
      limitMs: MOST_MS,
    },
  ];
}
