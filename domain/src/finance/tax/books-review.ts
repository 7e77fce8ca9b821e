/*
 * Declares the shapes for reviewing the books of one location on one day. A day query picks the
 * mode, location and date; the evidence holds the fiscal totals, the cashiers' shifts and the
 * unmatched payments of that day; the report adds a digest and the review, if there is one. A
 * review request repeats the day query with a digest, which ties the review to one state of the
 * evidence. Requests for suggestions build on the same day query.
 */
import * as z from "zod";
import { calendarDate, codeText, count, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { LOCALES } from "../../foundation/vocabularies.ts";
import { MoneySchema } from "../checkout/amounts.ts";
import { TENDER_METHODS } from "../checkout/vocabulary.ts";
import { countedTotals } from "./totals.ts";

/** Which documents are reviewed: the real ones, or those of a practice engine. */
export const BooksModeSchema = z.enum(["live", "practice"]).default("live");

/** Why a payment isn't matched in the books yet. */
export const BooksPaymentReasonSchema = z.enum([
  "posting_pending",
  "posting_failed",
  "unallocated",
  "onyx_voucher_missing",
  "onyx_voucher_entered",
]);

/** A location that issues its own sales documents, and since when. */
export const BooksLocationSchema = z.object({
  code: z.string().min(1).max(32),
  nameAr: z.string(),
  nameEn: z.string(),
  switchedOn: calendarDate,
});
export type BooksLocation = z.infer<typeof BooksLocationSchema>;

export const BooksLocationsSchema = z.object({
  locations: z.array(BooksLocationSchema),
  practiceAvailable: z.boolean(),
});
export type BooksLocations = z.infer<typeof BooksLocationsSchema>;

/**
 * The mode may be left out of the input, because its schema has a default: a query with only a
 * location and a date parses to mode "live". The inferred type describes the parsed value, so
 * there the mode is a required field.
 */
export const BooksDayQuerySchema = z.object({
  mode: BooksModeSchema,
  location: z.string().min(1).max(32),
  date: calendarDate,
});
export type BooksDayQuery = z.infer<typeof BooksDayQuerySchema>;

export const BooksReviewSchema = z.object({
  reviewedAt: utcDateTime,
  reviewerRole: z.enum(["owner", "accountant"]),
  /** Whether the evidence is still what it was at the review. */
  current: z.boolean(),
});
export type BooksReview = z.infer<typeof BooksReviewSchema>;

/**
 * Used for both sides of the fiscal comparison, so that they count in the same form. Only the
 * engine's side may be null.
 */
const documents = z.object({ invoices: countedTotals, creditNotes: countedTotals });

/**
 * The report below extends this object, so a field added here is required there too. The unmatched
 * count and amount aren't checked against the rows. Each row needs at least one reason, while its
 * tender, crossing and proof may be null.
 */
export const BooksEvidenceSchema = z.object({
  date: calendarDate,
  mode: BooksModeSchema,
  location: BooksLocationSchema,
  canRecordProof: z.boolean(),
  fiscal: z.object({
    status: z.enum(["matched", "difference", "pending", "unavailable", "no_activity"]),
    tarvo: documents,
    engine: documents.nullable(),
    asking: count,
    signed: count,
    rejected: count,
  }),
  /** The cashiers' shifts. Their variances say how far off the drawers were, not in which direction. */
  shifts: z.object({
    open: count,
    closed: count,
    withVariance: count,
    cashVariance: MoneySchema,
    cardVariance: MoneySchema,
  }),
  unmatched: z.object({
    count,
    amount: MoneySchema,
    oldestOn: calendarDate.nullable(),
    rows: z.array(
      z.object({
        paymentId: uuid,
        receiptNumber: z.string(),
        receivedOn: calendarDate,
        tender: z.enum(TENDER_METHODS).nullable(),
        amount: MoneySchema,
        unmatchedAmount: MoneySchema,
        reasons: z.array(BooksPaymentReasonSchema).min(1),
        crossingId: uuid.nullable(),
        proofNumber: z.string().nullable(),
        proofDate: calendarDate.nullable(),
      }),
    ),
    truncated: z.boolean(),
  }),
});
export type BooksEvidence = z.infer<typeof BooksEvidenceSchema>;

/**
 * Exactly 64 lower-case hexadecimal digits, which is 256 bits. Upper case is refused, so a digest
 * has one spelling and can be compared as plain text.
 */
const evidenceDigest = z.string().regex(/^[0-9a-f]{64}$/);

export const BooksReportSchema = BooksEvidenceSchema.extend({
  evidenceDigest,
  review: BooksReviewSchema.nullable(),
});
export type BooksReport = z.infer<typeof BooksReportSchema>;

/** Names the evidence that the reviewer saw. */
export const BooksReviewRequestSchema = BooksDayQuerySchema.extend({ evidenceDigest });
export type BooksReviewRequest = z.infer<typeof BooksReviewRequestSchema>;

/**
 * Unlike the mode, the language has no default and must be sent.
 */
export const BooksSuggestionRequestSchema = BooksDayQuerySchema.extend({ language: z.enum(LOCALES) });
export type BooksSuggestionRequest = z.infer<typeof BooksSuggestionRequestSchema>;

/**
 * Takes one to five steps, so a sixth is refused, and so is a summary of nothing but a space.
 */
export const BooksSuggestionSchema = z.object({
  summary: trimmedText(1, 800),
  steps: z.array(trimmedText(1, 500)).min(1).max(5),
});
export type BooksSuggestion = z.infer<typeof BooksSuggestionSchema>;

/** The ERP's voucher for a payment. */
export const BooksProofRequestSchema = z.object({
  mode: BooksModeSchema,
  proofNumber: codeText,
  proofDate: calendarDate,
});
export type BooksProofRequest = z.infer<typeof BooksProofRequestSchema>;

export const BooksProofSchema = z.object({
  proofNumber: z.string(),
  proofDate: calendarDate,
  state: z.enum(["entered", "matched"]),
});
export type BooksProof = z.infer<typeof BooksProofSchema>;
