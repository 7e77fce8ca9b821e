/*
 * Checks how printed amounts are parsed and how an AI model's raw answer is cleaned. The cleaning
 * tests start from one good answer and spoil a single part of it, which separates three results: a
 * clear reading, an unclear one that keeps what could be read, and null where there is no list of
 * lines.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  cleanSupplierStatementReading,
  parseStatementAmount,
  SupplierStatementReadingSchema,
} from "./statement-reading.ts";

test.each([
  ["1,234.50", 1234.5],
  ["-250", -250],
  ["+12.000", 12],
  ["٣٤٥٫٥٠", 345.5],
  ["007.50", 7.5],
  ["-0", 0],
  ["12.345", null],
  ["1,23", null],
  ["- 5", null],
  ["--5", null],
  ["12 SAR", null],
  ["", null],
  ["99999999999999.99", null],
  ["100000000000000", null],
])("the printed amount %j is %j", (text, amount) => {
  // toBe tells 0 from -0, so the "-0" case fails if the sign is put on a zero.
  expect(parseStatementAmount(text)).toBe(amount);
});

/**
 * The Arabic digit in the reference and the credit given as text must both come out normalized.
 */
const invoice = {
  date: "2024-03-01",
  kind: "invoice",
  reference: "INV-٧",
  debit: null,
  credit: "100",
  balance: null,
};
/**
 * Amounts come as a number and as text on purpose, since both are accepted. The opening line has
 * nothing but its kind and still leaves the reading clear.
 */
const answer = {
  supplierName: "النور",
  periodFrom: "2024-03-01",
  periodTo: "2024-03-31",
  opening: 10.5,
  openingSide: "owed_to_supplier",
  closing: "-0.50",
  closingSide: null,
  clear: true,
  note: null,
  noteEn: null,
  lines: [invoice, { kind: "opening" }],
};

test("a clean answer becomes a clear reading", () => {
  const reading = cleanSupplierStatementReading(answer);
  const nothing = { date: null, reference: null, debit: null, credit: null, balance: null };
  expect(reading).toEqual({
    supplierName: "النور",
    periodFrom: "2024-03-01",
    periodTo: "2024-03-31",
    opening: 10.5,
    openingSide: "owed_to_supplier",
    closing: -0.5,
    closingSide: null,
    clear: true,
    note: null,
    lines: [
      { ...invoice, reference: "INV-7", credit: 100 },
      { ...nothing, kind: "opening" },
    ],
  });
  expect(complaints(SupplierStatementReadingSchema, reading)).toEqual([]);
  // An empty list of lines is still a statement, unlike a missing one.
  expect(cleanSupplierStatementReading({ ...answer, lines: [] })?.clear).toBe(true);
});

// Values that can't be read become null, but dates in the wrong order are both kept and only cost
// the reading its clarity. Lines that aren't objects stay in the list as "other".
test.each([
  [{ opening: 10.005 }, { opening: null }],
  [{ opening: "" }, { opening: null }],
  [{ openingSide: "owed" }, { openingSide: null }],
  [
    { periodFrom: "2024-03-31", periodTo: "2024-03-01" },
    { periodFrom: "2024-03-31", periodTo: "2024-03-01" },
  ],
  [{ note: " " }, { note: null }],
  [{ lines: [{ ...invoice, credit: null }] }, { lines: [expect.objectContaining({ kind: "invoice" })] }],
  [
    { lines: [{ ...invoice, kind: null }] },
    { lines: [expect.objectContaining({ kind: "other", credit: 100 })] },
  ],
  [{ lines: [{ ...invoice, kind: "refund" }] }, { lines: [expect.objectContaining({ kind: "other" })] }],
  [{ lines: [null, 7] }, { lines: [{ kind: "other" }, { kind: "other" }] }],
])("an answer with %j is unclear and keeps the rest", (change, kept) => {
  expect(cleanSupplierStatementReading({ ...answer, ...change })).toMatchObject({ ...kept, clear: false });
});

test.each([null, "x", [], {}, { lines: {} }])("%j is no statement", (raw) => {
  expect(cleanSupplierStatementReading(raw)).toBeNull();
});
