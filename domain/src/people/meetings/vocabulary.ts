import { AI_ACCOUNT_PROBLEMS } from "../../foundation/vocabularies.ts";
import { bareContentType } from "../content-type.ts";

/** The statuses in the order of a meeting's life. In the working ones the platform is busy with the meeting. */
export const MEETING_STATUSES = [
  "uploading",
  "queued",
  "transcribing",
  "writing",
  "ready",
  "failed",
] as const;
export const MEETING_WORKING_STATUSES: readonly (typeof MEETING_STATUSES)[number][] = [
  "queued",
  "transcribing",
  "writing",
];

export const MEETING_SOURCES = ["recorded", "uploaded"] as const;
export const MEETING_LINK_KINDS = ["customer", "supplier"] as const;

export const MEETING_ERROR_CODES = [
  "not_configured",
  ...AI_ACCOUNT_PROBLEMS,
  "audio_missing",
  "speech_failed",
  "speech_timeout",
  "refused",
  "timeout",
  "rate_limited",
  "failed",
] as const;

export const MEETING_LIMITS = {
  maxMinutes: 300,
  maxBytes: 524_288_000,
  maxTitle: 120,
  maxNotes: 4000,
  /** The most links of a meeting, to customers and suppliers together. */
  maxLinks: 20,
  maxParticipants: 20,
  maxSpeakers: 32,
  maxSpeakerName: 60,
  dailyLimit: 10,
  audioRetentionDays: 180,
} as const;

/** The file extension of each content type that is taken. */
export const MEETING_AUDIO_TYPES = {
  "audio/webm": "webm",
  "audio/mp4": "m4a",
  "audio/x-m4a": "m4a",
  "audio/m4a": "m4a",
  "audio/aac": "aac",
  "audio/mpeg": "mp3",
  "audio/mp3": "mp3",
  "audio/ogg": "ogg",
  "audio/wav": "wav",
  "audio/x-wav": "wav",
  "audio/wave": "wav",
  "audio/flac": "flac",
} as const;
export type MeetingAudioType = keyof typeof MEETING_AUDIO_TYPES;

/** The content type of each file extension. */
export const MEETING_AUDIO_EXTENSIONS = {
  webm: "audio/webm",
  m4a: "audio/mp4",
  mp4: "audio/mp4",
  aac: "audio/aac",
  mp3: "audio/mpeg",
  ogg: "audio/ogg",
  oga: "audio/ogg",
  opus: "audio/ogg",
  wav: "audio/wav",
  flac: "audio/flac",
} as const;

/** The content type by itself, if such recordings are taken. */
export function meetingAudioType(contentType: string | null | undefined): MeetingAudioType | null {
  const type = bareContentType(contentType);
  return Object.hasOwn(MEETING_AUDIO_TYPES, type) ? (type as MeetingAudioType) : null;
}
