import * as z from "zod";
import { afterFields, calendarDate, count, queryNumber, utcDateTime, uuid } from "../../fields.ts";
import { AI_ACCOUNT_PROBLEMS } from "../../foundation/vocabularies.ts";
import { ARCHIVE_MATCH_OUTCOMES } from "./archive-matching.ts";
import { SupplierInvoiceUploadSchema, SupplierInvoiceUploadTargetSchema } from "./invoice-files.ts";
import { storedFileKey } from "./references.ts";

/** The most files of one import. */
export const ARCHIVE_IMPORT_LIMIT = 1000;
/** The most files read in a day. */
export const ARCHIVE_DAILY_LIMIT = 2000;
/** The most files of one upload request. */
export const ARCHIVE_UPLOAD_GROUP = 20;

/** SHA-256 of a file, by which the archive knows what it already holds. */
const fileHash = z.string().regex(/^[0-9a-f]{64}$/);

export const ArchivePreviewSchema = z.strictObject({ hashes: z.array(fileHash).max(ARCHIVE_IMPORT_LIMIT) });
export type ArchivePreview = z.infer<typeof ArchivePreviewSchema>;

export const ArchiveKnownSchema = z.strictObject({ known: z.array(fileHash) });
export type ArchiveKnown = z.infer<typeof ArchiveKnownSchema>;

export const ArchiveUploadSchema = z.strictObject({
  files: z.array(SupplierInvoiceUploadSchema).min(1).max(ARCHIVE_UPLOAD_GROUP),
});
export type ArchiveUpload = z.infer<typeof ArchiveUploadSchema>;

/** An upload target for each file asked for, in the same order. */
export const ArchiveTargetsSchema = z.strictObject({ uploads: z.array(SupplierInvoiceUploadTargetSchema) });
export type ArchiveTargets = z.infer<typeof ArchiveTargetsSchema>;

export const ArchiveImportInputSchema = z
  .strictObject({
    id: uuid,
    /** How many attachments the export has, including those that the archive already holds. */
    filesFound: z.int().min(1).max(ARCHIVE_IMPORT_LIMIT),
    files: z
      .array(
        SupplierInvoiceUploadSchema.extend({
          key: storedFileKey,
          sha256: fileHash,
          sentAt: utcDateTime.nullable(),
        }),
      )
      .max(ARCHIVE_IMPORT_LIMIT),
  })
  .refine(({ files, filesFound }) => files.length <= filesFound, afterFields);
export type ArchiveImportInput = z.infer<typeof ArchiveImportInputSchema>;

export const ArchiveImportIdSchema = z.strictObject({ id: uuid });
export type ArchiveImportId = z.infer<typeof ArchiveImportIdSchema>;

export const ArchiveSubmitSchema = z.strictObject({ count });
export type ArchiveSubmit = z.infer<typeof ArchiveSubmitSchema>;

export const ArchivePageQuerySchema = z.object({
  offset: queryNumber(z.int().min(0).max(2_147_483_647)).default(0),
});
export type ArchivePageQuery = z.infer<typeof ArchivePageQuerySchema>;

const matchOutcome = z.enum(ARCHIVE_MATCH_OUTCOMES);

export const ArchiveRecordQuerySchema = ArchivePageQuerySchema.extend({
  outcome: matchOutcome.optional(),
  month: z
    .string()
    .regex(/^(?:19|20)\d\d-(?:0[1-9]|1[0-2])$/)
    .optional(),
});
export type ArchiveRecordQuery = z.infer<typeof ArchiveRecordQuerySchema>;

export const ArchiveImportListSchema = z.strictObject({
  items: z.array(
    z.strictObject({
      id: uuid,
      createdAt: utcDateTime,
      filesFound: count,
      filesSkipped: count,
      filesRead: count,
      filesKept: count,
      filesFailed: count,
      /** Why the AI model's account stopped reading. */
      accountProblem: z.enum(AI_ACCOUNT_PROBLEMS).nullable(),
      queued: count,
      waiting: count,
      canSubmit: z.boolean(),
    }),
  ),
  hasMore: z.boolean(),
});
export type ArchiveImportList = z.infer<typeof ArchiveImportListSchema>;

export const ArchiveRecordListSchema = z.strictObject({
  items: z.array(
    z.strictObject({
      id: uuid,
      kind: z.enum(["invoice", "credit_note"]),
      /** The number printed on the paper; the date and total below are also the printed ones. */
      supplierInvoiceNo: z.string().nullable(),
      invoiceDate: calendarDate.nullable(),
      invoiceTotalIncl: z.number().nullable(),
      clear: z.boolean(),
      note: z.string().nullable(),
      noteEn: z.string().nullish(),
      sentAt: utcDateTime.nullable(),
      outcome: matchOutcome,
      /** The ERP document that matched. */
      onyx: z.strictObject({ number: z.string(), date: calendarDate }).nullable(),
    }),
  ),
  hasMore: z.boolean(),
});
export type ArchiveRecordList = z.infer<typeof ArchiveRecordListSchema>;
