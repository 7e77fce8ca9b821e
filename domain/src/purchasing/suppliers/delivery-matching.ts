import { riyadhDateOf } from "../../foundation/riyadh-time.ts";
import { daysAround, type DayWindow } from "./days.ts";
import { invoiceDueAt } from "./delivery-clock.ts";
import { SUPPLIER_DELIVERY_RULES } from "./delivery-rules.ts";

const { creditWindowBeforeDays, invoiceToleranceSar, invoiceWindowAfterDays, invoiceWindowBeforeDays } =
  SUPPLIER_DELIVERY_RULES;

/** A purchase invoice or return as the ERP exports it. */
export type ErpPurchaseDocument = {
  supplierCode: string;
  docDate: string;
  /** Above zero for returns, too, since it is compared with the credit that was expected. */
  totalIncl: number;
};

/**
 * Whether the ERP should show the invoice by now. Imports lag behind, so what counts is the last day that they
 * cover (`asOf`), not today. `climbLevel` needs `riyadhMidnight(asOf)` as its `now`, since by the clock it would begin
 * at level 2.
 */
export function purchaseInvoiceIsLate(arrivedAt: Date, asOf: string | null | undefined): boolean {
  return asOf != null && riyadhDateOf(invoiceDueAt(arrivedAt)) < asOf;
}

/** The days on which the ERP's invoice for a delivery may be dated. */
export const purchaseInvoiceWindow = (arrivedAt: Date): DayWindow =>
  daysAround(arrivedAt, invoiceWindowBeforeDays, invoiceWindowAfterDays);

/**
 * The one ERP invoice that can be a delivery's; null when there is none or more than one. Keep each match, leave its
 * invoice out of later calls and ask again as long as that finds more, since several soon fit a load that costs the
 * same each week. An invoice that two deliveries get at once is neither's, since one of theirs is missing from the ERP.
 */
export function matchPurchaseInvoice<Document extends ErpPurchaseDocument>(
  delivery: { supplierCode: string; invoiceTotalIncl: number | null | undefined; arrivedAt: Date },
  invoices: readonly Document[],
): Document | null {
  const { supplierCode, invoiceTotalIncl, arrivedAt } = delivery;
  const candidates = fitting(invoices, supplierCode, invoiceTotalIncl, purchaseInvoiceWindow(arrivedAt));
  return candidates.length === 1 ? candidates[0]! : null;
}

/**
 * For each credit the one ERP return that fits it and no other credit, else null. All open credits must be passed
 * together, since a return that fits two of them belongs to neither. Keep each match and leave its return out of later
 * calls, or the next credit of the same amount gets it as well.
 */
export function matchPurchaseReturns<Document extends ErpPurchaseDocument>(
  credits: readonly { supplierCode: string; expected: number | null | undefined; resolvedAt: Date }[],
  returns: readonly Document[],
): (Document | null)[] {
  const candidates = credits.map(({ supplierCode, expected, resolvedAt }) =>
    fitting(
      returns,
      supplierCode,
      expected,
      daysAround(resolvedAt, creditWindowBeforeDays, invoiceWindowAfterDays),
    ),
  );
  const claims = new Map<Document, number>();
  for (const document of candidates.flat()) claims.set(document, (claims.get(document) ?? 0) + 1);
  return candidates.map(([first, ...others]) =>
    first && others.length === 0 && claims.get(first) === 1 ? first : null,
  );
}

function fitting<Document extends ErpPurchaseDocument>(
  documents: readonly Document[],
  supplierCode: string,
  total: number | null | undefined,
  { from, to }: DayWindow,
): Document[] {
  if (total == null) return [];
  return documents.filter(
    (document) =>
      document.supplierCode === supplierCode &&
      from <= document.docDate &&
      document.docDate <= to &&
      Math.abs(halalas(document.totalIncl) - halalas(total)) <= halalas(invoiceToleranceSar),
  );
}

/** An amount in whole halalas, since as floats 4.4 and 3.4 riyals differ by more than 1. */
const halalas = (amount: number) => Math.round(amount * 100);
