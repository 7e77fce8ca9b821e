/*
 * Checks how a supplier's paper is matched to imported ERP documents. One part tests whether a
 * single document fits a record, another turns the numbers of candidates and claims into an
 * outcome, and the last covers the limits on an import's files.
 */
import {
  archiveDocumentMatches,
  type ArchiveMatchFacts,
  type ArchiveRecordFacts,
  classifyArchiveMatch,
  type ImportedPurchaseDocument,
} from "./archive-matching.ts";
import { ArchiveImportInputSchema } from "./archive-records.ts";

const record: ArchiveRecordFacts = {
  supplierCode: "S1",
  kind: "invoice",
  invoiceDate: "2024-03-10",
  invoiceTotalIncl: 1000,
};
const document: ImportedPurchaseDocument = {
  source: "onyx_export",
  supplierCode: "S1",
  docType: "purchase_invoice",
  docDate: "2024-03-10",
  totalIncl: 1000,
};

// Both edges are included: 7 March is three days before the invoice and 24 April is 45 days after
// it, while one day further on either side fails. Totals may differ by 1.00, so 999 and 1001 fit
// but 998.99 doesn't.
test.each<[Partial<ImportedPurchaseDocument>, boolean]>([
  [{ docDate: "2024-03-07", totalIncl: 999 }, true],
  [{ docDate: "2024-04-24", totalIncl: 1001 }, true],
  [{ docDate: "2024-03-06" }, false],
  [{ docDate: "2024-04-25" }, false],
  [{ totalIncl: 998.99 }, false],
  [{ docType: "return" }, false],
  [{ source: "manual" }, false],
  [{ supplierCode: "S2" }, false],
])("a document with %j can be the record's: %s", (change, matches) => {
  expect(archiveDocumentMatches(record, { ...document, ...change })).toBe(matches);
});

test("a credit note is a return; a record without a total is nothing yet", () => {
  expect(archiveDocumentMatches({ ...record, kind: "credit_note" }, { ...document, docType: "return" })).toBe(
    true,
  );
  expect(archiveDocumentMatches({ ...record, invoiceTotalIncl: null }, document)).toBe(false);
});

// The base facts have one candidate claimed by one record. Without a candidate, `asOf` decides:
// imports that reach the invoice's own day make it "not_found", while imports ending a day
// earlier, or none, make it "not_imported_yet".
test.each<[Partial<ArchiveMatchFacts>, string]>([
  [{}, "in_onyx"],
  [{ claimCount: 2 }, "several"],
  [{ candidateCount: 2, claimCount: 0 }, "several"],
  [{ candidateCount: 0, claimCount: 0 }, "not_found"],
  [{ candidateCount: 0, claimCount: 0, asOf: "2024-03-09" }, "not_imported_yet"],
  [{ candidateCount: 0, claimCount: 0, asOf: null }, "not_imported_yet"],
  [{ invoiceDate: null }, "unreadable"],
])("a record with %j is %s", (change, outcome) => {
  const facts = { ...record, asOf: "2024-03-10", candidateCount: 1, claimCount: 1 };
  expect(classifyArchiveMatch({ ...facts, ...change })).toBe(outcome);
});

test("an import can't bring more files than the chat had", () => {
  const file = { contentType: "image/png", bytes: 1, key: "k", sha256: "0a".repeat(32), sentAt: null };
  const accepts = (filesFound: number, files: object[]) =>
    ArchiveImportInputSchema.safeParse({ id: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10", filesFound, files })
      .success;
  // Two files found with none sent is valid, since the archive may already hold them all.
  expect([accepts(1, [file]), accepts(2, []), accepts(1, [file, file])]).toEqual([true, true, false]);
  // Hashes must be in lower case, so one file can't appear under two spellings.
  expect(accepts(1, [{ ...file, sha256: "0A".repeat(32) }])).toBe(false);
});
