/*
 * Shapes the settings and previews of two morning mails, the digest and the audit.
 */
import * as z from "zod";
import { LOCALES } from "../../foundation/vocabularies.ts";

/**
 * Both fields are required, so switching the digest on or off also means sending the language.
 */
export const DigestPreferencesSchema = z.strictObject({
  digestEnabled: z.boolean(),
  language: z.enum(LOCALES),
});
export type DigestPreferences = z.infer<typeof DigestPreferencesSchema>;

/**
 * Plain HTML text, whereas the audit preview is an object with a subject and two bodies.
 */
export const DigestPreviewSchema = z.string().describe("The current user’s morning email HTML");

export const MorningAuditSubscriptionSchema = z.strictObject({ enabled: z.boolean() });
export type MorningAuditSubscription = z.infer<typeof MorningAuditSubscriptionSchema>;

export const MorningAuditPreviewSchema = z.object({
  subject: z.string(),
  text: z.string(),
  html: z.string(),
});
export type MorningAuditPreview = z.infer<typeof MorningAuditPreviewSchema>;
