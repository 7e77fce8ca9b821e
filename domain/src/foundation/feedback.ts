import * as z from "zod";
import { count, queryNumber, trimmedText, utcDateTime, uuid } from "../fields.ts";

/** Pages that show one record, and the query parameter that names it. */
const RECORD_PARAMETERS: Readonly<Record<string, string>> = {
  "/catalog/detail": "code",
  "/customers/detail": "no",
  "/suppliers/detail": "code",
  "/imports/detail": "id",
  "/purchasing/print": "supplier",
};

/** The one way to write a console page that feedback belongs to; null where none can be left. */
export function feedbackPagePath(path: string, query = ""): string | null {
  if (path.length > 200 || !/^\/(?:[\w-]+\/)*[\w-]*$/.test(path)) return null;
  const page = path.replace(/\/$/, "") || "/";
  if (page === "/sign-in" || page.startsWith("/sign-in/")) return null;

  const parameter = RECORD_PARAMETERS[page];
  const record = parameter && new URLSearchParams(query).get(parameter);
  if (!record || record.length > 128 || hasControlCharacter(record)) return page;
  return `${page}?${new URLSearchParams([[parameter, record]]).toString()}`;
}

const hasControlCharacter = (text: string) =>
  Array.from(text).some((character) => character < " " || character === "\u007f");

function isCanonicalPage(text: string): boolean {
  const [path = "", query] = text.split("?", 2);
  return feedbackPagePath(path, query) === text;
}

export const FeedbackPageSchema = z
  .string()
  .max(1024, { abort: true })
  .refine(isCanonicalPage, "Use a canonical internal page path");

export const FeedbackKindSchema = z.enum(["feedback", "note"]);
export const FeedbackStatusSchema = z.enum(["open", "resolved"]);

const body = trimmedText(1, 4000);

export const CreateFeedbackSchema = z.strictObject({
  id: uuid,
  pagePath: FeedbackPageSchema,
  kind: FeedbackKindSchema,
  body,
});
export type CreateFeedback = z.infer<typeof CreateFeedbackSchema>;

export const CreateTrialFeedbackSchema = z.strictObject({ id: uuid, pagePath: FeedbackPageSchema, body });

export const UpdateFeedbackSchema = z.strictObject({ status: FeedbackStatusSchema });

export const FeedbackQuerySchema = z.strictObject({
  pagePath: FeedbackPageSchema.optional(),
  status: FeedbackStatusSchema.optional(),
  limit: queryNumber(z.int().min(1).max(50)).default(20),
  offset: queryNumber(count).default(0),
});

export const FeedbackSchema = z.object({
  id: uuid,
  pagePath: z.string(),
  kind: FeedbackKindSchema,
  body: z.string(),
  status: FeedbackStatusSchema,
  authorName: z.string().nullable(),
  authorNameEn: z.string().nullish(),
  createdAt: utcDateTime,
  updatedAt: utcDateTime,
});
export type Feedback = z.infer<typeof FeedbackSchema>;

export const FeedbackListSchema = z.object({
  entries: z.array(FeedbackSchema),
  total: z.number(),
  limit: z.number(),
  offset: z.number(),
});
