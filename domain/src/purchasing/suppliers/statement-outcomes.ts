import * as z from "zod";
import { calendarDate, count } from "../../fields.ts";
import { SupplierStatementLineSchema } from "./statement-reading.ts";

/** What became of a statement's line, or of a document in the ERP that has no line. */
export const SUPPLIER_STATEMENT_OUTCOMES = [
  "matched",
  "statement_only",
  "onyx_only",
  "amount_differs",
  "several",
  "not_imported_yet",
  "needs_review",
  "opening",
] as const;
export type SupplierStatementOutcome = (typeof SUPPLIER_STATEMENT_OUTCOMES)[number];

export const ERP_DOCUMENT_KINDS = ["invoice", "return", "payment"] as const;
export type ErpDocumentKind = (typeof ERP_DOCUMENT_KINDS)[number];

const outcome = z.enum(SUPPLIER_STATEMENT_OUTCOMES);
const numberedLine = SupplierStatementLineSchema.extend({ lineNo: z.int().min(1) });
const erpDocument = z.strictObject({
  id: z.string(),
  kind: z.enum(ERP_DOCUMENT_KINDS),
  docNumber: z.string(),
  date: calendarDate,
  /** In riyals, with two decimals at most; its sign doesn't count. */
  amount: z.number(),
});

export const SupplierStatementComparisonSchema = z.strictObject({
  /** Every line, with its document if there is one; then the documents that lack a line. */
  rows: z.array(z.strictObject({ outcome, line: numberedLine.nullable(), onyx: erpDocument.nullable() })),
  counts: z.record(outcome, count),
  /** Balances are negative when the firm owes the supplier. */
  balance: z.strictObject({
    statement: z.number().nullable(),
    onyx: z.number().nullable(),
    asOf: calendarDate.nullable(),
    difference: z.number().nullable(),
  }),
});
export type SupplierStatementComparison = z.infer<typeof SupplierStatementComparisonSchema>;
export type StatementRow = SupplierStatementComparison["rows"][number];
export type NumberedLine = z.infer<typeof numberedLine>;
export type ErpDocument = z.infer<typeof erpDocument>;
