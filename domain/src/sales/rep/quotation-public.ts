/*
 * Checks the forms in which a quotation leaves the sales workspace: the customer's view, the JSON
 * export, the printed sheet and its conversion into a delivery request. The customer's view is the
 * base, and the export and the sheet extend it with what they need. The base is strict and its
 * extensions stay so, which means an internal field that slips in makes parsing fail and isn't
 * silently dropped. A conversion answers with both the quotation and the new request.
 */
import * as z from "zod";
import { calendarDate, offsetDateTime, queryNumber, trimmedText, uuid } from "../../fields.ts";
import { CURRENCY } from "../../foundation/vocabularies.ts";
import { CompanyProfileSchema } from "./company.ts";
import { DeliveryRequestSchema, RequestSizeSchema } from "./delivery-requests.ts";
import {
  QUOTATION_EXPORT_FORMATS,
  QUOTATION_EXPORT_LANGUAGES,
  QUOTATION_LINES_MAX,
  QUOTATION_STATUSES,
} from "./quotation-rules.ts";
import { PublicQuotationLineSchema, SalesQuotationSchema } from "./quotations.ts";
import { invoiceNumbers, named, personWithCode, unquotedLines } from "./record-fields.ts";

/**
 * Both languages are required, so a reader can pick either without a fallback.
 */
export const QuotationTermsSchema = z.object({ ar: z.string(), en: z.string() });
export type QuotationTerms = z.infer<typeof QuotationTermsSchema>;

/** What the customer sees: nothing of price checks, salesman, branch or visit. */
export const PublicQuotationSchema = z.strictObject({
  number: z.string(),
  status: z.enum(["sent", "accepted"]),
  customerName: z.string(),
  customerNameEn: z.string().nullish(),
  issuedAt: offsetDateTime,
  validUntil: calendarDate,
  vatRate: z.number(),
  subtotalExcl: z.number(),
  vatAmount: z.number(),
  totalIncl: z.number(),
  notes: z.string().nullable(),
  unquotedLines: unquotedLines.optional(),
  lines: z.array(PublicQuotationLineSchema).max(QUOTATION_LINES_MAX),
  company: CompanyProfileSchema,
  terms: QuotationTermsSchema,
});
export type PublicQuotation = z.infer<typeof PublicQuotationSchema>;

/**
 * The revision counts from 1 and may be left out.
 */
export const QuotationCopyRevisionQuerySchema = z.object({
  revision: queryNumber(z.int().min(1)).optional().describe("Reviewed saved quotation revision"),
});
export type QuotationCopyRevisionQuery = z.infer<typeof QuotationCopyRevisionQuerySchema>;

/**
 * `lang` has no default in the schema because the default depends on `format`. It stays undefined
 * after parsing, and the code that exports must choose.
 */
export const QuotationExportQuerySchema = z.object({
  format: z.enum(QUOTATION_EXPORT_FORMATS),
  lang: z
    .enum(QUOTATION_EXPORT_LANGUAGES)
    .optional()
    .describe(
      "Arabic, English or both. Defaults to Arabic for WhatsApp text and bilingual for documents. JSON fields and ONYX columns are stable.",
    ),
});
export type QuotationExportQuery = z.infer<typeof QuotationExportQuerySchema>;

/**
 * The customer's view allows just "sent" and "accepted". The export and the sheet replace that
 * with this enum, so they can also show quotations in other states.
 */
const anyStatus = z.enum(QUOTATION_STATUSES);

/** The export as JSON, whose fields stay the same for whoever reads it. */
export const QuotationExportV1Schema = PublicQuotationSchema.extend({
  schemaVersion: z.literal(1),
  currency: z.literal(CURRENCY),
  status: anyStatus,
  unquotedLines,
});
/**
 * `unquotedLines` is optional in the customer's view but required here, so readers of the export
 * can count on the key. `schemaVersion` accepts only the number 1; the string "1" fails.
 */
export type QuotationExportV1 = z.infer<typeof QuotationExportV1Schema>;

/** For printing in the workspace. */
export const QuotationSheetSchema = PublicQuotationSchema.extend({
  status: anyStatus,
  id: uuid,
  customer: z.object({ customerNo: z.string().nullable(), ...named }),
  salesman: personWithCode.nullable(),
  shareUrl: z.string().nullable(),
});
/**
 * Carries the salesman and the customer's number, which the strict customer's view would reject. A
 * sheet therefore can't be passed on as a public quotation without removing them.
 */
export type QuotationSheet = z.infer<typeof QuotationSheetSchema>;

/** What an accepted quotation still lacks to become a delivery request. */
export const QuotationConvertSchema = z.strictObject({
  siteId: uuid.optional(),
  invoiceNumbers: invoiceNumbers.optional(),
  requestedDate: calendarDate.optional(),
  size: RequestSizeSchema.optional(),
  note: trimmedText(0, 500).optional(),
});
/**
 * Each field may be left out, so an empty object is valid. Unlike in a new request, null isn't
 * accepted for the site, date or note: leave the key out.
 */
export type QuotationConvert = z.infer<typeof QuotationConvertSchema>;

export const QuotationConvertResultSchema = z.object({
  quotation: SalesQuotationSchema,
  request: DeliveryRequestSchema,
});
export type QuotationConvertResult = z.infer<typeof QuotationConvertResultSchema>;
