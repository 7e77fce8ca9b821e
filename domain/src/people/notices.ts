/*
 * Describes the data of management notices on the way in and on the way out. The input schema
 * refuses unknown keys, while the list schema drops them from what it returns.
 */
import * as z from "zod";
import { trimmedText, utcDateTime, uuid } from "../fields.ts";

/** A short post from the management to one branch or to everybody. */
export const ManagementNoticeCreateSchema = z.strictObject({
  clientId: uuid,
  location: z.string().min(1).max(32).nullable(),
  body: trimmedText(1, 600),
});
export type ManagementNoticeCreate = z.infer<typeof ManagementNoticeCreateSchema>;

/**
 * An `authorEn` may be null or absent, whereas `bodyEn` may just be absent; code that shows a post
 * has to cope with both.
 */
export const ManagementNoticesSchema = z.object({
  posts: z.array(
    z.object({
      id: uuid,
      location: z.string().nullable(),
      nameAr: z.string().nullable(),
      nameEn: z.string().nullable(),
      author: z.string().nullable(),
      authorEn: z.string().nullish(),
      postedAt: utcDateTime,
      expiresAt: utcDateTime,
      canResolve: z.boolean(),
      canWithdraw: z.boolean(),
      body: z.string(),
      bodyEn: z.string().optional(),
    }),
  ),
  readAt: utcDateTime,
  hasMore: z.boolean(),
});
export type ManagementNotices = z.infer<typeof ManagementNoticesSchema>;
