import { z } from "zod";
import { ignore } from "../../async/ignore";

/** An answer as its record; null when it can't be read, and the phone's log then names the fields at fault. */
export function readAnswer<Schema extends z.ZodType<object>>(
  schema: Schema,
  answer: unknown,
): z.infer<Schema> | null {
  const read = schema.safeParse(answer);
  if (!read.success) ignore(read.error);
  return read.data ?? null;
}

/** A list for which null counts as empty, since PostgreSQL's `json_agg` gives null where there are no rows. */
export const listOrNull = <Row extends z.ZodType>(row: Row) =>
  z
    .array(row)
    .nullable()
    .transform((rows) => rows ?? []);

/**
 * A list whose rows are read one by one: a row that can't be read is left out, and the others stay. If none can be read,
 * nor can the list, since it would pass for an empty one.
 */
export const readableRows = <Row extends z.ZodType<object>>(row: Row) =>
  z.array(z.unknown()).transform((entries, context) => {
    const rows = entries.map((entry) => readAnswer(row, entry)).filter((entry) => entry !== null);
    if (rows.length === 0 && entries.length > 0) context.addIssue("No row can be read");
    return rows;
  });
