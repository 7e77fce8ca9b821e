/*
 * Describes a supplier's statement of account and turns an AI model's answer into that shape. The
 * model is given a JSON schema, but its answer is still checked field by field: a value that fails
 * becomes null and makes the reading unclear, without losing the rest. The cleaning reuses the
 * schemas of the finished reading, so both accept the same values. One field reader serves the
 * lines and the header and gathers their doubts, which is why its verdict is taken last.
 */
import * as z from "zod";
import { isDecimalString } from "../../foundation/decimal.ts";
import { MONEY_SCALE } from "../../foundation/money.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { documentDate } from "./days.ts";
import { plainDecimal } from "./plain-decimal.ts";
import { parsePrintedNumber } from "./printed-number.ts";
import { closedObject, createFieldReader, fieldsOf, foldDigits, textOrNull } from "./reading.ts";

/**
 * The first three are also kinds of ERP documents and can be paired with one. The comparison sets
 * "opening" apart and leaves "other" to a person.
 */
export const SUPPLIER_STATEMENT_KINDS = ["invoice", "return", "payment", "opening", "other"] as const;
export type SupplierStatementKind = (typeof SUPPLIER_STATEMENT_KINDS)[number];

const BALANCE_SIDES = ["owed_to_supplier", "owed_by_supplier"] as const;

/** Riyals in whole halalas, small enough that a float keeps each of them. */
const isStatementAmount = (amount: number) =>
  Math.abs(amount) < 1e14 && isDecimalString(plainDecimal(amount), MONEY_SCALE);

/**
 * 1234.5 passes, while 10.005 fails for its third decimal and 1e14 for its size.
 */
const statementAmount = z.number().refine(isStatementAmount);
/**
 * Trimming comes before the length check, so a text of spaces is refused and not kept as an empty
 * one.
 */
const someText = z.string().trim().min(1);

/**
 * Fields that couldn't be read are null, not absent: each key is required. The kind can't be null,
 * so cleaning needs "other" to fall back on.
 */
export const SupplierStatementLineSchema = z.strictObject({
  date: documentDate.nullable(),
  kind: z.enum(SUPPLIER_STATEMENT_KINDS),
  reference: someText.nullable(),
  debit: statementAmount.nullable(),
  credit: statementAmount.nullable(),
  /** The balance that is printed after the line. */
  balance: statementAmount.nullable(),
});
export type SupplierStatementLine = z.infer<typeof SupplierStatementLineSchema>;

/** What a person may correct of a line. */
export const SupplierStatementCorrectionSchema = SupplierStatementLineSchema.omit({ reference: true });
export type SupplierStatementCorrection = z.infer<typeof SupplierStatementCorrectionSchema>;

/** What was read of a supplier's statement of account. Only a clear reading can be trusted as a whole. */
export const SupplierStatementReadingSchema = z.strictObject({
  supplierName: someText.nullable(),
  periodFrom: documentDate.nullable(),
  periodTo: documentDate.nullable(),
  opening: statementAmount.nullable(),
  openingSide: z.enum(BALANCE_SIDES).nullable(),
  closing: statementAmount.nullable(),
  closingSide: z.enum(BALANCE_SIDES).nullable(),
  clear: z.boolean(),
  note: someText.nullable(),
  noteEn: someText.nullish(),
  lines: z.array(SupplierStatementLineSchema),
});
export type SupplierStatementReading = z.infer<typeof SupplierStatementReadingSchema>;

const printedAmount = {
  ...textOrNull,
  description: "Printed signed SAR amount in Western digits or null.",
};
/**
 * The null has to be in the enum as well, because an enum limits the values whatever the type
 * allows.
 */
const balanceSide = { ...textOrNull, enum: [...BALANCE_SIDES, null] };

/** What the AI model is told to return for a supplier's statement. */
export const SUPPLIER_STATEMENT_READING_JSON_SCHEMA = closedObject({
  supplierName: textOrNull,
  periodFrom: textOrNull,
  periodTo: textOrNull,
  opening: printedAmount,
  openingSide: balanceSide,
  closing: printedAmount,
  closingSide: balanceSide,
  clear: { type: "boolean" },
  note: textOrNull,
  noteEn: textOrNull,
  lines: {
    type: "array",
    items: closedObject({
      date: textOrNull,
      kind: { type: "string", enum: SUPPLIER_STATEMENT_KINDS },
      reference: textOrNull,
      debit: printedAmount,
      credit: printedAmount,
      balance: printedAmount,
    }),
  },
});

/** A printed amount such as "-1,234.50"; null when it is none. */
export function parseStatementAmount(text: string): number | null {
  // The pattern matches any text, even an empty or multi-line one, so exec never returns null
  // here. It takes off one sign only: "--5" leaves "-5" as the digits, which is no amount.
  const [, sign, digits] = /^([+-]?)(.*)$/s.exec(normalizeDigits(text).trim())!;
  const amount = parsePrintedNumber(digits!, MONEY_SCALE);
  if (amount === null || !isStatementAmount(amount)) return null;
  // Subtracting from 0 keeps "-0" at 0, where a plain minus would give -0.
  return sign === "-" ? 0 - amount : amount;
}

/**
 * The model may answer 1234.5 or "1,234.50". A number that fails the first schema isn't text
 * either, so it is refused altogether.
 */
const givenAmount = z.union([
  statementAmount,
  z.string().transform((text, context) => {
    // A text that is no amount has to fail as an issue. Passed on as null, it would look like an
    // amount that was never printed, and the reading would stay clear.
    const amount = parseStatementAmount(text);
    if (amount !== null) return amount;
    context.addIssue({ code: "custom", message: "Not an amount" });
    return z.NEVER;
  }),
]);

const fields = SupplierStatementReadingSchema.shape;
const lineFields = SupplierStatementLineSchema.shape;

/** The AI model's answer as a reading, or null when it is none. It keeps every line and never throws. */
export function cleanSupplierStatementReading(raw: unknown): SupplierStatementReading | null {
  const answer = fieldsOf(raw);
  // Without a list of lines there is no reading at all, but an empty list is accepted.
  if (!answer || !Array.isArray(answer.lines)) return null;
  // Only a literal true counts as the model's own word that the answer is clear; the text "true"
  // doesn't.
  const reader = createFieldReader(answer.clear === true);
  // Digits are folded first so that a date in Arabic digits passes. Amounts don't need this here,
  // as parseStatementAmount normalizes its own.
  const readDate = (value: unknown) => reader.read(documentDate, foldDigits(value));
  const readAmount = (value: unknown) => reader.read(givenAmount, value);

  const lines = answer.lines.map((rawLine: unknown): SupplierStatementLine => {
    // A line that isn't an object is read as one without fields, so it keeps its place in the
    // list.
    const given = fieldsOf(rawLine) ?? {};
    const line = {
      date: readDate(given.date),
      kind: reader.read(lineFields.kind, given.kind) ?? "other",
      reference: reader.read(lineFields.reference, foldDigits(given.reference)),
      debit: readAmount(given.debit),
      credit: readAmount(given.credit),
      balance: readAmount(given.balance),
    };
    // Compared with null because a debit or credit of 0 is an amount.
    const complete = line.date !== null && (line.debit !== null || line.credit !== null);
    // The given kind is tested, since the line's own has already become "other" where it was
    // missing. An opening line may lack its date and amounts.
    if (!given.kind || !(line.kind === "opening" || complete)) reader.doubt();
    return line;
  });
  const periodFrom = readDate(answer.periodFrom);
  const periodTo = readDate(answer.periodTo);
  // The dates are year-first text, so comparing them as text follows the calendar. Both are kept
  // for a person to see.
  if (periodFrom !== null && periodTo !== null && periodFrom > periodTo) reader.doubt();

  const reading = {
    supplierName: reader.read(someText, answer.supplierName),
    periodFrom,
    periodTo,
    opening: readAmount(answer.opening),
    openingSide: reader.read(fields.openingSide, answer.openingSide),
    closing: readAmount(answer.closing),
    closingSide: reader.read(fields.closingSide, answer.closingSide),
    note: reader.read(someText, answer.note),
    ...(answer.noteEn == null ? {} : { noteEn: reader.read(someText, answer.noteEn) }),
    lines,
  };
  // Each read and doubt above can change the verdict, so taking it any earlier would miss some.
  return { ...reading, clear: reader.clear };
}
