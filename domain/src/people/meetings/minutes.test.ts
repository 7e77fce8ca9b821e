/*
 * Feeds rough AI answers through RawMinutesSchema and cleanMinutes, with a fixed time, the speaker
 * labels 1 and 2 and a recording of ten minutes unless a test gives another length, and compares
 * the minutes and action items that come out. Further tests check where an excerpt is cut, which
 * complaints the create and update schemas raise, and which audio types are recognised.
 */
import { complaints } from "../../testing/complaints.ts";
import { cleanMinutes, RawMinutesSchema, summaryExcerpt } from "./minutes.ts";
import { MeetingCreateSchema, MeetingMinutesSchema, MeetingUpdateSchema } from "./records.ts";
import { meetingAudioType } from "./vocabulary.ts";

const clean = (answer: object, durationMs: number | null = 600_000) =>
  cleanMinutes(RawMinutesSchema.parse(answer), {
    durationMs,
    speakers: ["1", "2"],
    model: "m",
    now: new Date("2026-03-01T10:00:00Z"),
  });

test("an answer without anything usable gives empty minutes", () => {
  // Wrong types become blank values through the schema's catches, and entries without a text are
  // then dropped, so none of this fails the parse.
  const nothing = clean({ title_ar: 5, decisions: "none", topics: [null, 7, {}] });
  expect(MeetingMinutesSchema.parse(nothing.minutes)).toMatchObject({
    titleAr: "",
    summaryEn: "",
    decisions: [],
    openQuestions: [],
    topics: [],
    speakerSuggestions: [],
    writtenAt: "2026-03-01T10:00:00.000Z",
  });
  expect(nothing.actionItems).toEqual([]);
  // Only the outermost object has no fallback: an answer that is a list is refused.
  expect(RawMinutesSchema.safeParse([]).success).toBe(false);
});

test("one language stands in for the other, and marks beyond the end go", () => {
  // One second of grace puts the limit at 601,000 ms: 10:01 is just inside and 10:02 outside.
  // "1:75" has no valid seconds. Only the mark goes, while the text stays.
  const decisions = [
    { en: "Buy\n steel", at: "10:01" },
    { ar: "قرار", en: "Decision", at: "٠٩:٥٩" },
    { ar: " ", en: "" },
    { en: "Late", at: "10:02" },
    { en: "Odd", at: "1:75" },
  ];
  expect(clean({ decisions }).minutes.decisions).toEqual([
    { ar: "Buy steel", en: "Buy steel", at: "10:01" },
    { ar: "قرار", en: "Decision", at: "٠٩:٥٩" },
    { ar: "Late", en: "Late", at: null },
    { ar: "Odd", en: "Odd", at: null },
  ]);
  // The blank entry is dropped, so index 2 is "Late"; without a known length its mark has no limit
  // to break.
  expect(clean({ decisions }, null).minutes.decisions[2]!.at).toBe("10:02");
});

test("guesses are tied to the transcript's speakers, the first one for each", () => {
  // The nameless guess doesn't use up speaker 2, so Ali takes it and Omar comes too late; 7 isn't
  // a label of the transcript.
  const speaker_names = [
    { speaker: "Speaker 2", name: "" },
    { speaker: "المتحدث ٢", name: "Ali", reason: "says so" },
    { speaker: "2", name: "Omar" },
    { speaker: "7", name: "Zaid" },
  ];
  expect(clean({ speaker_names }).minutes.speakerSuggestions).toEqual([
    { speaker: "2", name: "Ali", reason: "says so" },
  ]);
});

test("action items and topics are limited, and nothing is cut through a character", () => {
  // The blank item is filtered out before the cut to 40, so it takes no place.
  const action_items = [{ en: " " }, ...Array(45).fill({ en: "Call", owner: " ", at: "00:05" })];
  // The emoji is two UTF-16 units, which makes 121 against a limit of 120; it goes as a whole.
  const { actionItems, minutes } = clean({
    action_items,
    topics: Array(13).fill({ ar: "حديد" }),
    title_en: `${"a".repeat(119)}😀`,
  });
  expect(actionItems).toHaveLength(40);
  expect(actionItems[0]).toEqual({ taskAr: "Call", taskEn: "Call", owner: null, due: null, atMs: 5000 });
  expect([minutes.topics.length, minutes.titleEn]).toEqual([12, "a".repeat(119)]);
});

// With the default of 220, a sentence's end counts only beyond position 110: the one at 150 does,
// the one at 100 doesn't.
test.each([
  ["late enough", `${"a".repeat(150)}. ${"b".repeat(148)}`, `${"a".repeat(150)}.…`],
  ["too early", `${"a".repeat(100)}. ${"b".repeat(198)}`, `${"a".repeat(100)}. ${"b".repeat(118)}…`],
  ["no need", "Short. Summary", "Short. Summary"],
  ["nothing", " ", null],
])("an excerpt with a sentence's end %s", (_, summary, excerpt) => {
  expect(summaryExcerpt(summary)).toBe(excerpt);
});

const meeting = {
  source: "recorded",
  recordedAt: "2026-03-01T10:00:00Z",
  consent: true,
  contentType: "audio/webm",
  bytes: 1,
};
/**
 * Each list passes its own limit, but 12 + 9 = 21 exceeds the joint one.
 */
const links = { customerNos: Array(12).fill("C-1"), supplierCodes: Array(9).fill("S-1") };

test.each([
  [{}, []],
  [links, [": At most 20 customers and suppliers"]],
  [{ durationMs: 18_000_001 }, ["durationMs: Too big: expected number to be <=18000000"]],
  [{ consent: false }, ["consent: Invalid input: expected true"]],
])("a new meeting with %j is told: %j", (change, expected) => {
  expect(complaints(MeetingCreateSchema, { ...meeting, ...change })).toEqual(expected);
});

test("a change needs something to change", () => {
  // An unknown key is stripped before the check, so nothing is left to update, whereas `shared:
  // false` counts as a change.
  expect(complaints(MeetingUpdateSchema, { bytes: 5 })).toEqual([": Nothing to update"]);
  expect(complaints(MeetingUpdateSchema, { shared: false, ...links })).toEqual([]);
  // "constructor" guards against finding a property that every object inherits.
  expect(["audio/MPEG", "audio/x-wav; rate=8", "video/mp4", "constructor"].map(meetingAudioType)).toEqual([
    ...["audio/mpeg", "audio/x-wav", null, null],
  ]);
});
