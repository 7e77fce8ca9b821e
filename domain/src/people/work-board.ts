import * as z from "zod";
import { afterFields, count, trimmedText, utcDateTime, uuid } from "../fields.ts";
import { WorkTaskSchema } from "./work-tasks.ts";

/** A manager's employees and their tasks. */
export const WorkBoardSchema = z.object({
  /** How many tasks there are on all pages. */
  total: count,
  nextCursor: z.string().nullable(),
  employees: z.array(
    z.object({
      id: uuid,
      code: z.string(),
      name: z.string(),
      nameEn: z.string().nullish(),
      role: z.string(),
      branchCode: z.string().nullable(),
      /** Whether the employee has a sign-in account. */
      linked: z.boolean(),
    }),
  ),
  tasks: z.array(WorkTaskSchema),
});
export type WorkBoard = z.infer<typeof WorkBoardSchema>;

export const WorkTaskCreateSchema = z
  .object({
    clientId: uuid.optional(),
    employeeId: uuid,
    title: trimmedText(1, 300),
    detail: trimmedText(0, 8000).default(""),
    dueAt: utcDateTime.nullish(),
    steps: z.array(trimmedText(1, 1000)).max(30).default([]),
    meetingId: uuid.nullish(),
    meetingActionItemId: uuid.nullish(),
    meetingSummary: trimmedText(0, 12_000).nullish(),
  })
  .refine((task) => !task.meetingActionItemId || task.meetingId, {
    message: "A meeting action needs its meeting",
    ...afterFields,
  });
export type WorkTaskCreate = z.infer<typeof WorkTaskCreateSchema>;
