import { z } from "zod";
import { ignore } from "../../async/ignore";

/**
 * An answer as its record; throws as the schema's own `parse` does. Many servers write null for whatever is absent, and
 * PostgreSQL's `json_agg` does for an empty list. So where an answer doesn't fit, each null at fault counts as absent,
 * and if that doesn't help, those in the place of a list count as empty lists.
 */
export function parseAnswer<Schema extends z.ZodType<object>>(
  schema: Schema,
  answer: unknown,
): z.infer<Schema> {
  const read = schema.safeParse(answer);
  if (read.success) return read.data;
  const nulls = read.error.issues.filter(({ path }) => path.length > 0 && valueAt(answer, path) === null);
  if (nulls.length === 0) throw read.error;
  return (
    schema.safeParse(withoutNulls(answer, nulls)).data ??
    schema.parse(withoutNulls(answer, nulls, { emptyLists: true }))
  );
}

/** A copy of an answer in which the nulls at fault are absent or, where a list belongs, empty lists. */
function withoutNulls(answer: unknown, nulls: readonly z.core.$ZodIssue[], { emptyLists = false } = {}) {
  const copy: unknown = JSON.parse(JSON.stringify(answer));
  for (const issue of nulls) {
    const holder = valueAt(copy, issue.path.slice(0, -1)) as Record<PropertyKey, unknown>;
    const field = issue.path.at(-1)!;
    if (emptyLists && issue.code === "invalid_type" && issue.expected === "array") holder[field] = [];
    else delete holder[field];
  }
  return copy;
}

function valueAt(record: unknown, path: readonly PropertyKey[]): unknown {
  return path.reduce(
    (value, key) => (value as Record<PropertyKey, unknown> | null | undefined)?.[key],
    record,
  );
}

/** An answer as its record; null when it can't be read, and the phone's log then names the fields at fault. */
export function readAnswer<Schema extends z.ZodType<object>>(
  schema: Schema,
  answer: unknown,
): z.infer<Schema> | null {
  try {
    return parseAnswer(schema, answer);
  } catch (error) {
    ignore(error);
    return null;
  }
}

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
