/*
 * Describes with zod what a meeting looks like when it is listed, opened, created, changed or
 * searched for, and derives the TypeScript types from the same schemas so that the two can't drift
 * apart. Small records such as transcript turns, minutes, links and participants are nested in the
 * larger ones, and the full meeting extends the summary used in lists. Requests to create and to
 * change a meeting share their field limits, and each adds a check across fields that no single
 * field could make.
 */
import * as z from "zod";
import {
  afterFields,
  calendarDate,
  codeText,
  count,
  hasAnyField,
  queryNumber,
  trimmedText,
  utcDateTime,
  uuid,
} from "../../fields.ts";
import {
  MEETING_ERROR_CODES,
  MEETING_LIMITS,
  MEETING_LINK_KINDS,
  MEETING_SOURCES,
  MEETING_STATUSES,
} from "./vocabulary.ts";

/** One turn of the transcript. */
export const MeetingSegmentSchema = z.object({
  speaker: z.string().nullable(),
  startMs: count,
  endMs: count,
  text: z.string(),
  language: z.string().nullable(),
});
export type MeetingSegment = z.infer<typeof MeetingSegmentSchema>;

/** Names by speaker label. */
export const MeetingSpeakersSchema = z.record(
  z.string().max(8),
  trimmedText(0, MEETING_LIMITS.maxSpeakerName),
);
/**
 * The keys are the labels that a turn's `speaker` holds as text, such as "2". A turn whose speaker
 * is null has no entry here.
 */
export type MeetingSpeakers = z.infer<typeof MeetingSpeakersSchema>;

/** A decision or an open question, and when in the recording it came up. */
export const MinutesLineSchema = z.object({ ar: z.string(), en: z.string(), at: z.string().nullable() });
/**
 * `at` stays a clock text such as "10:01", possibly in Arabic digits, so it has to go through
 * `parseClock` before it can be compared or used as a position.
 */
export type MinutesLine = z.infer<typeof MinutesLineSchema>;

/**
 * A text that the model didn't give is an empty string, not null. No lengths are checked here,
 * since `cleanMinutes` has already cut the texts and lists; minutes from elsewhere would pass at
 * any length.
 */
export const MeetingMinutesSchema = z.object({
  titleAr: z.string(),
  titleEn: z.string(),
  summaryAr: z.string(),
  summaryEn: z.string(),
  decisions: z.array(MinutesLineSchema),
  openQuestions: z.array(MinutesLineSchema),
  topics: z.array(z.object({ ar: z.string(), en: z.string() })),
  /** The model's guesses of who a speaker is. */
  speakerSuggestions: z.array(z.object({ speaker: z.string(), name: z.string(), reason: z.string() })),
  model: z.string(),
  writtenAt: utcDateTime,
});
export type MeetingMinutes = z.infer<typeof MeetingMinutesSchema>;

/**
 * `due` is free text as it was spoken of, not a calendar date, so it can't be sorted or compared
 * as one. `atMs` is in milliseconds, unlike the clock text in a minutes line, and null where no
 * usable time was named.
 */
export const MeetingActionItemSchema = z.object({
  id: uuid,
  position: count,
  taskAr: z.string(),
  taskEn: z.string(),
  owner: z.string().nullable(),
  /** The work task made from the action item. */
  assignedTaskId: uuid.nullish(),
  due: z.string().nullable(),
  atMs: count.nullable(),
  doneAt: utcDateTime.nullable(),
  doneBy: z.string().nullable(),
  doneByEn: z.string().nullish(),
});
export type MeetingActionItem = z.infer<typeof MeetingActionItemSchema>;

/**
 * `ref` is required but `name` may be null, so whoever shows a link must be ready to fall back on
 * the reference.
 */
export const MeetingLinkSchema = z.object({
  kind: z.enum(MEETING_LINK_KINDS),
  ref: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
});
export type MeetingLink = z.infer<typeof MeetingLinkSchema>;

/**
 * Unlike a link's `ref`, which is any text, this one must be a UUID; the readable `code` is a
 * separate field.
 */
export const MeetingParticipantSchema = z.object({
  kind: z.literal("employee"),
  ref: uuid,
  name: z.string(),
  nameEn: z.string().nullish(),
  code: z.string(),
});
export type MeetingParticipant = z.infer<typeof MeetingParticipantSchema>;

/**
 * A request without `limit` gets 20; the bounds of 1 and 50 are both included.
 */
export const MeetingParticipantsQuerySchema = z.object({
  q: trimmedText(0, 100).optional(),
  limit: queryNumber(z.int().min(1).max(50)).default(20),
});
export type MeetingParticipantsQuery = z.infer<typeof MeetingParticipantsQuerySchema>;

export const MeetingParticipantsSchema = z.object({ items: z.array(MeetingParticipantSchema) });

/**
 * `code` comes from a fixed list and is the one to branch on; `message` is free text.
 */
export const MeetingErrorSchema = z.object({ code: z.enum(MEETING_ERROR_CODES), message: z.string() });
export type MeetingError = z.infer<typeof MeetingErrorSchema>;

/**
 * `actionItems` and `openActionItems` are numbers here, so that a list of meetings needn't carry
 * the items themselves.
 */
export const MeetingSummarySchema = z.object({
  id: uuid,
  title: z.string().nullable(),
  status: z.enum(MEETING_STATUSES),
  source: z.enum(MEETING_SOURCES),
  recordedAt: utcDateTime,
  durationMs: count.nullable(),
  recordedBy: z.object({ id: uuid, name: z.string().nullable(), nameEn: z.string().nullish() }).nullable(),
  mine: z.boolean(),
  shared: z.boolean(),
  summaryAr: z.string().nullable(),
  summaryEn: z.string().nullable(),
  actionItems: count,
  openActionItems: count,
  links: z.array(MeetingLinkSchema),
  error: MeetingErrorSchema.nullable(),
  createdAt: utcDateTime,
});
export type MeetingSummary = z.infer<typeof MeetingSummarySchema>;

/**
 * The items are called `actionItemList` because `actionItems` is already the summary's count,
 * which `extend` would otherwise replace. `transcript` and `minutes` may be null, while `speakers`
 * must be an object, an empty one when nobody is named.
 */
export const MeetingSchema = MeetingSummarySchema.extend({
  participants: z.array(MeetingParticipantSchema),
  notes: z.string().nullable(),
  /** When the recorder confirmed that everybody agrees to the recording. */
  consentAt: utcDateTime,
  audioType: z.string(),
  audioBytes: count.nullable(),
  audioUrl: z.string().nullable(),
  transcript: z.array(MeetingSegmentSchema).nullable(),
  speakers: MeetingSpeakersSchema,
  minutes: MeetingMinutesSchema.nullable(),
  actionItemList: z.array(MeetingActionItemSchema),
  canEdit: z.boolean(),
  stepStartedAt: utcDateTime.nullable(),
});
export type Meeting = z.infer<typeof MeetingSchema>;

/**
 * Whole milliseconds, both ends included: the longest recording of 300 minutes gives 18,000,000,
 * and one more is refused.
 */
const durationMs = z
  .int()
  .min(0)
  .max(MEETING_LIMITS.maxMinutes * 60_000);
/**
 * The minimum of 0 lets an empty title through, and the same goes for notes.
 */
const title = trimmedText(0, MEETING_LIMITS.maxTitle);
const notes = trimmedText(0, MEETING_LIMITS.maxNotes);
/**
 * This limits one list alone. A new meeting also has its customers and suppliers added together,
 * so 12 and 9 fail there although each list passes here.
 */
const linkedCodes = z.array(codeText).max(MEETING_LIMITS.maxLinks);
/**
 * Employees have their own limit and don't count towards the one for customers and suppliers.
 */
const employeeIds = z.array(uuid).max(MEETING_LIMITS.maxParticipants);

/** The content type still has to pass `meetingAudioType` before the file is stored. */
export const MeetingCreateSchema = z
  .object({
    source: z.enum(MEETING_SOURCES),
    recordedAt: utcDateTime,
    consent: z.literal(true),
    contentType: trimmedText(1, 100),
    bytes: z.int().min(1).max(MEETING_LIMITS.maxBytes),
    durationMs: durationMs.nullish(),
    title: title.nullish(),
    notes: notes.nullish(),
    customerNos: linkedCodes.optional(),
    supplierCodes: linkedCodes.optional(),
    employeeIds: employeeIds.optional(),
  })
  .refine(
    ({ customerNos = [], supplierCodes = [] }) =>
      customerNos.length + supplierCodes.length <= MEETING_LIMITS.maxLinks,
    { ...afterFields, message: `At most ${MEETING_LIMITS.maxLinks} customers and suppliers` },
  );
/**
 * `consent` has the type `true`, so code that holds a parsed request needn't test it again.
 */
export type MeetingCreate = z.infer<typeof MeetingCreateSchema>;

/**
 * The create request states only the size and type of the audio, so the answer has to say where
 * the file itself goes and for how long that address works.
 */
export const MeetingCreatedSchema = z.object({
  meeting: MeetingSchema,
  /** Where and as what the audio is to be sent. */
  upload: z.object({ url: z.string(), contentType: z.string(), expiresInSeconds: z.int().min(1) }),
});
export type MeetingCreated = z.infer<typeof MeetingCreatedSchema>;

/**
 * The length may be given here as well as on creation; both leaving it out and null are accepted.
 */
export const MeetingUploadedSchema = z.object({ durationMs: durationMs.nullish() });
export type MeetingUploaded = z.infer<typeof MeetingUploadedSchema>;

/**
 * Every field is optional, so without the refinement an empty object would pass. Unknown keys are
 * stripped first: `{ bytes: 5 }` is refused as empty, while `{ shared: false }` is a real change.
 * The source, the recording time and the consent aren't among the fields and so can't be changed
 * this way.
 */
export const MeetingUpdateSchema = z
  .object({
    title: title.nullish(),
    notes: notes.nullish(),
    speakers: MeetingSpeakersSchema.optional(),
    shared: z.boolean().optional(),
    customerNos: linkedCodes.optional(),
    supplierCodes: linkedCodes.optional(),
    employeeIds: employeeIds.optional(),
  })
  .refine(hasAnyField, { ...afterFields, message: "Nothing to update" });
export type MeetingUpdate = z.infer<typeof MeetingUpdateSchema>;

/**
 * `openItems` remains a text after parsing. Compare it with "true", since the text "false" is
 * truthy as well.
 */
export const MeetingListQuerySchema = z.object({
  q: trimmedText(0, 200).optional(),
  customerNo: codeText.optional(),
  supplierCode: codeText.optional(),
  from: calendarDate.optional(),
  to: calendarDate.optional(),
  openItems: z.enum(["true", "false"]).optional(),
  limit: queryNumber(z.int().min(1).max(100)).default(30),
  offset: queryNumber(count).default(0),
});
/**
 * After parsing, `limit` and `offset` are present as numbers, while the filters may still be
 * undefined.
 */
export type MeetingListQuery = z.infer<typeof MeetingListQuerySchema>;

export const MeetingListSchema = z.object({
  items: z.array(MeetingSummarySchema),
  total: count,
  nextOffset: count.nullable(),
});
export type MeetingList = z.infer<typeof MeetingListSchema>;

/**
 * The flag works in both directions and is required. The request carries neither a time nor a
 * person for `doneAt` and `doneBy`.
 */
export const MeetingActionItemUpdateSchema = z.object({ done: z.boolean() });

/** What a client needs to know before it records. */
export const MeetingStatusInfoSchema = z.object({
  configured: z.boolean(),
  speechConfigured: z.boolean(),
  minutesConfigured: z.boolean(),
  maxMinutes: z.int().min(1),
  maxBytes: z.int().min(1),
  dailyLimit: count,
  usedToday: count,
  audioRetentionDays: z.int().min(1),
});
export type MeetingStatusInfo = z.infer<typeof MeetingStatusInfoSchema>;
