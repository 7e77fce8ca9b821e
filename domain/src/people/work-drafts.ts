import * as z from "zod";
import { count, trimmedText, uuid } from "../fields.ts";

const language = z.enum(["ar", "en"]).default("ar");
const title = trimmedText(1, 300);
const detail = trimmedText(0, 8000);
const steps = z.array(trimmedText(1, 1000));

/** A manager's instruction, to be made into a task by the AI model. */
export const WorkDraftRequestSchema = z.object({
  instruction: trimmedText(3, 4000),
  language,
  preferredEmployeeId: z.union([uuid, z.literal("").transform(() => undefined)]).optional(),
});
export type WorkDraftRequest = z.infer<typeof WorkDraftRequestSchema>;

/** The model's answer; it names the employee by the position in the list it was shown. */
export const WorkDraftModelSchema = z.object({
  title,
  detail,
  steps: steps.max(12),
  employeeIndex: count.nullable(),
});
export type WorkDraftModel = z.infer<typeof WorkDraftModelSchema>;

export const WorkDraftSchema = z.object({
  title,
  detail,
  steps: steps.max(30),
  suggestedEmployeeId: uuid.nullable(),
});
export type WorkDraft = z.infer<typeof WorkDraftSchema>;

export const WorkMeetingDraftRequestSchema = z.object({ meetingId: uuid, actionItemId: uuid, language });
export type WorkMeetingDraftRequest = z.infer<typeof WorkMeetingDraftRequestSchema>;

export const WorkMeetingDraftModelSchema = WorkDraftModelSchema;
export type WorkMeetingDraftModel = z.infer<typeof WorkMeetingDraftModelSchema>;

export const WorkMeetingDraftSchema = z.object({
  title,
  detail,
  steps: steps.max(12),
  suggestedEmployeeId: uuid.nullable(),
  /** The part of the meeting that the task came from, and where in the recording it begins. */
  sourceExcerpt: z.string().max(1600).nullable(),
  sourceAtMs: count.nullable(),
});
export type WorkMeetingDraft = z.infer<typeof WorkMeetingDraftSchema>;
