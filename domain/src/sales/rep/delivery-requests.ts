/*
 * Checks delivery requests on their way in and out: creating one, changing one, and reading one or
 * a filtered page of them. What is written is held to strict objects and narrow ranges, while what
 * is read is looser, so stored records still pass. A new request gets defaults for its size and
 * invoice numbers, but an update gets none, so that it holds only what the caller sent. The status
 * filter adds "open" to the real statuses.
 */
import * as z from "zod";
import { SalesContactFields } from "../../delivery/sites.ts";
import {
  afterFields,
  calendarDate,
  codeText,
  hasAnyField,
  itemNames,
  offsetDateTime,
  trimmedText,
  uuid,
} from "../../fields.ts";
import {
  invoiceNumber,
  invoiceNumbers,
  named,
  pageAnswer,
  pageQuery,
  personWithCode,
} from "./record-fields.ts";
import {
  DEFAULT_REQUEST_SIZE,
  DELIVERY_REQUEST_LINES_MAX,
  DELIVERY_REQUEST_STATUSES,
  INVOICE_NUMBERS_MAX,
  REQUEST_SIZES,
  REQUEST_SOURCES,
} from "./request-rules.ts";

/**
 * `z.literal` with a list accepts exactly the values in that list, and the type becomes their
 * union.
 */
export const RequestSizeSchema = z.literal(REQUEST_SIZES);
export type RequestSize = z.infer<typeof RequestSizeSchema>;

export const DeliveryRequestLineSchema = z.object({
  lineNo: z.int().min(1),
  ...itemNames,
  unit: z.string().nullable(),
  qty: z.number(),
});
export type DeliveryRequestLine = z.infer<typeof DeliveryRequestLineSchema>;

/**
 * Names the item by its code alone; a name or unit sent along is rejected as an unknown key. The
 * quantity must be above 0, so a line can't be emptied by sending 0.
 */
export const DeliveryRequestLineWriteSchema = z.strictObject({
  itemCode: codeText,
  qty: z.number().positive().max(1_000_000),
});
export type DeliveryRequestLineWrite = z.infer<typeof DeliveryRequestLineWriteSchema>;

/** The invoices for which a delivery can be booked, each with the day proposed for it. */
export const BookingInvoicesSchema = z.object({
  defaultDay: calendarDate,
  invoices: z.array(z.object({ id: uuid, number: z.string(), date: calendarDate, defaultDay: calendarDate })),
});
export type BookingInvoices = z.infer<typeof BookingInvoicesSchema>;

/**
 * Both a missing note and null pass. In an update they differ: a missing key says nothing about
 * the note, whereas null is a value that was sent.
 */
const note = trimmedText(0, 500).nullish();

/**
 * An `onyxInvoice` excludes the other two ways to name an invoice, so it fails with an `invoiceId`
 * or with one entry in `invoiceNumbers`. An empty list passes. `invoiceId` and `invoiceNumbers`
 * may go together. The default `[]` matters to this check, which reads the list's length without
 * testing whether it was sent.
 */
export const DeliveryRequestWriteSchema = z
  .strictObject({
    customerNo: codeText,
    siteId: uuid.nullish(),
    invoiceId: uuid.optional(),
    /** An invoice of the ERP, named by number and total instead of an id. */
    onyxInvoice: z
      .strictObject({
        number: invoiceNumber,
        total: z.number().min(0).max(999_999_999_999.99).multipleOf(0.01),
      })
      .optional(),
    invoiceNumbers: invoiceNumbers.default([]),
    requestedDate: calendarDate.nullish(),
    size: RequestSizeSchema.default(DEFAULT_REQUEST_SIZE),
    note,
    lines: z.array(DeliveryRequestLineWriteSchema).max(DELIVERY_REQUEST_LINES_MAX).optional(),
    clientId: uuid.optional(),
  })
  .refine((request) => !request.onyxInvoice || (!request.invoiceId && request.invoiceNumbers.length === 0), {
    ...afterFields,
    message: "Choose one invoice source",
  });
export type DeliveryRequestWrite = z.infer<typeof DeliveryRequestWriteSchema>;

/**
 * `size` has no default here, unlike in a new request: a default would add a size to each update
 * and replace the stored one unasked. As every field may be left out, the refinement is what turns
 * down an empty update.
 */
export const DeliveryRequestUpdateSchema = z
  .strictObject({
    invoiceNumbers: invoiceNumbers.optional(),
    requestedDate: calendarDate.nullish(),
    size: RequestSizeSchema.optional(),
    note,
  })
  .refine(hasAnyField, { ...afterFields, message: "Provide at least one field" });
export type DeliveryRequestUpdate = z.infer<typeof DeliveryRequestUpdateSchema>;

/**
 * The numbers of a stored request are checked as plain strings, with only their count limited.
 */
const readInvoiceNumbers = z.array(z.string()).max(INVOICE_NUMBERS_MAX);

/**
 * `size` is any number here, so a stored size that `REQUEST_SIZES` doesn't list can still be read.
 * `siteId`, `quotation`, `salesman` and `stopId` are null when there is none, so test them before
 * use.
 */
export const DeliveryRequestSchema = z.object({
  id: uuid,
  number: z.string(),
  status: z.enum(DELIVERY_REQUEST_STATUSES),
  source: z.enum(REQUEST_SOURCES),
  customer: z.object({ customerNo: z.string(), ...named, ...SalesContactFields }),
  siteId: uuid.nullable(),
  quotation: z.object({ id: uuid, number: z.string() }).nullable(),
  invoiceNumbers: readInvoiceNumbers,
  invoiceReferenceLocked: z.boolean().optional(),
  /** The invoice numbers on record for the delivery. */
  recordedInvoiceNumbers: readInvoiceNumbers.optional(),
  requestedDate: calendarDate.nullable(),
  size: z.number(),
  note: z.string().nullable(),
  salesman: personWithCode.nullable(),
  /** The trip's stop that serves the request. */
  stopId: uuid.nullable(),
  failureReason: z.string().nullish(),
  failureNote: z.string().nullish(),
  plannedAt: offsetDateTime.nullable(),
  rejectedAt: offsetDateTime.nullable(),
  rejectReason: z.string().nullable(),
  closedAt: offsetDateTime.nullable(),
  lines: z.array(DeliveryRequestLineSchema).max(DELIVERY_REQUEST_LINES_MAX),
  createdAt: offsetDateTime,
  updatedAt: offsetDateTime,
});
export type DeliveryRequest = z.infer<typeof DeliveryRequestSchema>;

/** A status, or "open" for all that still wait for an outcome. */
export const REQUEST_STATUS_FILTERS = [...DELIVERY_REQUEST_STATUSES, "open"] as const;
export type RequestStatusFilter = (typeof REQUEST_STATUS_FILTERS)[number];

/**
 * Without a status the query means "open", which is no status of a request and must be translated
 * before it is compared with one.
 */
export const RequestsQuerySchema = z.object({
  status: z.enum(REQUEST_STATUS_FILTERS).default("open"),
  ...pageQuery,
});
export type RequestsQuery = z.infer<typeof RequestsQuerySchema>;

export const DeliveryRequestsSchema = z.object({
  requests: z.array(DeliveryRequestSchema).max(100),
  ...pageAnswer,
});
export type DeliveryRequests = z.infer<typeof DeliveryRequestsSchema>;
