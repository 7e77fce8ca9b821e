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

/** SQL for a payload that JSON functions can be asked about: they fail on a text that is no JSON. */
export const readable = (column: string) => `CASE WHEN json_valid(${column}) THEN ${column} END`;
