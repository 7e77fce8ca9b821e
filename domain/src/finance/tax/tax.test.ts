/*
 * Pins down the rules of the tax records with good and bad samples: handover by fiscal state,
 * validation, references, paths and conversion across the bridge. The validation cases share one
 * invoice and one journal head, and each lays a small change over them, so a complaint can be
 * traced to that change. Complaints are compared as path and message, so rewording a message in a
 * schema breaks a case here.
 */
import type * as z from "zod";
import { complaints } from "../../testing/complaints.ts";
import { BooksDayQuerySchema, BooksReviewRequestSchema, BooksSuggestionSchema } from "./books-review.ts";
import { fromBridgeHealth, fromBridgeReceipt, toBridgeDocumentRequest } from "./bridge-conversion.ts";
import { BRIDGE_PATHS } from "./bridge-paths.ts";
import { BridgeDocumentRequestSchema, BridgeDocumentResultSchema } from "./bridge-records.ts";
import { TaxDocumentRequestSchema } from "./documents.ts";
import { EngineJournalSchema, TaxEngineError } from "./engine-records.ts";
import { engineRef, refDatabase } from "./engine-refs.ts";
import { mayHandOver } from "./vocabulary.ts";

test("goods leave once the tax authority has the document, for a person once it is signed", () => {
  // The expected lists follow this order, since filter keeps it and toEqual compares it.
  const states = ["asking", "accepted", "warned", "signed", "rejected", "failed"] as const;
  expect(states.filter((state) => mayHandOver("standard", state))).toEqual(["accepted", "warned"]);
  // "signed" is enough for a simplified document but not for a standard one, which is the only
  // difference between the two kinds here.
  expect(states.filter((state) => mayHandOver("simplified", state))).toEqual([
    "accepted",
    "warned",
    "signed",
  ]);
});

const line = {
  itemCode: "1",
  name: "كوع",
  unit: "pc",
  qty: "2",
  unitPrice: "5",
  discount: "0",
  taxRate: "0.15",
};
/**
 * Valid as it stands, which the first case proves by changing nothing. Its figures fit together: 2
 * × 5 is 10.00 net, 15% of that is 1.50, and the total is 11.50.
 */
const invoice = {
  ref: "r.BR-1.inv.42",
  journal: "INV-1",
  type: "invoice",
  kind: "simplified",
  issuedAt: "2025-01-31T10:00:00+03:00",
  lines: [line],
  payments: [],
  customer: { ref: "WALK-IN", name: "نقدي", vatNumber: null, address: null, isWalkIn: true },
  totals: { net: "10.00", vat: "1.50", total: "11.50" },
  original: null,
  reason: null,
};
/**
 * Only the two amounts vary, and they stay text so that "0" and "0.00" can be told apart in the
 * cases.
 */
const entry = (debit: string, credit: string) => ({
  account: "5",
  label: "x",
  debit,
  credit,
  partnerRef: null,
});
/**
 * Not valid alone, because it has no lines; each journal case brings its own.
 */
const journal = { ref: "r.B.jrn.1", journal: "MISC", date: "2025-01-31", memo: "" };
const oneSide = "A journal line is either a debit or a credit";

// Each row has a title, a schema, a base record, a change and the complaints due. The unbalanced
// journal's complaint begins with a bare colon, because its rule belongs to the whole record and
// has an empty path. The lines without a side are also 4 out of balance, yet only the lines
// complain, which shows that the balance waits for valid lines. In the same way "abc" brings only
// the complaint about the amount.
test.each<[string, z.ZodType, object, object, string[]]>([
  ["an invoice", TaxDocumentRequestSchema, invoice, {}, []],
  [
    "a credit note without its reason",
    TaxDocumentRequestSchema,
    invoice,
    { type: "credit_note", original: { ref: "r.B.inv.1", legalNumber: null }, reason: "" },
    ["original: A credit note needs the original invoice and a reason"],
  ],
  [
    "an original without a name",
    TaxDocumentRequestSchema,
    invoice,
    { original: { ref: null, legalNumber: null } },
    ["original: A credit note names the ref or the legal number of its invoice"],
  ],
  [
    "a standard invoice to a walk-in",
    TaxDocumentRequestSchema,
    invoice,
    { kind: "standard" },
    ["customer: A standard invoice needs the buyer VAT number and address"],
  ],
  [
    "a reference with a slash",
    TaxDocumentRequestSchema,
    invoice,
    { ref: "a/b" },
    ["ref: A reference is 1 to 64 letters, digits, . _ : or -"],
  ],
  ["a balance", EngineJournalSchema, journal, { lines: [entry("10.5", "0"), entry("0.00", "10.50")] }, []],
  [
    "no balance",
    EngineJournalSchema,
    journal,
    { lines: [entry("10.5", "0"), entry("0", "10.51")] },
    [": A journal must balance: debits equal credits"],
  ],
  [
    "lines without a side",
    EngineJournalSchema,
    journal,
    { lines: [entry("0.00", "0"), entry("5", "1")] },
    [`lines.0: ${oneSide}`, `lines.1: ${oneSide}`],
  ],
  [
    "an amount that is none",
    EngineJournalSchema,
    journal,
    { lines: [entry("abc", "0"), entry("0", "1")] },
    ["lines.0.debit: An amount is a decimal string with at most two decimals"],
  ],
])("%s", (_, record, whole, change, expected) => {
  // The spread is shallow, so a change replaces a whole field such as original or lines and isn't
  // merged into it.
  expect(complaints(record, { ...whole, ...change })).toEqual(expected);
});

test("references tell their database, and fit", () => {
  expect(engineRef("main", "BR-1", "inv", "42")).toBe("r.BR-1.inv.42");
  // "r.B.cn." takes 7 characters, so 57 digits fill the 64 exactly, and the 58 of the next call
  // make 65 and throw.
  expect(engineRef("main", "B", "cn", "1".repeat(57))).toHaveLength(64);
  expect(() => engineRef("main", "B", "cn", "1".repeat(58))).toThrow(
    "The cn ref for location B is longer than 64",
  );
  // A dot in the location would give the reference five parts where four are expected.
  expect(() => engineRef("main", "B.1", "inv", "1")).toThrow(
    'A ref\'s location code is letters, digits, _, : or -, not "B.1"',
  );
  // The pattern asks for at least one character, so an empty id is refused as well.
  expect(() => engineRef("main", "B", "inv", "")).toThrow("A ref's id is");
  // The letter counts only with its dot, so "r" alone gives null, as do an unknown letter and an
  // empty string.
  expect(["r.BR-1.inv.42", "t.X.jrn.1", "x.B.inv.1", "r", ""].map(refDatabase)).toEqual([
    ...["main", "sandbox", null, null, null],
  ]);
});

test("paths carry their parts encoded", () => {
  // A colon is allowed in a reference but leaves as %3A, while the dots stay.
  expect(BRIDGE_PATHS.retry("r.B.inv.a:1")).toBe("/tarvo/v1/documents/r.B.inv.a%3A1/retry");
  // Left as they are, the slash would add a path segment and the question mark would start a
  // query.
  expect(BRIDGE_PATHS.customerBalance("a/b?c")).toBe("/tarvo/v1/customers/a%2Fb%3Fc/balance");
  expect(BRIDGE_PATHS.day("2025-01-31", "INV-1")).toBe("/tarvo/v1/days/2025-01-31?journal=INV-1");
});

test("nothing but the agreed fields crosses the bridge", () => {
  const request = TaxDocumentRequestSchema.parse(invoice);
  // Direction marks and spaces surround and split the VAT number, and secret is an extra key. The
  // number has to arrive as 15 digits and the key not at all.
  const customer = { ...request.customer, vatNumber: "\u202A3000 0000 0000 003\u202C", secret: 1 };
  // The customer is put in after the parse, because parsing would already have dropped the extra
  // key and the conversion would have nothing to prove.
  const sent = toBridgeDocumentRequest({ ...request, customer });
  // Parsing drops unknown keys, so being equal to the parsed copy shows that none were sent.
  expect(BridgeDocumentRequestSchema.parse(sent)).toEqual(sent);
  expect(sent.customer).toEqual({
    ref: "WALK-IN",
    name: "نقدي",
    vat_number: "300000000000003",
    address: null,
    is_walk_in: true,
  });

  const message = { code: "a", message: "b", trace: "c" };
  const receipt = { ref: "r", state: "failed", engine_id: null, warnings: [message], errors: [] } as const;
  // The cast lets a message with an extra trace through the type check; the trace must be gone
  // afterwards.
  expect(fromBridgeReceipt(receipt as never).warnings).toEqual([{ code: "a", message: "b" }]);
  const health = {
    engine: "practice",
    database: "books",
    zatca_mode: "production",
    version: "1",
    journals: [],
  };
  // The data says "practice", yet the result must say "odoo", since the conversion doesn't read
  // that key.
  expect(fromBridgeHealth({ ...health, checked_at: "2025-01-31T10:00:00Z" } as never).engine).toBe("odoo");
  // "asking" isn't a state of a document that has its number. Picking the state alone keeps the
  // other absent fields from adding complaints, so exactly one is left.
  expect(complaints(BridgeDocumentResultSchema.pick({ state: true }), { state: "asking" })).toHaveLength(1);
});

test("an address crosses the bridge in plain digits", () => {
  const request = TaxDocumentRequestSchema.parse(invoice);
  // These parts serve as input and as expected output, so the "٧" in the street must come through
  // unchanged while the building number and postal code turn into plain digits.
  const place = { street: "شارع ٧", district: "العليا", city: "الرياض", country: "SA" };
  const address = { ...place, buildingNumber: "٧٠١٢", postalCode: "١٢٢١١", additionalNumber: null };
  const sent = toBridgeDocumentRequest({ ...request, customer: { ...request.customer, address } });
  expect(sent.customer.address).toEqual({
    ...place,
    building_number: "7012",
    postal_code: "12211",
    additional_number: null,
  });
});

test("an engine's error keeps its code and details", () => {
  const error = new TaxEngineError("not_found", "No such document", { ref: "r.1" });
  // Being an instance of Error matters to general handlers, and the own name tells it apart from
  // other errors.
  expect([error instanceof Error, error.name, error.code, error.details]).toEqual([
    ...[true, "TaxEngineError", "not_found", { ref: "r.1" }],
  ]);
});

test("a books review is live unless said otherwise, and names its evidence", () => {
  const day = { location: "BR-1", date: "2025-01-31" };
  expect(BooksDayQuerySchema.parse(day).mode).toBe("live");
  const accepts = (evidenceDigest: string) =>
    BooksReviewRequestSchema.safeParse({ ...day, evidenceDigest }).success;
  // Only 64 lower-case digits pass; the same length in capitals and one digit fewer both fail.
  expect(["a".repeat(64), "A".repeat(64), "a".repeat(63)].map(accepts)).toEqual([true, false, false]);
  // One complaint is for the blank summary and the other for six steps where five are allowed.
  expect(complaints(BooksSuggestionSchema, { summary: " ", steps: Array(6).fill("x") })).toHaveLength(2);
});
