/*
 * Shapes the sales pipeline over a period: month by month from quotes to credit notes, and the
 * documents still open at its end. Undelivered and unreceived documents share one row shape and
 * one list limit. Coverage is given for each kind of data, so a zero in a month can be told from
 * days that were never imported.
 */
import * as z from "zod";
import { count, looseDate, looseMonth } from "../../fields.ts";

export const SALES_PIPELINE_LIST_MAX = 50;

export const SalesPipelineQuerySchema = z.object({ from: looseDate.optional(), to: looseDate.optional() });
export type SalesPipelineQuery = z.infer<typeof SalesPipelineQuerySchema>;

/** A month's way from quotes to invoices, deliveries and returns. */
export const SalesPipelineMonthSchema = z.object({
  month: looseMonth,
  quotes: z.object({ count, gross: z.number(), withCustomer: count, followed: count }),
  orders: z.object({ count, totalIncl: z.number() }),
  invoices: z.object({ count, delivered: count, partlyDelivered: count, notDelivered: count }),
  returnRequests: z.object({ count, totalIncl: z.number() }),
  creditNotes: z.object({ count, received: count, notReceived: count }),
});
export type SalesPipelineMonth = z.infer<typeof SalesPipelineMonthSchema>;

/**
 * In the undelivered list done is the delivered part, in the unreceived list the received part.
 */
const openDocument = z.object({
  docNumber: z.string(),
  docDate: looseDate,
  customerNo: z.string().nullable(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullish(),
  gross: z.number(),
  /** The part that is already delivered or received. */
  done: z.number(),
  lastNoteOn: looseDate.nullable(),
});
export type PipelineDocument = z.infer<typeof openDocument>;

/**
 * A list ends at 50 documents, so don't work out undeliveredGross or unreceivedGross by adding up
 * its rows.
 */
const openDocuments = z.array(openDocument).max(SALES_PIPELINE_LIST_MAX);

/** The days that the imported data covers. */
const covered = z.object({ from: looseDate, to: looseDate }).nullable();

/**
 * Each entry of coverage may be null independently of the others.
 */
export const SalesPipelineSchema = z.object({
  from: looseDate,
  to: looseDate,
  followDays: z.int().min(1),
  coverage: z.object({
    quotes: covered,
    quoteLines: covered,
    orders: covered,
    deliveries: covered,
    returnRequests: covered,
    returnReceipts: covered,
    invoices: covered,
  }),
  months: z.array(SalesPipelineMonthSchema).max(36),
  undelivered: openDocuments,
  undeliveredGross: z.number(),
  unreceived: openDocuments,
  unreceivedGross: z.number(),
});
export type SalesPipeline = z.infer<typeof SalesPipelineSchema>;
