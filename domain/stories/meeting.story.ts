import assert from "node:assert/strict";
import { test } from "node:test";
import {
  answerSpeech,
  buildSpeechContext,
  cleanMinutes,
  matchingTurns,
  MeetingCreateSchema,
  MeetingMinutesSchema,
  MeetingSegmentSchema,
  parseClock,
  RawMinutesSchema,
  segmentsFromTokens,
  SPEECH_MAX_PARTS,
  speakersIn,
  summaryExcerpt,
  transcriptLines,
  WorkMeetingDraftModelSchema,
  WorkMeetingDraftSchema,
  WorkTaskSchema,
} from "@tarvo/domain/people";

const id = (last: number) => `5f0e5a52-7a0c-4c55-9d5f-${String(last).padStart(12, "0")}`;

/** What the speech service hears: word by word, with the pauses between two speakers. */
function speech(speaker: number, from: number, text: string, language = "ar") {
  return text.split(" ").map((word, i) => ({
    text: ` ${word}`,
    start_ms: from + i * 300,
    end_ms: from + i * 300 + 250,
    speaker,
    language,
  }));
}

test("a meeting is written down, becomes a task, and its summary is read aloud", () => {
  const meeting = MeetingCreateSchema.parse({
    source: "recorded",
    recordedAt: "2026-03-02T07:00:00Z",
    consent: true,
    contentType: "audio/webm",
    bytes: 900_000,
    durationMs: 65_000,
    notes: "اتصل بأبو خالد 0501234567 عن الحديد",
    customerNos: ["C-1"],
  });
  const context = buildSpeechContext({
    general: [],
    notes: meeting.notes,
    linked: ["مؤسسة البناء"],
    people: ["فهد"],
  });
  assert.doesNotMatch(JSON.stringify(context), /0501234567/);

  const segments = segmentsFromTokens([
    ...speech(1, 0, "العميل يحتاج 20 طن حديد قبل الخميس."),
    ...speech(2, 8000, "I will call the supplier today.", "en"),
    ...speech(1, 60_000, "ممتاز. نرسل عرض السعر اليوم"),
  ]).map((segment) => MeetingSegmentSchema.parse(segment));
  const names = { 1: "سالم" };
  assert.deepEqual(transcriptLines(segments, names), [
    "[00:00] سالم: العميل يحتاج 20 طن حديد قبل الخميس.",
    "[00:08] المتحدث 2: I will call the supplier today.",
    "[01:00] سالم: ممتاز. نرسل عرض السعر اليوم",
  ]);
  assert.equal(matchingTurns(segments, "٢٠ طن").length, 1);

  // The model forgets fields, and invents a time behind the end.
  const answer = {
    summary_ar: "اتفق الفريق على شراء 12.50 طن إضافية. رقم المورد 0551234567.",
    decisions: [{ ar: "شراء الحديد", at: "00:08" }],
    action_items: [
      { ar: "الاتصال بالمورد", en: "Call the supplier", owner: "Speaker 2", at: "٠٠:٠٨" },
      { en: "Send the quotation", at: "59:00" },
    ],
    speaker_names: [{ speaker: "Speaker 2", name: "Fahad", reason: "He says so" }],
  };
  const { minutes, actionItems } = cleanMinutes(RawMinutesSchema.parse(answer), {
    durationMs: meeting.durationMs!,
    speakers: speakersIn(segments),
    model: "model",
    now: new Date("2026-03-02T07:05:00Z"),
  });
  assert.deepEqual(MeetingMinutesSchema.parse(minutes), minutes);
  assert.deepEqual(
    actionItems.map(({ atMs }) => atMs),
    [parseClock("00:08"), null],
  );
  assert.deepEqual(
    minutes.speakerSuggestions.map(({ speaker, name }) => [speaker, name]),
    [["2", "Fahad"]],
  );

  // The first item becomes a task of one of the employees that the model was shown.
  const employees = [id(1), id(2)];
  const [item] = actionItems;
  const { employeeIndex, ...proposal } = WorkMeetingDraftModelSchema.parse({
    title: item!.taskEn,
    detail: "A price for 20 tons",
    steps: ["Call", "Write the price down"],
    employeeIndex: 1,
  });
  const draft = WorkMeetingDraftSchema.parse({
    ...proposal,
    suggestedEmployeeId: employees[employeeIndex!],
    sourceExcerpt: segments.find(({ startMs }) => startMs === item!.atMs)!.text,
    sourceAtMs: item!.atMs,
  });
  const task = WorkTaskSchema.parse({
    id: id(3),
    employeeId: draft.suggestedEmployeeId,
    title: draft.title,
    detail: draft.detail,
    dueAt: null,
    status: "open",
    meetingId: id(4),
    meetingActionItemId: id(5),
    steps: draft.steps.map((text, i) => ({ id: id(10 + i), text, done: false })),
    meetingSummary: summaryExcerpt(minutes.summaryAr),
    messages: [],
    messagesNextCursor: null,
    createdAt: "2026-03-02T07:06:00Z",
  });

  const spoken = answerSpeech(`## ${task.title}\n\n${task.meetingSummary}`);
  assert.equal(spoken.language, "ar");
  assert.ok(spoken.parts.length <= SPEECH_MAX_PARTS);
  const heard = spoken.parts.join(" ");
  assert.match(heard, /12\.50/);
  assert.match(heard, /الرقم على الشاشة/);
  assert.doesNotMatch(heard, /0551234567/);
});
