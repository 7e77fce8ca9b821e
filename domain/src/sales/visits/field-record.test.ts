/*
 * Checks the inputs that correct field records: the key of a record, a corrected visit, a contact
 * and the pin of a profile. Most tests start from a valid value and change a little, so a
 * complaint can only come from the change.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  FieldContactInputSchema,
  FieldProfileInputSchema,
  FieldRecordParamsSchema,
  FieldVisitInputSchema,
} from "./field-record.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
/**
 * Valid as it stands: "none" as the next action needs no follow-up date, and `notes` may be
 * missing.
 */
const visit = {
  operationId: id,
  expectedRevision: 0,
  id,
  outcome: "Ordered",
  outcomeCode: null,
  deal: null,
  satisfied: null,
  unhappyReason: null,
  unhappyNote: null,
  hadPriceComplaint: null,
  priceComplaint: null,
  quotationNo: " ",
  nextAction: "none",
  nextActionCode: null,
  nextActionDate: null,
};

test("a shop is named by its id, a customer by any number", () => {
  expect(complaints(FieldRecordParamsSchema, { kind: "shop", key: "P-0007" })).toEqual([
    "key: Invalid shop identifier",
  ]);
  // The same key passes here, because only a shop's key must be a UUID.
  expect(complaints(FieldRecordParamsSchema, { kind: "customer", key: "P-0007" })).toEqual([]);
});

// The single blank is trimmed to an empty string, which isn't turned into null.
test("a corrected visit may have an empty quotation number", () => {
  expect(FieldVisitInputSchema.parse(visit).quotationNo).toBe("");
});

// An empty note counts as no reason, so it passes though `satisfied` is null. The last case breaks
// three rules at once and shows that all are reported, in the order in which the schema lists
// them.
test.each([
  [{ nextAction: "Call back" }, ["nextActionDate: Check the follow-up date"]],
  [{ nextActionCode: "visit" }, ["nextActionDate: Check the follow-up date"]],
  [{ unhappyNote: "late again" }, ["satisfied: A reason requires an unhappy customer"]],
  [{ unhappyNote: "" }, []],
  [{ unhappyNote: "late again", satisfied: false }, []],
  [
    { nextAction: "Call back", hadPriceComplaint: true, satisfied: true, unhappyNote: "late" },
    [
      "nextActionDate: Check the follow-up date",
      "satisfied: A reason requires an unhappy customer",
      "priceComplaint: Check the price complaint",
    ],
  ],
])("the correction %j is told: %j", (change, expected) => {
  expect(complaints(FieldVisitInputSchema, { ...visit, ...change })).toEqual(expected);
});

// Null says that there is no address; leaving `email` out is refused.
test("a contact says that there is no e-mail address, and a pin is precise", () => {
  const contact = { id, name: null, role: null, mobile: "0501234567", email: null };
  const accepts = (value: object) => FieldContactInputSchema.safeParse({ ...contact, ...value }).success;
  expect([accepts({}), accepts({ email: undefined }), accepts({ email: "not-an-address" })]).toEqual([
    true,
    false,
    false,
  ]);
  // The blank at the end is removed before the address is checked.
  expect(FieldContactInputSchema.parse({ ...contact, email: "sami@x.sa " }).email).toBe("sami@x.sa");
  const facts = { sells: null, branches: null, rating: null, ratingNote: null };
  const takes = (accuracyM: number) =>
    FieldProfileInputSchema.safeParse({ ...facts, pin: { lat: 24, lng: 46, accuracyM } }).success;
  // The limit lies at 30 or just above it, below 30.5.
  expect([takes(30), takes(30.5)]).toEqual([true, false]);
});
