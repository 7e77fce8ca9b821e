import * as z from "zod";
import { afterFields, trimmedText, uuid } from "../../fields.ts";
import { LOCALES } from "../../foundation/vocabularies.ts";
import { memberOf } from "../../member-of.ts";
import { bareContentType } from "../content-type.ts";
import { SPEECH_LANGUAGES } from "./speech-phrases.ts";
import { SpeechStatusSchema } from "./speech-records.ts";

/** Limits for each user and day. */
export const HELP_DAILY_QUESTIONS = 30;
export const HELP_DAILY_VOICE_SECONDS = 300;
/** Limits for one clip. */
export const HELP_VOICE_MAX_SECONDS = 60;
export const HELP_AUDIO_MAX_BYTES = 1_000_000;
/** Limit for one question with its history. */
export const HELP_MAX_MESSAGES = 10;
export const HELP_MESSAGE_CHARS = 2000;
export const HELP_RETENTION_DAYS = 90;
export const HELP_REPORT_DAYS = 30;

export const HELP_CONSOLES = ["app", "dispatch", "driver", "sales", "checkout"] as const;
export const HELP_LANGUAGES = SPEECH_LANGUAGES;
export const HELP_AUDIO_TYPES = [
  "audio/webm",
  "audio/mp4",
  "audio/aac",
  "audio/ogg",
  "audio/mpeg",
  "audio/wav",
] as const;
export type HelpAudioType = (typeof HELP_AUDIO_TYPES)[number];

export const HelpConsoleSchema = z.enum(HELP_CONSOLES);
export const HelpLanguageSchema = z.enum(HELP_LANGUAGES);

/** Something that went wrong shortly before the question. */
export const HelpProblemSchema = z.object({
  code: trimmedText(1, 60),
  /** The status of the HTTP answer. */
  status: z.int().min(0).max(599).optional(),
  message: trimmedText(0, 300).default(""),
  secondsAgo: z.int().min(0).max(86_400).optional(),
});
export type HelpProblem = z.infer<typeof HelpProblemSchema>;

/** What the app shows and how it runs while the user asks. */
export const HelpContextSchema = z.object({
  path: z
    .string()
    .max(200)
    .regex(/^\/[^?#]*$/, "A path without a query"),
  screen: z
    .object({
      title: trimmedText(0, 120).optional(),
      article: trimmedText(0, 60).optional(),
      tip: trimmedText(0, 600).optional(),
    })
    .default({}),
  problems: z.array(HelpProblemSchema).max(5).default([]),
  online: z.boolean().optional(),
  /** How many items wait on the device to be sent. */
  unsent: z.int().min(0).max(100_000).optional(),
  /** Whether the app runs on its own and not in a browser tab. */
  standalone: z.boolean().optional(),
  device: z.enum(["ios", "android", "desktop", "other"]).optional(),
});
export type HelpContext = z.infer<typeof HelpContextSchema>;

export const HelpMessageSchema = z.object({
  role: z.enum(["user", "assistant"]),
  content: trimmedText(1, HELP_MESSAGE_CHARS),
});
export type HelpMessage = z.infer<typeof HelpMessageSchema>;

export const HelpAskRequestSchema = z.object({
  messages: z
    .array(HelpMessageSchema)
    .min(1)
    .max(HELP_MAX_MESSAGES)
    .refine((messages) => messages.at(-1)?.role === "user", {
      ...afterFields,
      message: "The last message is the question",
    }),
  /** The language of the answer. */
  locale: HelpLanguageSchema.default("ar"),
  interfaceLocale: z.enum(LOCALES).optional(),
  context: HelpContextSchema,
  voice: z.boolean().default(false),
});
export type HelpAskRequest = z.infer<typeof HelpAskRequestSchema>;

export const HelpAnswerSchema = z.object({
  runId: uuid,
  reply: z.string(),
  language: HelpLanguageSchema,
  console: HelpConsoleSchema,
  questionsLeftToday: z.int(),
});
export type HelpAnswer = z.infer<typeof HelpAnswerSchema>;

export const HelpStatusSchema = z.object({
  configured: z.boolean(),
  voiceIn: z.boolean(),
  speech: SpeechStatusSchema,
  speechLanguages: z.array(HelpLanguageSchema),
  questionsLeftToday: z.int(),
  dailyQuestions: z.int(),
  voiceSecondsLeftToday: z.int(),
  dailyVoiceSeconds: z.int(),
  maxVoiceSeconds: z.int(),
  askTarvo: z.boolean(),
});
export type HelpStatus = z.infer<typeof HelpStatusSchema>;

/** A spoken question, to be written down. Its clip may be a second longer than the limit. */
export const HelpTranscribeRequestSchema = z.object({
  /** The clip in base64. */
  audio: z
    .string()
    .min(16)
    .max(Math.ceil(HELP_AUDIO_MAX_BYTES / 3) * 4),
  contentType: z.enum(HELP_AUDIO_TYPES),
  durationMs: z
    .int()
    .min(300)
    .max((HELP_VOICE_MAX_SECONDS + 1) * 1000),
  locale: HelpLanguageSchema.default("ar"),
});
export type HelpTranscribeRequest = z.infer<typeof HelpTranscribeRequestSchema>;

export const HelpTranscriptSchema = z.object({
  text: z.string(),
  language: z.string().nullable(),
  voiceSecondsLeftToday: z.int(),
});
export type HelpTranscript = z.infer<typeof HelpTranscriptSchema>;

export const HelpRatingSchema = z.object({ helpful: z.boolean().nullable() });
export type HelpRating = z.infer<typeof HelpRatingSchema>;

export const HelpReportSchema = z.object({
  days: z.int(),
  consoles: z.array(
    z.object({
      console: HelpConsoleSchema,
      questions: z.int(),
      voice: z.int(),
      helpful: z.int(),
      unhelpful: z.int(),
      people: z.int(),
    }),
  ),
  /** The answers that didn't help. */
  unhelpful: z.array(
    z.object({
      id: uuid,
      console: z.string(),
      path: z.string(),
      question: z.string(),
      reply: z.string(),
      askedAt: z.string(),
    }),
  ),
});
export type HelpReport = z.infer<typeof HelpReportSchema>;

/** How many of the day's seconds a clip uses up: its stated length, but no less than its size suggests. */
export function helpVoiceSeconds(durationMs: number, bytes: number): number {
  const bySize = Math.ceil((bytes * HELP_VOICE_MAX_SECONDS) / HELP_AUDIO_MAX_BYTES);
  return Math.max(1, Math.ceil(durationMs / 1000), bySize);
}

const isHelpAudioType = memberOf(HELP_AUDIO_TYPES);

/** The content type under which a clip is sent, if such clips are taken. */
export function helpAudioType(contentType: string | null | undefined): HelpAudioType | null {
  const type = bareContentType(contentType);
  if (type === "audio/x-m4a" || type === "audio/m4a") return "audio/mp4";
  return isHelpAudioType(type) ? type : null;
}
