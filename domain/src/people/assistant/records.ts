import * as z from "zod";
import { afterFields, offsetDateTime, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { PublicWebUrlSchema } from "../../foundation/assistant-records.ts";

/** The most that the evidence of one step may hold. */
export const ASSISTANT_EVIDENCE_BYTES = 16_384;

const actionKind = z.enum(["message", "task"]);

/** A message or task to an employee, as the model proposes it. */
export const AssistantActionInputSchema = z
  .strictObject({
    kind: actionKind,
    employeeId: uuid,
    title: trimmedText(1, 300),
    text: trimmedText(1, 4000),
    steps: z.array(trimmedText(1, 500)).max(12),
    /** Empty for no deadline. */
    dueAt: z.union([z.literal(""), offsetDateTime]),
  })
  .refine(({ kind, steps, dueAt }) => kind === "task" || (steps.length === 0 && dueAt === ""), {
    ...afterFields,
    message: "A message has no checklist or deadline",
  });
export type AssistantActionInput = z.infer<typeof AssistantActionInputSchema>;

export const AssistantActionResultSchema = z.object({
  id: uuid,
  status: z.enum(["pending", "sent", "cancelled", "expired"]),
  /** The message or task that was sent. */
  resultId: uuid.nullable(),
  notification: z.enum(["not_requested", "queued", "accepted", "unavailable", "failed"]),
});
export type AssistantActionResult = z.infer<typeof AssistantActionResultSchema>;

export const EmployeeMessageSchema = z.object({
  id: uuid,
  employeeId: uuid,
  employeeName: z.string(),
  employeeNameEn: z.string().nullish(),
  authorName: z.string().nullable(),
  authorNameEn: z.string().nullish(),
  text: z.string(),
  textEn: z.string().optional(),
  createdAt: utcDateTime,
  readAt: utcDateTime.nullable(),
  direction: z.enum(["to_employee", "to_manager"]),
  /** Whether the signed-in user wrote the message. */
  mine: z.boolean(),
});
export type EmployeeMessage = z.infer<typeof EmployeeMessageSchema>;

export const EmployeeMessagesSchema = z.object({
  messages: z.array(EmployeeMessageSchema),
  nextCursor: z.string().nullable(),
});
export type EmployeeMessages = z.infer<typeof EmployeeMessagesSchema>;

export const EmployeeReplySchema = z.object({ clientId: uuid, replyTo: uuid, text: trimmedText(1, 4000) });
export type EmployeeReply = z.infer<typeof EmployeeReplySchema>;

/** A key of `length` characters in base64url without padding. */
const pushKey = (length: number) => z.string().regex(new RegExp(`^[A-Za-z0-9_-]{${length}}$`));

/** Where a browser takes notifications. The server posts there, so the address must not lie in the firm's own network. */
export const PushSubscriptionSchema = z.object({
  endpoint: PublicWebUrlSchema,
  keys: z.object({ p256dh: pushKey(87), auth: pushKey(22) }),
});
export type PushSubscription = z.infer<typeof PushSubscriptionSchema>;

export const PushStatusSchema = z.object({ configured: z.boolean(), publicKey: z.string().nullable() });
export type PushStatus = z.infer<typeof PushStatusSchema>;

export const ASSISTANT_MEMORY_KINDS = ["preference", "business", "decision", "item"] as const;
export const ASSISTANT_MEMORY_LIMITS = { perUser: 100, contentChars: 400, promptNotes: 60 } as const;

/** What the assistant remembers about a user from one conversation to the next. */
export const AssistantMemorySchema = z.object({
  id: uuid,
  kind: z.enum(ASSISTANT_MEMORY_KINDS),
  itemCode: z.string().nullable(),
  content: z.string(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type AssistantMemory = z.infer<typeof AssistantMemorySchema>;

export const AssistantMemoriesSchema = z.object({
  memories: z.array(AssistantMemorySchema),
  limit: z.number(),
});
export type AssistantMemories = z.infer<typeof AssistantMemoriesSchema>;
