/*
 * Describes the speech requests and replies as schemas, with the types derived from them, and
 * takes its limits from the code that cuts and words the answers.
 */
import * as z from "zod";
import { SPEECH_MAX_PARTS } from "./speech-parts.ts";
import { SPEECH_LANGUAGES } from "./speech-phrases.ts";

export const SpeechStatusSchema = z.object({
  configured: z.boolean(),
  charsLeftToday: z.int(),
  dailyChars: z.int(),
});
export type SpeechStatus = z.infer<typeof SpeechStatusSchema>;

/**
 * Parts count from 0, so with at most 8 parts the highest is 7. A request without a part gets the
 * first.
 */
export const AssistantSpeechRequestSchema = z.object({
  part: z
    .int()
    .min(0)
    .max(SPEECH_MAX_PARTS - 1)
    .default(0),
});
export type AssistantSpeechRequest = z.infer<typeof AssistantSpeechRequestSchema>;

/** One spoken part of an answer. */
export const AssistantSpeechSchema = z.object({
  part: z.int(),
  parts: z.int(),
  language: z.enum(SPEECH_LANGUAGES),
  contentType: z.literal("audio/mpeg"),
  audio: z.string(),
  chars: z.int(),
  charsLeftToday: z.int(),
});
export type AssistantSpeech = z.infer<typeof AssistantSpeechSchema>;
