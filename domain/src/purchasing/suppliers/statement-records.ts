/*
 * Describes the records around reading a supplier's statement: the request with its files, the
 * job, the list entry and the full detail. Each larger one extends the smaller, so a field added
 * to the job appears in the summary and the detail too.
 */
import * as z from "zod";
import { uuid } from "../../fields.ts";
import { SUPPLIER_INVOICE_FILE_RULES } from "./invoice-files.ts";
import { storedFileKey } from "./references.ts";
import { SupplierStatementComparisonSchema } from "./statement-outcomes.ts";
import { SupplierStatementReadingSchema } from "./statement-reading.ts";

/**
 * The size limit is the one for invoice files, so changing it there changes it here.
 */
export const SUPPLIER_STATEMENT_RULES = {
  /** The largest size of one photo. */
  maxBytes: SUPPLIER_INVOICE_FILE_RULES.maxBytes,
  maxPhotos: 10,
  dailyReads: 50,
} as const;

export const SupplierStatementStartSchema = z.strictObject({
  fileKeys: z.array(storedFileKey).min(1).max(SUPPLIER_STATEMENT_RULES.maxPhotos),
});
export type SupplierStatementStart = z.infer<typeof SupplierStatementStartSchema>;

export const SupplierStatementJobSchema = z.strictObject({
  id: uuid,
  status: z.enum(["queued", "running", "completed", "failed"]),
});
export type SupplierStatementJob = z.infer<typeof SupplierStatementJobSchema>;

export const SupplierStatementSummarySchema = SupplierStatementJobSchema.extend({
  supplierCode: z.string(),
  periodFrom: z.string().nullable(),
  periodTo: z.string().nullable(),
  uploadedAt: z.string(),
  readAt: z.string().nullable(),
});
export type SupplierStatementSummary = z.infer<typeof SupplierStatementSummarySchema>;

export const SupplierStatementListSchema = z.strictObject({
  items: z.array(SupplierStatementSummarySchema),
});
export type SupplierStatementList = z.infer<typeof SupplierStatementListSchema>;

/**
 * The period isn't taken from the reading because the summary already has it.
 */
const { supplierName, opening, openingSide, closing, closingSide, clear, note, noteEn } =
  SupplierStatementReadingSchema.shape;

/**
 * Of the fields taken from the reading, clear is the only one that can't be null, so it needs a
 * value even while comparison is null. Only noteEn may be absent.
 */
export const SupplierStatementDetailSchema = SupplierStatementSummarySchema.extend({
  supplierName,
  opening,
  openingSide,
  closing,
  closingSide,
  clear,
  note,
  noteEn,
  fileKeys: z.array(z.string()),
  readError: z.string().nullable(),
  comparison: SupplierStatementComparisonSchema.nullable(),
});
export type SupplierStatementDetail = z.infer<typeof SupplierStatementDetailSchema>;
