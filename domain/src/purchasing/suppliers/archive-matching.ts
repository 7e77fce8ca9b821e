import { type DATA_SOURCES, type PURCHASE_DOC_TYPES } from "../../foundation/vocabularies.ts";
import { daysBetween } from "./days.ts";
import { type ErpPurchaseDocument } from "./delivery-matching.ts";
import { SUPPLIER_DELIVERY_RULES } from "./delivery-rules.ts";
import { exactHalalas } from "./plain-decimal.ts";

/** How far the date and total of an ERP document may be from those on the paper that a supplier sent. */
export const ARCHIVE_MATCH_RULES = {
  beforeDays: SUPPLIER_DELIVERY_RULES.invoiceWindowBeforeDays,
  afterDays: 45,
  toleranceSar: SUPPLIER_DELIVERY_RULES.invoiceToleranceSar,
} as const;

export const ARCHIVE_MATCH_OUTCOMES = [
  "in_onyx",
  "not_found",
  "several",
  "unreadable",
  "not_imported_yet",
] as const;
export type ArchiveMatchOutcome = (typeof ARCHIVE_MATCH_OUTCOMES)[number];

/** What was read of a supplier's invoice or credit note. */
export type ArchiveRecordFacts = {
  supplierCode: string;
  kind: "invoice" | "credit_note";
  invoiceDate: string | null;
  invoiceTotalIncl: number | null;
};

export type ImportedPurchaseDocument = ErpPurchaseDocument & {
  source: (typeof DATA_SOURCES)[number];
  docType: (typeof PURCHASE_DOC_TYPES)[number];
};

/** Whether an ERP document can be the one on a record's paper. Amounts must be money: two decimals at most. */
export function archiveDocumentMatches(
  record: ArchiveRecordFacts,
  document: ImportedPurchaseDocument,
): boolean {
  const { invoiceDate, invoiceTotalIncl } = record;
  if (invoiceDate === null || invoiceTotalIncl === null) return false;
  if (document.source !== "onyx_export" || document.supplierCode !== record.supplierCode) return false;
  if (document.docType !== (record.kind === "invoice" ? "purchase_invoice" : "return")) return false;

  const { beforeDays, afterDays, toleranceSar } = ARCHIVE_MATCH_RULES;
  const days = daysBetween(invoiceDate, document.docDate);
  if (!(-beforeDays <= days && days <= afterDays)) return false;
  const difference = exactHalalas(document.totalIncl) - exactHalalas(invoiceTotalIncl);
  const tolerance = exactHalalas(toleranceSar);
  return -tolerance <= difference && difference <= tolerance;
}

export type ArchiveMatchFacts = Pick<ArchiveRecordFacts, "invoiceDate" | "invoiceTotalIncl"> & {
  /** The last day that the imported ERP documents of the needed type cover. */
  asOf: string | null;
  /** How many ERP documents match the record. */
  candidateCount: number;
  /** How many records match this record's one candidate, this record included. */
  claimCount: number;
};

export function classifyArchiveMatch(facts: ArchiveMatchFacts): ArchiveMatchOutcome {
  const { invoiceDate, invoiceTotalIncl, asOf, candidateCount, claimCount } = facts;
  if (invoiceDate === null || invoiceTotalIncl === null) return "unreadable";
  if (candidateCount > 1 || claimCount > 1) return "several";
  if (candidateCount === 1 && claimCount === 1) return "in_onyx";
  return asOf === null || invoiceDate > asOf ? "not_imported_yet" : "not_found";
}
