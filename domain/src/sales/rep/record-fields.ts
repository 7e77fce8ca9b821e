import * as z from "zod";
import { count, queryNumber, trimmedText } from "../../fields.ts";
import { QUOTATION_LINES_MAX } from "./quotation-rules.ts";
import { INVOICE_NUMBERS_MAX } from "./request-rules.ts";

/** What the records of the sales workspace have in common. */

export const named = { name: z.string(), nameEn: z.string().nullish() };

/** A salesman, as quotations and requests name him. */
export const personWithCode = z.object({ code: z.string(), ...named });

const isOneLine = (text: string) => !/[\p{Cc}\u2028\u2029]/u.test(text);

/** Line breaks and tabs at the ends are trimmed away, inside they are refused. */
export const oneLine = (min: number, max: number, message: string) =>
  trimmedText(min, max).refine(isOneLine, { message });

/** What the customer asked for and the quotation has no price for. */
export const unquotedLines = z
  .array(oneLine(1, 160, "Use one line per omitted item"))
  .max(QUOTATION_LINES_MAX);

/** An invoice number that somebody writes; in a request that is read it may have other forms. */
export const invoiceNumber = trimmedText(1, 64);
export const invoiceNumbers = z.array(invoiceNumber).max(INVOICE_NUMBERS_MAX);

export const pageQuery = {
  limit: queryNumber(z.int().min(1).max(100)).default(50),
  offset: queryNumber(count).default(0),
};

/** How many records there are in all, and the limit and offset that were applied. */
export const pageAnswer = { total: count, limit: z.int(), offset: z.int() };
