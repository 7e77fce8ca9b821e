import * as z from "zod";
import { afterFields, offsetDateTime, trimmedText, utcDateTime, uuid } from "../fields.ts";
import {
  AssistantActionSchema,
  AssistantChartSchema,
  AssistantEvidenceSchema,
} from "../people/assistant-pieces.ts";
import { type Role } from "./roles.ts";
import { RoleSchema } from "./session-records.ts";
import {
  AI_ACCOUNT_PROBLEMS,
  ASSISTANT_ERROR_CODES,
  ASSISTANT_POWERS,
  ASSISTANT_RUN_STATUSES,
  LOCALES,
} from "./vocabularies.ts";

export const AssistantMessageSchema = z.object({
  role: z.enum(["user", "assistant"]),
  content: trimmedText(1, 4000),
});
export type AssistantMessage = z.infer<typeof AssistantMessageSchema>;

export const AssistantAudienceSchema = z.object({ role: RoleSchema, branchScope: z.array(z.string()) });
export type AssistantAudience = z.infer<typeof AssistantAudienceSchema>;

type Scoped = { role: Role; branchScope: readonly string[] };

/**
 * Equal for users who see the same data, whatever the order of their branches. They don't share conversations: each
 * user's are kept under `assistantHistoryKey`.
 */
export function assistantAudience({ role, branchScope }: Scoped): AssistantAudience {
  return { role, branchScope: role === "owner" ? [] : [...new Set(branchScope)].sort() };
}

export function sameAssistantAudience(one: Scoped, other: Scoped): boolean {
  return JSON.stringify(assistantAudience(one)) === JSON.stringify(assistantAudience(other));
}

/** The key under which a user's conversations are kept; stored keys rely on the order of its fields. */
export function assistantHistoryKey(session: Scoped & { sub: string }): string {
  return JSON.stringify([session.sub, assistantAudience(session)]);
}

export const AssistantAskRequestSchema = z
  .object({
    /** The history key of the conversation that the asker holds. */
    expectedHistoryKey: z.string().max(64_000).optional(),
    /** An earlier run that the question refers to. */
    contextRunId: uuid.optional(),
    publicWeb: z.boolean().optional(),
    power: z.enum(ASSISTANT_POWERS).optional(),
    messages: z.array(AssistantMessageSchema).min(1).max(20),
    locale: z.enum(LOCALES),
  })
  .refine(({ messages }) => messages.at(-1)?.role === "user", {
    ...afterFields,
    path: ["messages"],
    message: "The last message must be from the user",
  });
export type AssistantAskRequest = z.infer<typeof AssistantAskRequestSchema>;

/**
 * A public host name. Its last part is of letters, or the coded form of a name such as «السعودية», so no IP address
 * fits.
 */
const publicHost = /^(?:[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?\.)+(?:[a-z]{2,63}|xn--[a-z\d-]{1,58}[a-z\d])$/;
const privateNetworkHost = /(?:^|\.)(?:localhost|local|internal|lan|home)$/i;

/**
 * An address on the public web, such as an answer may cite. It needs its "//": a browser follows
 * "https:example.com/../users" to the console's own page.
 */
export const PublicWebUrlSchema = z
  .url({ protocol: z.regexes.httpProtocol, hostname: publicHost, abort: true })
  .max(2048)
  .refine((text) => {
    const { protocol, username, password, port, hostname } = new URL(text);
    return protocol === "https:" && !username && !password && !port && !privateNetworkHost.test(hostname);
  }, afterFields);

export const AssistantStepSchema = z.object({
  publicSources: z
    .array(
      z.object({
        url: PublicWebUrlSchema,
        title: z.string().max(200),
        basis: z.enum(["search", "page"]),
        retrievedAt: offsetDateTime.optional(),
      }),
    )
    .max(12)
    .optional(),
  action: AssistantActionSchema.optional(),
  ref: z.string().optional(),
  evidence: AssistantEvidenceSchema.optional(),
  chart: AssistantChartSchema.optional(),
  tool: z.string(),
  status: z.enum(["running", "done", "error"]),
  at: z.string(),
});
export type AssistantStep = z.infer<typeof AssistantStepSchema>;

export const AssistantRunSchema = z.object({
  id: uuid,
  status: z.enum(ASSISTANT_RUN_STATUSES),
  reply: z.string(),
  steps: z.array(AssistantStepSchema),
  error: z.object({ code: z.enum(ASSISTANT_ERROR_CODES), message: z.string() }).nullable(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type AssistantRun = z.infer<typeof AssistantRunSchema>;

export const AssistantStatusSchema = z.object({
  configured: z.boolean(),
  remainingToday: z.int(),
  accountProblem: z.object({ code: z.enum(AI_ACCOUNT_PROBLEMS), at: utcDateTime }).nullable(),
});
