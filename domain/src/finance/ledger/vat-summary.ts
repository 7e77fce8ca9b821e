/*
 * Declares the query and the answer of a VAT summary. One set of figures is spread into the
 * totals, each quarter and each month, so a field added to that set becomes required at all three
 * levels at once. The breakdown by document type has fields of its own, and the checks hold counts
 * beside the kind of period in use.
 */
import * as z from "zod";
import { count } from "../../fields.ts";
import { ledgerDay, YearQuerySchema } from "./report-forms.ts";
import { VAT_GROUPS, VAT_SIDES } from "./vat-documents.ts";

export const VatQuerySchema = YearQuerySchema;
export type VatQuery = z.infer<typeof VatQuerySchema>;

/**
 * Null keeps a missing figure apart from a zero. The key itself must still be there, because
 * nullable doesn't make it optional.
 */
const amount = z.number().nullable();

/**
 * Plain fields and not a schema, so that a quarter or month can add its own keys beside them. No
 * rule here checks that the figures agree with each other.
 */
const figures = {
  documents: count,
  salesNet: z.number(),
  salesVat: z.number(),
  purchasesNet: z.number(),
  purchasesVat: z.number(),
  expensesNet: z.number(),
  expensesVat: z.number(),
  journalsVat: z.number(),
  outputVat: z.number(),
  inputVat: z.number(),
  netVat: z.number(),
  /** The VAT that the net amounts give at the rate. */
  expectedSalesVat: z.number(),
  expectedPurchasesVat: z.number(),
  /** The VAT that is printed on the documents. */
  printedSalesVat: z.number(),
  printedPurchasesVat: z.number(),
  registerSalesNet: amount,
  registerSalesVat: amount,
  registerPurchasesNet: amount,
  registerPurchasesVat: amount,
  engineSalesNet: amount,
  engineSalesVat: amount,
};

export const VatSummarySchema = z.object({
  year: z.int().nullable(),
  years: z.array(z.int()),
  rate: z.number(),
  updatedAt: z.string().nullable(),
  dateRange: z.object({ from: ledgerDay, to: ledgerDay }).nullable(),
  totals: z.object(figures),
  quarters: z.array(z.object({ ...figures, quarter: z.int().min(1).max(4), months: z.array(z.string()) })),
  months: z.array(z.object({ ...figures, month: z.string() })),
  docTypes: z.array(
    z.object({
      docType: z.string(),
      docTypeName: z.string().nullable(),
      side: z.enum(VAT_SIDES),
      group: z.enum(VAT_GROUPS),
      documents: count,
      net: z.number(),
      vat: z.number(),
      printedVat: z.number(),
      /** Documents whose printed VAT was replaced. */
      vatFromRate: count,
      zeroVat: count,
      matched: count.nullable(),
      vatDiffers: count.nullable(),
      registerVat: amount,
      registerOnly: count.nullable(),
    }),
  ),
  checks: z.object({
    partyVatInvalid: count,
    noTaxPeriod: count,
    periodMismatch: count,
    periodKind: z.enum(["quarter", "month"]),
  }),
});
export type VatSummary = z.infer<typeof VatSummarySchema>;
