import type * as z from "zod";

/** What a record objects to, as "path: message" in order; nothing when the value passes. */
export const complaints = (record: z.ZodType, value: unknown): string[] =>
  (record.safeParse(value).error?.issues ?? []).map(({ path, message }) => `${path.join(".")}: ${message}`);
