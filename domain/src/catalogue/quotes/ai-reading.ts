/*
 * Describes, as Zod schemas, the way of a customer's request through an AI model. A client asks
 * for an upload address for each file, then sends the keys of the files, the typed text or both,
 * and gets back a run whose reading and error may be null. The types are inferred from the
 * schemas, so a changed field changes the check and the type together.
 */
import * as z from "zod";
import { afterFields, count, trimmedText, utcDateTime } from "../../fields.ts";
import { ASSISTANT_ERROR_CODES, ASSISTANT_RUN_STATUSES, LOCALES } from "../../foundation/vocabularies.ts";
import { READ_CONFIDENCES, READ_LIMITS, READ_SKIP_KINDS } from "../masking/reading.ts";
import { QUOTE_UNIT_KEYS } from "./names/vocabulary.ts";
import { QUOTE_RULES } from "./rules.ts";

const lineNumber = z.int().positive();
const remark = z.string().max(READ_LIMITS.note);

/**
 * A nullable field must still be present: null says that nothing was read, while a missing key
 * fails. A quantity of 0.5 passes, but 0 doesn't, so an unknown quantity has to be null.
 */
export const QuoteReadItemSchema = z.object({
  line: lineNumber,
  group: z.string().max(READ_LIMITS.group).nullable(),
  qty: z.number().positive().nullable(),
  unit: z.enum(QUOTE_UNIT_KEYS).nullable(),
  item: z.string().min(1).max(READ_LIMITS.item),
  confidence: z.enum(READ_CONFIDENCES),
  note: remark.nullable(),
  question: remark.nullable(),
});

/** What the AI model read in a request, as `cleanReading` leaves it. */
export const QuoteReadingSchema = z.object({
  items: z.array(QuoteReadItemSchema).max(QUOTE_RULES.maxLines),
  skipped: z.array(z.object({ line: lineNumber, kind: z.enum(READ_SKIP_KINDS) })),
  questions: z.array(remark).max(READ_LIMITS.questions),
});
export type QuoteReading = z.infer<typeof QuoteReadingSchema>;

const MIB = 1024 * 1024;
/** The files that can be read, by content type. */
export const QUOTE_DOCUMENT_TYPES = {
  "image/jpeg": { kind: "image", maxBytes: 5 * MIB, ext: "jpg" },
  "image/png": { kind: "image", maxBytes: 5 * MIB, ext: "png" },
  "image/webp": { kind: "image", maxBytes: 5 * MIB, ext: "webp" },
  "application/pdf": { kind: "pdf", maxBytes: 10 * MIB, ext: "pdf" },
  "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet": {
    kind: "spreadsheet",
    maxBytes: 5 * MIB,
    ext: "xlsx",
  },
  "application/vnd.openxmlformats-officedocument.wordprocessingml.document": {
    kind: "word",
    maxBytes: 5 * MIB,
    ext: "docx",
  },
} as const;
/** The most files, and the most bytes, that can be read together. */
export const QUOTE_DOCUMENTS_MAX = 5;
/**
 * This total is lower than five files at their own limits: two PDFs of 10 MiB already fill it.
 */
export const QUOTE_DOCUMENTS_MAX_BYTES = 20 * MIB;

/**
 * `Object.keys` gives plain strings, so the cast is what keeps the exact content types in the
 * inferred types. A type added to the table is accepted for uploads and reads at once.
 */
const contentType = z.enum(Object.keys(QUOTE_DOCUMENT_TYPES) as (keyof typeof QUOTE_DOCUMENT_TYPES)[]);
const fileName = trimmedText(1, 200);

export const QuoteDocumentUploadRequestSchema = z.object({
  fileName,
  contentType,
  bytes: z.int().positive(),
});
export type QuoteDocumentUploadRequest = z.infer<typeof QuoteDocumentUploadRequestSchema>;

export const QuoteDocumentUploadSchema = z.object({
  key: z.string(),
  uploadUrl: z.string(),
  /** Seconds. */
  expiresIn: z.int().positive(),
});
export type QuoteDocumentUpload = z.infer<typeof QuoteDocumentUploadSchema>;

/** The key comes back from the client: the server must check that it gave it out to this user. */
export const QuoteDocumentRefSchema = z.object({
  key: z.string().max(300),
  contentType,
  name: fileName,
});

/**
 * The text is trimmed before the last check runs, so "  " without a file is refused, while a file
 * alone passes with the text "". Left out, both fields take their empty defaults, which is why the
 * check needs no test for undefined.
 */
export const QuoteReadRequestSchema = z
  .object({
    text: trimmedText(0, 20_000).default(""),
    documents: z.array(QuoteDocumentRefSchema).max(QUOTE_DOCUMENTS_MAX).default([]),
    locale: z.enum(LOCALES),
  })
  .refine(({ text, documents }) => text !== "" || documents.length > 0, {
    message: "Send the request text or a file",
    ...afterFields,
  });
export type QuoteReadRequest = z.infer<typeof QuoteReadRequestSchema>;

/**
 * Nothing here ties the status to `reading` or `error`, so code that uses either has to test it
 * for null.
 */
export const QuoteReadSchema = z.object({
  id: z.string(),
  status: z.enum(ASSISTANT_RUN_STATUSES),
  text: z.string(),
  source: z.enum(["text", "document"]),
  reading: QuoteReadingSchema.nullable(),
  error: z.object({ code: z.enum(ASSISTANT_ERROR_CODES), message: z.string() }).nullable(),
  createdAt: utcDateTime,
  updatedAt: utcDateTime,
});
export type QuoteRead = z.infer<typeof QuoteReadSchema>;

export const QuoteReadStatusSchema = z.object({
  /** Whether an AI model is set up. */
  configured: z.boolean(),
  remainingToday: count,
});
export type QuoteReadStatus = z.infer<typeof QuoteReadStatusSchema>;
