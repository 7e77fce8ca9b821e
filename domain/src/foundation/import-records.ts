import * as z from "zod";
import { YEAR_MONTH } from "../date-shapes.ts";
import { calendarDate, trimmedText, uuid } from "../fields.ts";
import { IMPORT_RUN_STATUSES, IMPORT_TYPES } from "./vocabularies.ts";

export const ImportTypeSchema = z.enum(IMPORT_TYPES);
export const ImportRunStatusSchema = z.enum(IMPORT_RUN_STATUSES);

export const ImportRunSchema = z.object({
  id: uuid,
  type: ImportTypeSchema,
  fileName: z.string(),
  s3Key: z.string().nullable(),
  status: ImportRunStatusSchema,
  rowsTotal: z.number(),
  rowsInserted: z.number(),
  rowsUpdated: z.number(),
  rowsSkipped: z.number(),
  rowsErrored: z.number(),
  errors: z.array(
    z.object({ row: z.number().nullable(), field: z.string().nullable(), message: z.string() }),
  ),
  errorCount: z.int().optional(),
  stale: z.boolean().optional(),
  startedAt: z.string().nullable(),
  finishedAt: z.string().nullable(),
  createdAt: z.string(),
  createdBy: z.string().nullable(),
});
export type ImportRun = z.infer<typeof ImportRunSchema>;

export const UNSUPPORTED_IMPORT_FILE_MESSAGE = {
  en: "Only .xlsx, .csv and ONYX .xml files can be imported, with names made of letters, digits, spaces and - _ . ( ). For an Excel 97-2003 (.xls) file, open it in Excel and use Save As > Excel Workbook (.xlsx).",
  ar: "يمكن استيراد ملفات xlsx و csv و xml من أونكس فقط، بأسماء من حروف وأرقام ومسافات و - _ . ( ). إذا كان الملف بصيغة Excel 97-2003 (xls) فافتحه في Excel واحفظه باسم «مصنف Excel» (xlsx).",
} as const;

const importFileName = /^[A-Za-z0-9_\-. ()\u0600-\u06FF]+\.(?:xlsx|csv|xml)$/i;

/** Any day that some month has: 2024-02-31 passes. */
const dayOfSomeMonth = /^\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])$/;

/** Opens the upload of an export file; what a type needs besides its file is up to its importer. */
export const CreateUploadRequestSchema = z.object({
  type: ImportTypeSchema,
  fileName: z.string().min(1).max(200).regex(importFileName, UNSUPPORTED_IMPORT_FILE_MESSAGE.en),
  contentType: z.string().max(100).optional(),
  supplierCode: z
    .string()
    .regex(/^\d{4,10}$/, "supplierCode must be numeric")
    .optional(),
  priceListName: trimmedText(1, 120).optional(),
  year: z.int().min(2000).max(2100).optional(),
  sheet: trimmedText(1, 64).optional(),
  amountBasis: z.enum(["incl_vat", "excl_vat"]).optional(),
  billScope: z.enum(["none", "warehouse", "branch"]).optional(),
  billsBefore: calendarDate.optional(),
  limitKind: z.enum(["reorder", "min", "max"]).optional(),
  period: z.string().regex(YEAR_MONTH, "period must be YYYY-MM").optional(),
  asOf: z.string().regex(dayOfSomeMonth, "asOf must be YYYY-MM-DD").optional(),
});
export type CreateUploadRequest = z.infer<typeof CreateUploadRequestSchema>;

export const CreateUploadResponseSchema = z.object({
  importRunId: uuid,
  uploadUrl: z.url(),
  s3Key: z.string(),
  expiresInSeconds: z.number(),
});
