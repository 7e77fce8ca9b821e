/*
 * Feeds raw model answers to `cleanSupplierInvoiceReading` and checks what survives. A value that
 * can't be read exactly becomes null and makes the reading unclear, while the rest is kept; input
 * without a usable list of lines gives null as a whole. Most cases change one field of a shared
 * clean answer, so the outcome can be traced to that field. The last test covers the JSON schema
 * that the model has to follow.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  cleanSupplierInvoiceReading,
  SUPPLIER_INVOICE_READING_JSON_SCHEMA,
  SupplierInvoiceReadingSchema,
} from "./invoice-reading.ts";

/**
 * Arabic-Indic digits, padding and numbers given as text are all normal input here, and the
 * cleaned result must still count as clear.
 */
const line = { itemCode: "١٠٠١", description: " Elbow ", unit: "pc", qty: "2", unitPrice: "0.33333" };
const answer = {
  supplierInvoiceNo: "INV-٧",
  invoiceDate: "٢٠٢٤-٠١-٠٥",
  supplierName: "النور",
  invoiceTotalIncl: "1,150.00",
  clear: true,
  note: null,
  noteEn: null,
  lines: [line],
};

test("a clean answer becomes a clear reading with plain digits", () => {
  const reading = cleanSupplierInvoiceReading(answer);
  // `toEqual` overlooks undefined keys but not null ones, so a `noteEn` of null must not come back
  // as null here.
  expect(reading).toEqual({
    supplierInvoiceNo: "INV-7",
    invoiceDate: "2024-01-05",
    supplierName: "النور",
    invoiceTotalIncl: 1150,
    clear: true,
    note: null,
    lines: [{ itemCode: "1001", description: "Elbow", unit: "pc", qty: 2, unitPrice: 0.33333 }],
  });
  expect(complaints(SupplierInvoiceReadingSchema, reading)).toEqual([]);
});

// Trailing zeros don't count as decimals: 12.3450 is kept as 12.345, while 12.3456 has one place
// too many. A comma has to group thousands, so 1,23 is refused rather than taken for 1.23 or 123.
test.each([
  ["1,234.50", 1234.5],
  ["007", 7],
  ["٣٫٥", 3.5],
  ["12.3450", 12.345],
  [2.5, 2.5],
  [0, 0],
  ["12.3456", null],
  ["1,23", null],
  ["-3", null],
  [-3, null],
  ["1.2e3", null],
  [".5", null],
  ["5.", null],
  ["2 pcs", null],
  ["1000001", null],
  ["", null],
  [true, null],
  [{}, null],
])("the printed quantity %j is %j", (qty, number) => {
  const reading = cleanSupplierInvoiceReading({ ...answer, lines: [{ ...line, qty }] })!;
  expect([reading.lines[0]!.qty, reading.clear]).toEqual([number, number !== null]);
});

// The last price has more digits than a double can hold, so it becomes null instead of a rounded
// amount that the paper doesn't show.
test.each([
  ["0.00000012", 1.2e-7],
  [1.2e-7, 1.2e-7],
  ["1000000000000000000000000", 1e24],
  ["12345678901234567890.5", null],
])("a unit price is kept only as printed: %p", (unitPrice, number) => {
  const reading = cleanSupplierInvoiceReading({ ...answer, lines: [{ ...line, unitPrice }] })!;
  expect(reading.lines[0]!.unitPrice).toBe(number);
});

// The text "true" isn't the boolean, so it doesn't make a reading clear. Entries that are no line,
// or have a blank description, are left out, but a line with only a description stays with a null
// quantity.
test.each([
  [{ invoiceTotalIncl: "1150.005" }, { invoiceTotalIncl: null }],
  [{ supplierName: "x".repeat(201) }, { supplierName: null }],
  [{ invoiceDate: "1899-12-31" }, { invoiceDate: null }],
  [{ invoiceDate: "2023-02-29" }, { invoiceDate: null }],
  [{ noteEn: "" }, { noteEn: null }],
  [{ clear: "true" }, {}],
  [{ lines: [] }, { lines: [] }],
  [{ lines: [{ ...line, description: "   " }, null, 7] }, { lines: [] }],
  [{ lines: [{ description: "Elbow" }] }, { lines: [expect.objectContaining({ qty: null })] }],
])("an answer with %j is unclear and keeps the rest", (change, kept) => {
  expect(cleanSupplierInvoiceReading({ ...answer, ...change })).toMatchObject({
    supplierInvoiceNo: "INV-7",
    ...kept,
    clear: false,
  });
});

test("a model that writes zeros without end doesn't hold up the rest", () => {
  const started = performance.now();
  // The closing 1 means that the zeros aren't trailing. A pattern that looks for trailing zeros
  // afresh from each of them would take quadratic time on this text.
  const endless = { ...line, unitPrice: `1.${"0".repeat(300_000)}1` };
  expect(cleanSupplierInvoiceReading({ ...answer, lines: [endless] })?.lines[0]?.unitPrice).toBeNull();
  expect(performance.now() - started).toBeLessThan(2000);
});

test("what is no invoice's answer is none", () => {
  // One line too many refuses the whole answer; cutting the list would hide that goods are missing
  // from it.
  const lines = new Array(101).fill(line);
  for (const raw of [null, undefined, "x", [], {}, { lines: "x" }, { ...answer, lines }]) {
    expect(cleanSupplierInvoiceReading(raw)).toBeNull();
  }
});

test("the model must name every field, and may add none", () => {
  const { required, properties, additionalProperties } = SUPPLIER_INVOICE_READING_JSON_SCHEMA;
  // Joining the names also pins their order.
  expect([required.join(" "), additionalProperties]).toEqual([
    "supplierInvoiceNo invoiceDate supplierName invoiceTotalIncl clear note noteEn lines",
    false,
  ]);
  expect(properties.lines.items.required).toEqual(["itemCode", "description", "unit", "qty", "unitPrice"]);
});
