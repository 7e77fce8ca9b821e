/*
 * Checks that cleanReceiptReading saves the usable fields of a faulty answer, that its result
 * satisfies ReceiptReadingSchema, and that an answer which is no record gives null.
 */
import { complaints } from "../../testing/complaints.ts";
import { cleanReceiptReading, ReceiptReadingSchema } from "./receipt-reading.ts";

test("a reading keeps what can be used and passes as a record", () => {
  // The customer's name is 201 UTF-16 units long, as the emoji takes two. A cut at 200 would split
  // it, so 199 remain.
  const reading = cleanReceiptReading({
    kind: "receipt",
    deliveryNoteNo: "1".repeat(50),
    invoiceNo: 1234,
    date: "2024-02-29",
    customerName: `${"a".repeat(199)}😀`,
    signed: "yes",
    receiverName: "   ",
    note: " Faint ",
    noteEn: "",
    clear: "true",
  });
  expect(reading).toEqual({
    kind: "other",
    deliveryNoteNo: "1".repeat(40),
    invoiceNo: null,
    date: "2024-02-29",
    customerName: "a".repeat(199),
    signed: null,
    receiverName: null,
    note: "Faint",
    noteEn: null,
    clear: false,
  });
  expect(complaints(ReceiptReadingSchema, reading)).toEqual([]);
  expect(complaints(ReceiptReadingSchema, cleanReceiptReading({}))).toEqual([]);
});

// The first two are real days outside the years 2000 to 2099; the others are impossible or wrongly
// written.
test.each(["1999-12-31", "2100-01-01", "2024-13-01", "2024-02-30", "2024-1-5", " 2024-02-29", 20240229])(
  "%j is no date of a receipt",
  (date) => {
    expect(cleanReceiptReading({ date })?.date).toBeNull();
  },
);

test.each([null, "x", 7, []])("%j is no reading", (raw) => {
  expect(cleanReceiptReading(raw)).toBeNull();
});
