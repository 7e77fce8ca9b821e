import { type z } from "zod";

/** A stored text as its record; null when there is none or it no longer reads as one. */
export function readRecord<Schema extends z.ZodType>(
  schema: Schema,
  text: string | null | undefined,
): z.infer<Schema> | null {
  if (!text) return null;
  try {
    return schema.safeParse(JSON.parse(text)).data ?? null;
  } catch {
    return null;
  }
}

/** SQL for a column that JSON functions can read: null where the text is no JSON, since they would fail on that. */
export const readable = (column: string) => `CASE WHEN json_valid(${column}) THEN ${column} END`;
