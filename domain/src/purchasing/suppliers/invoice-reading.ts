/*
 * Turns an AI model's answer about a supplier's invoice into a checked reading. The JSON Schema
 * says what the model is asked for, while the zod schema holds the stricter rules of the result;
 * cleanSupplierInvoiceReading leads from one to the other. It passes the values through one shared
 * field reader, which turns a value that breaks its rule into null and remembers the doubt.
 * Numbers are requested as text and parsed here. The final clear flag has to be worked out last,
 * once the lines and the header fields have been read.
 */
import * as z from "zod";
import { codeText, trimmedText } from "../../fields.ts";
import { MONEY_SCALE, QTY_SCALE } from "../../foundation/money.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { documentDate } from "./days.ts";
import { SupplierDeliveryInvoiceSchema } from "./delivery-requests.ts";
import { SUPPLIER_DELIVERY_RULES } from "./delivery-rules.ts";
import { plainDecimal } from "./plain-decimal.ts";
import { parsePrintedNumber } from "./printed-number.ts";
import { closedObject, createFieldReader, fieldsOf, foldDigits, textOrNull } from "./reading.ts";

const { maxLines } = SUPPLIER_DELIVERY_RULES;
const noteText = trimmedText(1, 300);

const readLine = z.strictObject({
  itemCode: codeText.nullable(),
  description: trimmedText(1, 300),
  unit: trimmedText(1, 24).nullable(),
  qty: z.number().min(0).max(1_000_000).nullable(),
  /** The printed price. Round it to four decimals for a delivery's line, which takes no more. */
  unitPrice: z.number().min(0).nullable(),
});

/** What was read of a supplier's invoice. Only a clear reading can be trusted as a whole. */
export const SupplierInvoiceReadingSchema = z.strictObject({
  supplierInvoiceNo: SupplierDeliveryInvoiceSchema.shape.supplierInvoiceNo,
  invoiceDate: documentDate.nullable(),
  supplierName: trimmedText(1, 200).nullable(),
  invoiceTotalIncl: SupplierDeliveryInvoiceSchema.shape.invoiceTotalIncl,
  clear: z.boolean(),
  note: noteText.nullable(),
  noteEn: noteText.nullish(),
  lines: z.array(readLine).max(maxLines),
});
export type SupplierInvoiceReading = z.infer<typeof SupplierInvoiceReadingSchema>;

const printedDecimal = {
  ...textOrNull,
  description: "Transcribe the printed decimal using Western digits, without currency or units.",
};

/** What the AI model is told to return for a supplier's invoice. */
export const SUPPLIER_INVOICE_READING_JSON_SCHEMA = closedObject({
  supplierInvoiceNo: textOrNull,
  invoiceDate: { ...textOrNull, description: "Printed Gregorian date as YYYY-MM-DD" },
  supplierName: textOrNull,
  invoiceTotalIncl: printedDecimal,
  clear: { type: "boolean" },
  note: textOrNull,
  noteEn: textOrNull,
  lines: {
    type: "array",
    items: closedObject({
      itemCode: textOrNull,
      description: { type: "string" },
      unit: textOrNull,
      qty: printedDecimal,
      unitPrice: printedDecimal,
    }),
  },
});

/** A number, or text that prints one. */
const printedNumber = (maxDecimals?: number) =>
  z.union([z.string(), z.number().transform(plainDecimal)]).transform((text, context) => {
    // A JSON number arrives here as plain text, too, so 12.5 and "12.5" pass the same check.
    // "1,234.50" gives 1234.5.
    const number = parsePrintedNumber(normalizeDigits(text).trim(), maxDecimals);
    // Compared with null, since a printed 0 is a valid number.
    if (number !== null) return number;
    // The issue makes safeParse fail, by which the field reader stores null and marks the reading
    // unclear.
    context.addIssue({ code: "custom", message: "Not a printed number" });
    return z.NEVER;
  });

const fields = SupplierInvoiceReadingSchema.shape;
/**
 * The rules are unwrapped because the reader handles null before it applies them. A price gets no
 * limit of decimals, so "0.12345" is kept whole.
 */
const printedTotal = printedNumber(MONEY_SCALE).pipe(fields.invoiceTotalIncl.unwrap());
const printedQuantity = printedNumber(QTY_SCALE).pipe(readLine.shape.qty.unwrap());
const printedPrice = printedNumber().pipe(readLine.shape.unitPrice.unwrap());

/** The AI model's answer as a reading, or null when it is none. Never throws. */
export function cleanSupplierInvoiceReading(raw: unknown): SupplierInvoiceReading | null {
  const answer = fieldsOf(raw);
  // Too many lines refuse the whole answer; cutting them off would pass a partial invoice as a
  // full one.
  if (!answer || !Array.isArray(answer.lines) || answer.lines.length > maxLines) return null;
  // The text "true" or a missing flag starts the reading as unclear.
  const reader = createFieldReader(answer.clear === true);

  const lines = answer.lines.flatMap((rawLine: unknown) => {
    // An entry that is no record becomes an empty one, so it is dropped below like a line without
    // a description.
    const line = fieldsOf(rawLine) ?? {};
    const description = reader.read(readLine.shape.description, line.description);
    if (description === null) {
      // A description that was left out is no fault to read(), but here a line of the invoice is
      // lost, so the doubt is raised by hand.
      reader.doubt();
      return [];
    }
    return {
      itemCode: reader.read(readLine.shape.itemCode, foldDigits(line.itemCode)),
      description,
      unit: reader.read(readLine.shape.unit, line.unit),
      qty: reader.read(printedQuantity, line.qty),
      unitPrice: reader.read(printedPrice, line.unitPrice),
    };
  });
  const reading = {
    supplierInvoiceNo: reader.read(fields.supplierInvoiceNo, foldDigits(answer.supplierInvoiceNo)),
    invoiceDate: reader.read(fields.invoiceDate, foldDigits(answer.invoiceDate)),
    supplierName: reader.read(fields.supplierName, answer.supplierName),
    invoiceTotalIncl: reader.read(printedTotal, answer.invoiceTotalIncl),
    note: reader.read(noteText, answer.note),
    ...(answer.noteEn == null ? {} : { noteEn: reader.read(noteText, answer.noteEn) }),
    lines,
  };
  // Reads reader.clear after the last read() call, as any of them may lower it. A line without a
  // quantity makes the reading unclear, while a missing unit price or item code does not.
  return { ...reading, clear: reader.clear && lines.length > 0 && lines.every((line) => line.qty !== null) };
}
