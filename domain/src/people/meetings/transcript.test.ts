/*
 * Checks the way from a speech service's tokens to readable text: tokens are joined into turns,
 * and turns become labelled lines. Around that it tests reading and writing clock times, finding
 * meetings and turns by words whatever their spelling, and the context of notes and names sent to
 * the speech service, including its size limit.
 */
import { formatClock, parseClock } from "./clock.ts";
import { matchingTurns, meetingSearchText, searchWords } from "./search.ts";
import { buildSpeechContext, notesForSpeech } from "./speech-context.ts";
import { segmentsFromTokens, speakersIn, transcriptLines } from "./transcript.ts";

/**
 * `more` is spread last so that a case can replace the default speaker; times left out stay
 * undefined.
 */
const token = (text: string, start_ms?: number, end_ms?: number, more: object = {}) => ({
  text,
  start_ms,
  end_ms,
  speaker: 1,
  ...more,
});
const turns = (...tokens: unknown[]) => segmentsFromTokens(tokens).map(({ text }) => text);

// The pairs sit on either side of a limit. Within a sentence a pause of 3,900 ms joins and 4,000
// splits; after a sentence's end 1,499 joins and 1,500 splits. In the long turn, " so." at 90,000
// ms follows an unfinished sentence and stays, while " On" follows a finished one and starts anew.
test.each([
  ["a pause within a sentence", [token("We need", 0, 500), token(" steel", 4400)], ["We need steel"]],
  ["a long pause", [token("We need", 0, 500), token(" steel", 4500)], ["We need", "steel"]],
  ["a short pause after a sentence", [token("Good?", 0, 500), token(" Yes", 2000)], ["Good?", "Yes"]],
  ["hardly a pause after one", [token("Good؟ ", 0, 500), token("نعم", 1999)], ["Good؟ نعم"]],
  ["another speaker", [token("Hi", 0, 1), token(" Hi", 2, 3, { speaker: 2 })], ["Hi", "Hi"]],
  ["one speaker, as number and text", [token("Hi", 0, 1), token(" Hi", 2, 3, { speaker: "1" })], ["Hi Hi"]],
  ["a speaker who is no text or number", [token("Hi", 0, 1, { speaker: { toString: 1 } })], ["Hi"]],
  [
    "a long turn",
    [token("So.", 0, 89_999), token(" And", 89_999, 90_000), token(" so.", 90_000), token(" On", 90_001)],
    ["So. And so.", "On"],
  ],
  [
    "what isn't speech",
    [
      ...[token("Hello", 0, 1), null, { text: 5 }, token(" \n ", 9000)],
      ...[
        token("x", 0, 1, { translation_status: "translation" }),
        token("x", 0, 1, { is_audio_event: true }),
      ],
    ],
    ["Hello"],
  ],
])("%s", (_, tokens, texts) => {
  expect(turns(...tokens)).toEqual(texts);
});

test("a turn has its times, and the language spoken most", () => {
  const language = (code: string) => ({ speaker: 0, language: code });
  // Broken times are part of the case: "b" ends before it starts and "c" starts at NaN. The
  // languages tie at two tokens each, and the first one seen wins.
  const segments = segmentsFromTokens([
    token("a", undefined, undefined, language("ar")),
    token("b", 10.5, 5, language("en")),
    token("c", NaN, 30, language("en")),
    token("d", undefined, undefined, language("ar")),
  ]);
  // Speaker 0 is falsy, yet must come out as the label "0" and not as null.
  expect(segments).toEqual([{ speaker: "0", startMs: 0, endMs: 30, text: "abcd", language: "ar" }]);
  expect(speakersIn([...segments, ...segments, { speaker: null }])).toEqual(["0"]);
  expect(transcriptLines(segments, {})).toEqual(["[00:00] المتحدث 0: abcd"]);
  expect(transcriptLines(segments, { 0: " Salem " })).toEqual(["[00:00] Salem: abcd"]);
});

// Minutes may pass 59, so "75:30" is 4,530 seconds; seconds need two digits and end at 59.
test.each([
  ["١:٠٥", 65_000],
  [" 75:30 ", 4_530_000],
  ["1:02:05", 3_725_000],
  ["123:00", 7_380_000],
  ["1:5", null],
  ["00:60", null],
  ["", null],
])("the clock text %j stands for %j ms", (text, ms) => {
  expect(parseClock(text)).toBe(ms);
});

test("clock texts", () => {
  expect([-5, 65_000, 3_600_000].map(formatClock)).toEqual(["00:00", "01:05", "1:00:00"]);
});

test("a meeting is found by words in any writing", () => {
  const segments = [{ text: "نحتاج ١٠ أطنان" }, { text: "Ten tons" }, { text: "ten TONS again" }];
  // Folding also turns the exclamation mark and the line breaks between the parts into single
  // spaces.
  expect(meetingSearchText({ title: "Steel!", speakers: { 1: "Ali" }, segments })).toContain(
    "steel ali نحتاج 10 اطنان",
  );
  expect(searchWords("a b c d e f g h i j")).toHaveLength(8);
  expect(matchingTurns(segments, "اطنان 10")).toEqual([segments[0]]);
  // A turn is added before the limit is tested, so even 0 gives one; "ton" matches inside "tons".
  expect(matchingTurns(segments, "ton", 0)).toEqual([segments[1]]);
  expect(matchingTurns(segments, " ")).toEqual([]);
});

test("the speech service learns names, but no contact details", () => {
  // The number is masked and its placeholder removed; spaces shrink to one, but the line break
  // stays.
  expect(notesForSpeech("Call 0501234567  about\nsteel")).toBe("Call about\nsteel");
  expect([notesForSpeech(" "), notesForSpeech("0501234567")]).toEqual([null, null]);
  // Each rejected entry breaks another rule: same folded spelling, an @, under two characters,
  // more than three digits, nothing at all.
  const context = buildSpeechContext({
    general: [{ key: "topic" }],
    notes: null,
    linked: ["شركة  النور", "شركه النور", "a@b.sa", "x", "1234 pipes", null],
    other: ["Cedar"],
  });
  expect(context).toEqual({ general: [{ key: "topic" }], terms: ["شركة النور", "Cedar"] });
});

test("the first name that doesn't fit ends the list", () => {
  const letters = (i: number) => String.fromCodePoint(0x4e00 + i);
  // Each name has 41 characters and costs 44 with its quotes and comma, so 204 of them fill the
  // 9,000 exactly. The 205th ends the loop before "Ali" is reached.
  const people = Array.from({ length: 400 }, (_, i) => letters(i) + "ن".repeat(40));
  const context = buildSpeechContext({ general: [], people, other: ["Ali"] });
  const size = JSON.stringify(context).length;
  expect(size).toBeLessThanOrEqual(9000);
  expect(size).toBeGreaterThan(8950);
  expect(context.terms).not.toContain("Ali");
});
