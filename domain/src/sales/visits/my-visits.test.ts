/*
 * Checks which changes to a visit entry the schema accepts. Each row is merged with the same
 * operation id and revision, so the outcome depends on the action and its own fields. A last test
 * pins down the wording and the place of the error for an incomplete edit.
 */
import { VisitEntryChangeSchema } from "./my-visits.ts";

const change = { operationId: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10", expectedRevision: 3 };
const accepts = (entry: object) => VisitEntryChangeSchema.safeParse({ ...change, ...entry }).success;

// An empty note still counts as a note, because it is present. A withdrawal takes no further
// fields, so a note makes it fail. A null day counts as a part of a follow-up that was sent, so it
// cannot stand without the other two.
test.each<[string, object, boolean]>([
  ["a withdrawal", { action: "withdraw" }, true],
  ["a withdrawal with a note", { action: "withdraw", notes: "Wrong shop" }, false],
  ["an edit of the note", { action: "edit", notes: "" }, true],
  ["an edit of nothing", { action: "edit" }, false],
  [
    "a whole follow-up",
    { action: "edit", nextAction: "Call back", nextActionCode: "call", nextActionDate: "2026-03-05" },
    true,
  ],
  [
    "a follow-up without its day",
    { action: "edit", notes: "Later", nextAction: "Call back", nextActionCode: "call" },
    false,
  ],
  ["only a day taken back", { action: "edit", notes: "Later", nextActionDate: null }, false],
  [
    "no follow-up",
    { action: "edit", nextAction: "none", nextActionCode: "none", nextActionDate: null },
    true,
  ],
  [
    "no follow-up, but a day",
    { action: "edit", nextAction: "none", nextActionCode: "none", nextActionDate: "2026-03-05" },
    false,
  ],
  [
    "a code that contradicts the words",
    { action: "edit", nextAction: "none", nextActionCode: "call", nextActionDate: "2026-03-05" },
    false,
  ],
])("%s: accepted %s", (_, entry, accepted) => {
  expect(accepts(entry)).toBe(accepted);
});

test("an incomplete edit is refused as a whole, in words", () => {
  const { error } = VisitEntryChangeSchema.safeParse({ ...change, action: "edit" });
  // The empty path shows that the complaint belongs to the edit as a whole and not to one field.
  expect(error?.issues).toMatchObject([
    { path: [], message: "Provide a note or a complete follow-up with a matching date." },
  ]);
});
