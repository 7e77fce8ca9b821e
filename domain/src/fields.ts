import * as z from "zod";
import { DAY_SHAPE, YEAR_MONTH } from "./date-shapes.ts";

/** 8-4-4-4-12 hexadecimal digits of a known version and variant. */
export const uuid = z.uuid();

/** YYYY-MM-DD that names a real day. */
export const calendarDate = z.iso.date({
  error: ({ code }) => (code === "invalid_format" ? "Expected a day: YYYY-MM-DD" : undefined),
});

/** YYYY-MM with a month from 01 to 12. */
export const yearMonth = z.string().regex(YEAR_MONTH, "Expected a month: YYYY-MM");

/** Shaped like YYYY-MM-DD; the day need not exist. */
export const looseDate = z.string().regex(DAY_SHAPE, "Expected a day: YYYY-MM-DD");

/** Shaped like YYYY-MM; the month need not exist. */
export const looseMonth = z.string().regex(/^\d{4}-\d{2}$/, "Expected a month: YYYY-MM");

/** A whole number from 0. */
export const count = z.int().min(0);

/** An instant that ends in "Z"; seconds may be left out. */
export const utcDateTime = z.union([z.iso.datetime(), z.iso.datetime({ precision: -1 })], {
  error: "Expected a date and time in UTC: YYYY-MM-DDTHH:MM:SSZ",
});

/** An instant that ends in "Z" or ±HH:MM; seconds may be left out. */
export const offsetDateTime = z.union(
  [z.iso.datetime({ offset: true }), z.iso.datetime({ offset: true, precision: -1 })],
  { error: "Expected a date and time with its offset: YYYY-MM-DDTHH:MM:SS+03:00" },
);

/** Decimal degrees, north and east positive. */
export const latitude = z.number().min(-90).max(90);
export const longitude = z.number().min(-180).max(180);

/** Text without surrounding white space, measured after trimming. */
export const trimmedText = (min: number, max: number) => z.string().trim().min(min).max(max);

/** A customer number, or the code of a truck, an employee or a place, as a request names it. */
export const codeText = trimmedText(1, 32);

/** An item as lists name it. */
export const itemNames = { itemCode: z.string(), nameAr: z.string(), nameEn: z.string().nullable() };

/**
 * A number that may arrive as query text: an empty text reads as 0, a text that is no finite number fails.
 * `rules` judge the number, as in `queryNumber(z.number().int().min(1)).default(50)`.
 */
export const queryNumber = <Rules extends z.ZodType<unknown, number>>(rules: Rules) =>
  z
    .union([z.number(), z.string()])
    .transform((value, context) => {
      const number = Number(value);
      if (Number.isFinite(number)) return number;
      context.addIssue({ code: "custom", message: "Invalid input: expected number" });
      return z.NEVER;
    })
    .pipe(rules);

/**
 * For `refine` and `superRefine` of a record: cross-field rules speak only once every field has passed.
 * Without it zod also runs them on a record whose field failed a length or a pattern.
 */
export const afterFields = {
  when: (payload: { issues: readonly unknown[] }) => payload.issues.length === 0,
};

/** Whether a record of changes gives any field. Null and false are values; a key that is undefined isn't given. */
export const hasAnyField = (record: object): boolean =>
  Object.values(record).some((value) => value !== undefined);

export interface RecordRule<Value> {
  field: keyof Value & string;
  message: string;
  broken: (record: Value) => boolean;
}

/** Reports every broken rule, in order: `record.superRefine(reportBroken([…]), afterFields)`. */
export const reportBroken =
  <Value>(rules: readonly RecordRule<Value>[]) =>
  (record: Value, context: z.RefinementCtx) => {
    for (const { field, message, broken } of rules) {
      if (broken(record)) context.addIssue({ code: "custom", path: [field], message });
    }
  };
