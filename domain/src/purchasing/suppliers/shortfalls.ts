import { halalasToNumber, lineNetHalalas, vatHalalas } from "../../foundation/money.ts";
import { round3 } from "../../foundation/statistics.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { type ShortfallResolution } from "./delivery-rules.ts";
import { plainDecimal } from "./plain-decimal.ts";

export type CountedLine = {
  invoicedQty: number;
  /** Null until the line is counted. */
  receivedQty: number | null;
};

/** How much of a line did not come; 0 before the count, when nothing is known to be missing. */
export const lineShortfall = ({ invoicedQty, receivedQty }: CountedLine) =>
  receivedQty === null ? 0 : round3(Math.max(0, invoicedQty - receivedQty));

export const lineExcess = ({ invoicedQty, receivedQty }: CountedLine) =>
  receivedQty === null ? 0 : round3(Math.max(0, receivedQty - invoicedQty));

/** The status of a delivery once its lines are counted, and again after each short line is resolved. */
export function statusAfterCheck(
  lines: readonly (CountedLine & { resolution: ShortfallResolution | null })[],
): "checked" | "short" | "settled" {
  if (lines.some((line) => line.receivedQty === null)) throw new Error("Every line must be counted");
  const short = lines.filter((line) => lineShortfall(line) > 0);
  if (short.length === 0) return "checked";
  return short.every((line) => line.resolution !== null) ? "settled" : "short";
}

export type CreditedLine = CountedLine & {
  lineNo: number;
  resolution: ShortfallResolution | null;
  /** For a credit note, its number as someone typed it. */
  resolutionRef: string | null;
  resolvedAt: string | null;
  unitPrice?: number | null;
};

export type SupplierCredit = {
  creditNote: string;
  /** When the last of its lines was resolved. */
  resolvedAt: Date;
  /** The amount that the ERP's return should show, with VAT; null when one of its lines has no price. */
  expected: number | null;
};

/** The credit notes behind a delivery's short lines, with the amount that the ERP's return should show. */
export function groupSupplierCredits(lines: readonly CreditedLine[]): SupplierCredit[] {
  const credits = new Map<string, { creditNote: string; resolvedAt: Date; net: bigint | null }>();
  for (const line of [...lines].sort((a, b) => a.lineNo - b.lineNo)) {
    const creditNote = line.resolutionRef?.trim();
    const shortfall = lineShortfall(line);
    if (line.resolution !== "credit_note" || !creditNote || !line.resolvedAt || shortfall === 0) continue;

    const key = normalizeDigits(creditNote).toLowerCase();
    const resolvedAt = new Date(line.resolvedAt);
    const credit = credits.get(key) ?? { creditNote, resolvedAt, net: 0n };
    if (resolvedAt > credit.resolvedAt) credit.resolvedAt = resolvedAt;
    const net = netOf(shortfall, line.unitPrice);
    credit.net = credit.net === null || net === null ? null : credit.net + net;
    credits.set(key, credit);
  }
  return [...credits.values()].map(({ creditNote, resolvedAt, net }) => ({
    creditNote,
    resolvedAt,
    expected: net === null ? null : halalasToNumber(net + vatHalalas(net)),
  }));
}

function netOf(quantity: number, unitPrice: number | null | undefined): bigint | null {
  if (unitPrice == null) return null;
  return lineNetHalalas({ qty: plainDecimal(quantity), unitPrice: plainDecimal(unitPrice) }).net;
}
