/*
 * Pins down which texts count as private details, and which complaints the interview schemas give
 * for a fact or a whole profile.
 */
import { complaints } from "../testing/complaints.ts";
import { EmployeeInterviewFactSchema, EmployeeInterviewProfileSchema } from "./interviews.ts";
import { hasPrivateWorkDetails } from "./private-details.ts";

// Several cases sit at the edge of a rule: six digits pass where seven would not, and
// "Al-Shaibani" holds the letters of IBAN inside a word.
test.each([
  ["call 050 123-4567", true],
  ["اتصل على ٠٥٠١٢٣٤٥٦٧", true],
  ["room 123456", false],
  ["ask ali@example.com", true],
  ["see https://example.com/x", true],
  ["his IBAN is in the safe", true],
  ["رقم الايبان IBAN", true],
  ["Works for Al-Shaibani", false],
  ["Helpdesk-administration", false],
  [`sk-${"a1".repeat(8)}`, true],
  ["the API_KEY", true],
  ["كلمة المرور", true],
  ["كلمه  المرور ali123", true],
  ["رقم الهویہ", true],
  ["Checks the stock\r\nevery morning", false],
])("%j holds private details: %s", (text, isPrivate) => {
  expect(hasPrivateWorkDetails(text)).toBe(isPrivate);
  // The second call must agree with the first; a pattern with the `g` flag would carry its
  // position over and could miss the match.
  expect(hasPrivateWorkDetails(text)).toBe(isPrivate);
});

const fact = { field: "role", status: "answered", text: "Runs the counter" };

test.each([
  [{}, []],
  [{ text: null }, [": Only answered work facts carry text."]],
  [{ status: "skipped" }, [": Only answered work facts carry text."]],
  [{ text: "0501234567" }, ["text: Remove personal identifiers from the work summary."]],
])("an answer with %j is told: %j", (change, expected) => {
  // Each case overrides part of a complete fact, so a complaint comes from that change alone.
  expect(complaints(EmployeeInterviewFactSchema, { ...fact, ...change })).toEqual(expected);
});

test("a question is answered once", () => {
  // Apart from the repeated fact the profile has to be valid, since the list expects exactly one
  // complaint.
  const profile = {
    employeeId: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10",
    staffCode: "E1",
    confirmedAt: "2026-03-01T10:00:00+03:00",
    sourceRef: "a".repeat(64),
    facts: [fact, fact],
  };
  expect(complaints(EmployeeInterviewProfileSchema, profile)).toEqual([
    "facts: A work question can appear only once.",
  ]);
});
