/*
 * Turns an AI model's answer about a signed delivery paper into a record that fits
 * ReceiptReadingSchema. The JSON Schema tells the model what to return, and cleanReceiptReading
 * then repairs the answer field by field: long text is cut, an unknown kind becomes "other", and
 * other unusable values become null. Unlike the reading of an invoice, a field lost this way does
 * not lower the clear flag, which repeats what the model said.
 */
import * as z from "zod";
import { clip } from "../../clip.ts";
import { calendarDate } from "../../fields.ts";
import { memberOf } from "../../member-of.ts";
import { closedObject, fieldsOf, textOrNull } from "./reading.ts";

const RECEIPT_KINDS = ["delivery_note", "invoice", "other"] as const;
const isReceiptKind = memberOf(RECEIPT_KINDS);

/**
 * Shared by the schema and the cleaning, so that text cut to its limit also passes as a record.
 * Changing a limit here changes both.
 */
const MAX_LENGTHS = {
  deliveryNoteNo: 40,
  invoiceNo: 40,
  customerName: 200,
  receiverName: 120,
  note: 300,
} as const;

const textUpTo = (length: number) => z.string().max(length).nullable();

/** What was read of the paper that a customer signed. */
export const ReceiptReadingSchema = z.strictObject({
  kind: z.enum(RECEIPT_KINDS),
  deliveryNoteNo: textUpTo(MAX_LENGTHS.deliveryNoteNo),
  invoiceNo: textUpTo(MAX_LENGTHS.invoiceNo),
  date: calendarDate.nullable(),
  customerName: textUpTo(MAX_LENGTHS.customerName),
  signed: z.boolean().nullable(),
  receiverName: textUpTo(MAX_LENGTHS.receiverName),
  note: textUpTo(MAX_LENGTHS.note),
  noteEn: textUpTo(MAX_LENGTHS.note).optional(),
  clear: z.boolean(),
});
export type ReceiptReading = z.infer<typeof ReceiptReadingSchema>;

/** What the AI model is told to return for a signed paper. */
export const RECEIPT_READING_JSON_SCHEMA = closedObject({
  kind: { type: "string", enum: RECEIPT_KINDS },
  deliveryNoteNo: textOrNull,
  invoiceNo: textOrNull,
  date: { ...textOrNull, description: "YYYY-MM-DD, Gregorian" },
  customerName: textOrNull,
  signed: { type: ["boolean", "null"] },
  receiverName: textOrNull,
  note: textOrNull,
  noteEn: textOrNull,
  clear: { type: "boolean" },
});

/**
 * Stricter than the date in the schema: a day must also lie in the years 2000 to 2099, so
 * 1999-12-31 is dropped.
 */
const receiptDate = calendarDate.regex(/^20/);

/** The AI model's answer as a reading: a field that can't be used is left out of it, and none refuses the rest. */
export function cleanReceiptReading(raw: unknown): ReceiptReading | null {
  // Only an answer that is no record at all gives null; an empty record still gives a reading, of
  // kind "other" and not clear.
  const answer = fieldsOf(raw);
  if (!answer) return null;
  return {
    kind: isReceiptKind(answer.kind) ? answer.kind : "other",
    deliveryNoteNo: shortText(answer.deliveryNoteNo, MAX_LENGTHS.deliveryNoteNo),
    invoiceNo: shortText(answer.invoiceNo, MAX_LENGTHS.invoiceNo),
    date: receiptDate.safeParse(answer.date).data ?? null,
    customerName: shortText(answer.customerName, MAX_LENGTHS.customerName),
    signed: typeof answer.signed === "boolean" ? answer.signed : null,
    receiverName: shortText(answer.receiverName, MAX_LENGTHS.receiverName),
    note: shortText(answer.note, MAX_LENGTHS.note),
    ...(answer.noteEn == null ? {} : { noteEn: shortText(answer.noteEn, MAX_LENGTHS.note) }),
    clear: answer.clear === true,
  };
}

/**
 * Trims before cutting, so that blanks at the start don't use up the length. Blank text becomes
 * null, and so does a number, as 1234 is not turned into text.
 */
const shortText = (value: unknown, length: number) =>
  typeof value === "string" ? clip(value.trim(), length) || null : null;
