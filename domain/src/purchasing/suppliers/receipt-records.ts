/*
 * Defines the data that client and server exchange about signed delivery papers, each schema with
 * the type inferred from it. A client asks for upload targets, then creates a receipt by the key
 * of its stored file, to be read at once or in a batch. The receipt carries the reading and, once
 * known, the delivery it was matched with, which a person can also set. Two paged queries list the
 * receipts and the deliveries that still lack one. Bodies are strict and refuse unknown
 * properties, while the queries drop them.
 */
import * as z from "zod";
import { calendarDate, codeText, count, queryNumber, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { ReceiptReadingSchema } from "./receipt-reading.ts";
import {
  DELIVERY_RECEIPT_RULES,
  DELIVERY_RECEIPT_VIEWS,
  RECEIPT_MATCH_METHODS,
  RECEIPT_READ_STATUSES,
  RECEIPT_SOURCES,
} from "./receipt-rules.ts";

const { listDefault, listMax, uploadBatch } = DELIVERY_RECEIPT_RULES;

/**
 * Between 1 and 20 files may be asked for at once.
 */
export const ReceiptUploadRequestSchema = z.strictObject({ count: z.int().min(1).max(uploadBatch) });
export type ReceiptUploadRequest = z.infer<typeof ReceiptUploadRequestSchema>;

/**
 * A target pairs the place to upload to with the key that names the file when its receipt is
 * created.
 */
export const ReceiptUploadTargetsSchema = z.strictObject({
  uploads: z.array(z.strictObject({ key: z.string(), uploadUrl: z.string() })),
});
export type ReceiptUploadTargets = z.infer<typeof ReceiptUploadTargetsSchema>;

/**
 * A request without "read" is parsed as "now", so the inferred type has the field as required.
 */
export const DeliveryReceiptCreateSchema = z.strictObject({
  clientId: uuid,
  /** The server may open only keys that it handed out to this client. */
  key: z.string().min(1).max(200),
  read: z.enum(["now", "batch"]).default("now"),
});
export type DeliveryReceiptCreate = z.infer<typeof DeliveryReceiptCreateSchema>;

/**
 * batchId must be sent even when it is null; leaving it out is refused.
 */
export const ReceiptBatchSubmissionSchema = z.strictObject({ batchId: z.string().nullable(), count });
export type ReceiptBatchSubmission = z.infer<typeof ReceiptBatchSubmissionSchema>;

export const ReceiptBatchCountsSchema = z.strictObject({ queued: count, waiting: count });
export type ReceiptBatchCounts = z.infer<typeof ReceiptBatchCountsSchema>;

/** Sets by hand which delivery the paper belongs to. */
export const DeliveryReceiptMatchSchema = z.strictObject({
  invoiceNo: codeText,
  deliveryNoteNo: codeText.nullable(),
  signed: z.boolean().nullish(),
});
export type DeliveryReceiptMatch = z.infer<typeof DeliveryReceiptMatchSchema>;

/**
 * Shared by a receipt's match and the report of missing receipts, so a change here alters both.
 * The English name may be left out, the other two may be null but not absent.
 */
const customerFields = {
  customerNo: z.string().nullable(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullish(),
};

/**
 * The outer "signed" stands apart from the one inside the reading, and nothing here makes them
 * agree. "matched" is null as a whole, so a match without an invoice number or a method can't be
 * expressed.
 */
export const DeliveryReceiptSchema = z.strictObject({
  id: uuid,
  source: z.enum(RECEIPT_SOURCES),
  uploadedAt: utcDateTime,
  uploadedBy: z.string().nullable(),
  uploadedByEn: z.string().nullish(),
  readStatus: z.enum(RECEIPT_READ_STATUSES),
  reading: ReceiptReadingSchema.nullable(),
  readError: z.string().nullable(),
  signed: z.boolean().nullable(),
  matched: z
    .strictObject({
      invoiceNo: z.string(),
      deliveryNoteNo: z.string().nullable(),
      deliveryDate: calendarDate.nullable(),
      invoiceDate: calendarDate.nullable(),
      ...customerFields,
      location: z.string().nullable(),
      method: z.enum(RECEIPT_MATCH_METHODS),
    })
    .nullable(),
  photoUrl: z.string().nullable(),
});
export type DeliveryReceipt = z.infer<typeof DeliveryReceiptSchema>;

/**
 * Both queries page alike: 50 items from the start unless asked otherwise, and 100 at most. The
 * order of "from" and "to" is not checked here.
 */
const pageFields = {
  from: calendarDate.optional(),
  to: calendarDate.optional(),
  limit: queryNumber(z.int().min(1).max(listMax)).default(listDefault),
  offset: queryNumber(count).default(0),
};

/**
 * An empty search text is allowed, so a cleared search field does not fail the query.
 */
export const DeliveryReceiptListQuerySchema = z.object({
  view: z.enum(DELIVERY_RECEIPT_VIEWS).default("all"),
  q: trimmedText(0, 80).optional(),
  ...pageFields,
});
export type DeliveryReceiptListQuery = z.infer<typeof DeliveryReceiptListQuerySchema>;

/**
 * The total and nextOffset are both required; nextOffset is sent as null when there is no offset
 * to go on from.
 */
export const DeliveryReceiptListSchema = z.strictObject({
  items: z.array(DeliveryReceiptSchema),
  total: count,
  nextOffset: count.nullable(),
});
export type DeliveryReceiptList = z.infer<typeof DeliveryReceiptListSchema>;

export const MissingReceiptsQuerySchema = z.object({ location: codeText.optional(), ...pageFields });
export type MissingReceiptsQuery = z.infer<typeof MissingReceiptsQuerySchema>;

/** Delivery notes for which no signed paper has come back. */
export const MissingReceiptsSchema = z.strictObject({
  from: calendarDate,
  to: calendarDate,
  items: z.array(
    z.strictObject({
      deliveryNoteNo: z.string(),
      deliveryDate: calendarDate,
      invoiceNo: z.string(),
      ...customerFields,
      location: z.string().nullable(),
    }),
  ),
  total: count,
  /** How many delivery notes. */
  notes: count,
  nextOffset: count.nullable(),
});
export type MissingReceipts = z.infer<typeof MissingReceiptsSchema>;
