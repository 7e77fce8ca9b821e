import * as z from "zod";
import { count, trimmedText, utcDateTime, uuid } from "../fields.ts";
import { BigQuoteRowSchema } from "../sales/rep/big-quotes.ts";

/** "done" awaits the manager's verification; "verified" and "cancelled" tasks are no longer current. */
export const WORK_TASK_STATUSES = ["open", "received", "done", "verified", "cancelled"] as const;
export type WorkTaskStatus = (typeof WORK_TASK_STATUSES)[number];

export const WorkMessageSchema = z.object({
  id: uuid,
  text: z.string(),
  textEn: z.string().optional(),
  authorName: z.string().nullable(),
  authorNameEn: z.string().nullish(),
  createdAt: utcDateTime,
  /** Whether the signed-in user wrote the message. */
  mine: z.boolean(),
});
export type WorkMessage = z.infer<typeof WorkMessageSchema>;

/** One page of a task's older messages. */
export const WorkTaskMessagesSchema = z.object({
  messages: z.array(WorkMessageSchema),
  nextCursor: z.string().nullable(),
});
export type WorkTaskMessages = z.infer<typeof WorkTaskMessagesSchema>;

/** A manager's instruction to one employee. */
export const WorkTaskSchema = z.object({
  id: uuid,
  employeeId: uuid,
  title: z.string(),
  /** The expected result; may be empty. */
  detail: z.string(),
  dueAt: utcDateTime.nullable(),
  status: z.enum(WORK_TASK_STATUSES),
  steps: z.array(z.object({ id: uuid, text: z.string(), done: z.boolean() })),
  meetingId: uuid.nullable(),
  meetingActionItemId: uuid.nullable(),
  meetingSummary: z.string().nullable(),
  /** The newest page of the conversation; `messagesNextCursor` leads to the one before. */
  messages: z.array(WorkMessageSchema),
  messagesNextCursor: z.string().nullable(),
  createdAt: utcDateTime,
});
export type WorkTask = z.infer<typeof WorkTaskSchema>;

export const QuoteReminderSchema = BigQuoteRowSchema.pick({
  source: true,
  id: true,
  number: true,
  nextFollowUp: true,
  overdue: true,
});
export type QuoteReminder = z.infer<typeof QuoteReminderSchema>;

/** One page of the signed-in employee's tasks. */
export const MyTasksSchema = z.object({
  /** How many tasks there are on all pages. */
  total: count,
  nextCursor: z.string().nullable(),
  tasks: z.array(WorkTaskSchema),
  /** Whether the account belongs to an employee record; without one there are no tasks. */
  employeeLinked: z.boolean(),
  quoteFollowUps: z.array(QuoteReminderSchema).optional(),
});
export type MyTasks = z.infer<typeof MyTasksSchema>;

/**
 * "verify", "reopen" and "cancel" are the manager's. The record takes all actions from anybody, so the server checks who
 * sends one, or employees verify their own work.
 */
export const WorkTaskUpdateSchema = z.object({
  action: z.enum(["received", "done", "comment", "step", "verify", "reopen", "cancel"]),
  text: trimmedText(1, 4000).optional(),
  stepId: uuid.optional(),
  done: z.boolean().optional(),
});
export type WorkTaskUpdate = z.infer<typeof WorkTaskUpdateSchema>;
