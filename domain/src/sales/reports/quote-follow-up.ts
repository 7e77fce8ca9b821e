/*
 * Checks the query for a paged list of quotes and the page that answers it. Dates, salesman and
 * outcome are optional filters, and the offset starts at 0 when it is left out. An answer holds at
 * most one page of rows, the salesmen, and a `nextOffset` that may be null.
 */
import * as z from "zod";
import { afterFields, calendarDate, count, queryNumber, uuid } from "../../fields.ts";
import { BigQuoteSourceSchema } from "../rep/big-quotes.ts";
import { personWithCode } from "../rep/record-fields.ts";

/** What became of a quote. The last two are for quotes of the ERP, which doesn't say. */
export const QUOTE_FOLLOW_UP_OUTCOMES = [
  "draft",
  "accepted",
  "converted",
  "pending",
  "declined",
  "expired",
  "onyx_unknown",
  "onyx_inferred",
] as const;
/**
 * Limits one answer: a list of 51 rows fails to parse, it isn't cut to 50.
 */
export const QUOTE_FOLLOW_UP_PAGE_SIZE = 50;

/**
 * Shared by the filter and the rows, so an outcome added to the list is accepted in both.
 */
const outcome = z.enum(QUOTE_FOLLOW_UP_OUTCOMES);

/**
 * Equal dates pass, and a range with one open end isn't compared at all.
 */
export const QuoteFollowUpQuerySchema = z
  .object({
    from: calendarDate.optional(),
    to: calendarDate.optional(),
    salesman: z.string().min(1).max(32).optional(),
    outcome: outcome.optional(),
    offset: queryNumber(z.int().min(0).max(2_147_483_647)).default(0),
  })
  .refine(({ from, to }) => from === undefined || to === undefined || from <= to, {
    ...afterFields,
    message: "End date must be on or after start date",
  });
export type QuoteFollowUpQuery = z.infer<typeof QuoteFollowUpQuerySchema>;

export const QuoteFollowUpSchema = z.object({
  rows: z
    .array(
      z.object({
        id: uuid,
        source: BigQuoteSourceSchema,
        number: z.string(),
        day: calendarDate,
        customerNo: z.string().nullable(),
        customerName: z.string().nullable(),
        customerNameEn: z.string().nullish(),
        salesmanCode: z.string().nullable(),
        salesmanName: z.string().nullable(),
        salesmanNameEn: z.string().nullish(),
        outcome,
        reason: z.string().nullable(),
        tracked: z.boolean().optional(),
      }),
    )
    .max(QUOTE_FOLLOW_UP_PAGE_SIZE),
  salesmen: z.array(personWithCode),
  nextOffset: count.nullable(),
});
export type QuoteFollowUp = z.infer<typeof QuoteFollowUpSchema>;
