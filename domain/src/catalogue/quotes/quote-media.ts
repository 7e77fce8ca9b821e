/*
 * Describes the request for the photos and sheets of quoted items, and its answer. The types are
 * inferred from the schemas, so a change to a schema changes both the check and the type.
 */
import * as z from "zod";
import { codeText, uuid } from "../../fields.ts";

export const QUOTE_MEDIA_LIMITS = { items: 200, sheetsPerItem: 20 } as const;

/**
 * At least one code is required; repeated codes aren't refused.
 */
export const QuoteMediaRequestSchema = z.object({
  itemCodes: z.array(codeText).min(1).max(QUOTE_MEDIA_LIMITS.items),
});
export type QuoteMediaRequest = z.infer<typeof QuoteMediaRequestSchema>;

/** A data sheet or drawing. */
export const QuoteSheetFileSchema = z.object({
  id: uuid,
  kind: z.enum(["drawing", "document"]),
  name: z.string(),
  title: z.string().nullable(),
  contentType: z.string().nullable(),
  bytes: z.int().nullable(),
  downloadUrl: z.string(),
});
export type QuoteSheetFile = z.infer<typeof QuoteSheetFileSchema>;

/**
 * A photo has both URLs or is null. An item without sheets needs an empty list, and more than 20
 * fail the check.
 */
export const QuoteItemMediaSchema = z.object({
  itemCode: z.string(),
  photo: z.object({ thumbUrl: z.string(), displayUrl: z.string() }).nullable(),
  sheets: z.array(QuoteSheetFileSchema).max(QUOTE_MEDIA_LIMITS.sheetsPerItem),
});
export type QuoteItemMedia = z.infer<typeof QuoteItemMediaSchema>;

/**
 * The limit on items binds the request only, not this list.
 */
export const QuoteMediaSchema = z.object({ items: z.array(QuoteItemMediaSchema) });
export type QuoteMedia = z.infer<typeof QuoteMediaSchema>;
