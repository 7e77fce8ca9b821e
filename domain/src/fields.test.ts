/*
 * These tests run sample values through the field schemas and compare only the outcome: success,
 * the parsed number or the messages.
 */
import * as z from "zod";
import { afterFields, offsetDateTime, queryNumber, utcDateTime } from "./fields.ts";

test.each([
  ["2026-03-01T06:30Z", true, true],
  ["2026-03-01T06:30:15.25Z", true, true],
  ["2026-03-01T09:30+03:00", false, true],
  ["2026-02-30T06:30Z", false, false],
  ["2026-03-01 06:30Z", false, false],
])("the instant %s is read as UTC: %s, with offset: %s", (text, utc, offset) => {
  expect(utcDateTime.safeParse(text).success).toBe(utc);
  expect(offsetDateTime.safeParse(text).success).toBe(offset);
});

test("query text becomes a number before its rules run, and only an absent key takes the default", () => {
  const limit = z.object({ limit: queryNumber(z.number().int().min(1)).default(50) });
  expect(limit.parse({ limit: " 7 " }).limit).toBe(7);
  expect(limit.parse({}).limit).toBe(50);
  // Number("") is 0, which the minimum of 1 refuses. "x" gives NaN and "1e999" gives Infinity, so
  // both fail as not finite, and null is neither text nor number.
  for (const value of ["", "x", "1e999", null]) expect(limit.safeParse({ limit: value }).success).toBe(false);
});

test("cross-field rules wait until every field has passed", () => {
  const record = z
    .object({ from: z.string().min(2), to: z.string() })
    .refine(({ from, to }) => from <= to, { message: "from after to", ...afterFields });
  const messages = (value: unknown) => record.safeParse(value).error?.issues.map((issue) => issue.message);
  // "b" is too short and also sorts after "a". The single issue shows that the cross-field rule
  // stayed silent.
  expect(messages({ from: "b", to: "a" })).toHaveLength(1);
  expect(messages({ from: "bb", to: "a" })).toEqual(["from after to"]);
});
