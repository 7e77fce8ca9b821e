/*
 * Shapes the question and answer of a review that compares the sales value of invoice lines with
 * their cost. The counts tell how much could be compared, since invoices without lines and lines
 * without cost are numbered separately.
 */
import * as z from "zod";
import { calendarDate, codeText, queryNumber } from "../../fields.ts";

/** Rows on one page. */
export const INVOICE_PRICE_REVIEW_PAGE = 50;

/**
 * The days stay text, "1" or "3", and need converting before any date arithmetic. With 50 rows a
 * page, the third page begins at offset 100. The largest offset is the highest signed 32-bit
 * integer.
 */
export const InvoicePriceReviewQuerySchema = z.object({
  to: calendarDate.optional(),
  days: z.enum(["1", "3"]).default("1"),
  location: codeText.optional(),
  offset: queryNumber(z.int().min(0).max(2_147_483_647)).default(0),
});
export type InvoicePriceReviewQuery = z.infer<typeof InvoicePriceReviewQuerySchema>;

/** Invoice lines sold below or at cost. */
export const InvoicePriceReviewSchema = z.object({
  from: calendarDate.nullable(),
  to: calendarDate.nullable(),
  latestInvoice: calendarDate.nullable(),
  invoices: z.int(),
  invoicesWithoutLines: z.int(),
  comparableLines: z.int(),
  uncostedLines: z.int(),
  below: z.int(),
  atCost: z.int(),
  rows: z.array(
    z.object({
      invoice: z.string(),
      date: calendarDate,
      line: z.int(),
      item: z.string().nullable(),
      description: z.string().nullable(),
      location: z.string().nullable(),
      rep: z.string().nullable(),
      quantity: z.number(),
      unit: z.string().nullable(),
      remainingQuantity: z.number().nullable(),
      salesExcl: z.number(),
      cost: z.number(),
    }),
  ),
});
export type InvoicePriceReview = z.infer<typeof InvoicePriceReviewSchema>;
