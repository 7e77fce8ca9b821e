import { halalasToNumber } from "../../foundation/money.ts";
import { memberOf } from "../../member-of.ts";
import { exactHalalas } from "./plain-decimal.ts";
import {
  ERP_DOCUMENT_KINDS,
  type ErpDocument,
  type ErpDocumentKind,
  type NumberedLine,
  type StatementRow,
  SUPPLIER_STATEMENT_OUTCOMES,
  type SupplierStatementComparison,
  type SupplierStatementOutcome,
} from "./statement-outcomes.ts";
import { type Movement, pairRows } from "./statement-pairing.ts";
import { type SupplierStatementReading } from "./statement-reading.ts";

/** For each kind of document the last day through which the ERP's are imported. */
export type ImportedThrough = Readonly<Partial<Record<ErpDocumentKind, string | null>>>;

export type StatementInput = Pick<
  SupplierStatementReading,
  "periodFrom" | "periodTo" | "closing" | "closingSide"
> & {
  lines: readonly NumberedLine[];
  /** The supplier's documents in the ERP. */
  documents: readonly ErpDocument[];
  importedThrough: ImportedThrough;
  /** Negative when the firm owes the supplier. */
  onyxBalance: { closing: number; asOf: string } | null;
};

/**
 * Compares a supplier's statement with the ERP: which document each line is, and which documents of the period the
 * statement lacks. Pass the documents from a week before the period to 45 days after it, since the ERP may date them
 * otherwise, and the balance of the period's last day, since a later one isn't compared. Amounts from the ERP must be
 * money: one with more than two decimals throws and names its document.
 */
export function compareSupplierStatement(input: StatementInput): SupplierStatementComparison {
  const lineRows = input.lines.map((line): StatementRow => ({
    outcome: firstOutcome(line, input.importedThrough),
    line,
    onyx: null,
  }));
  const documentRows = input.documents.map((onyx): StatementRow => ({
    outcome: "onyx_only",
    line: null,
    onyx,
  }));
  pairRows(lineRows, documentRows, ({ line, onyx }) => (line ? movementOf(line) : onyx));

  const rows = [...lineRows, ...documentRows.filter((row) => isLeftOver(row, input))];
  const counts = Object.fromEntries(
    SUPPLIER_STATEMENT_OUTCOMES.map((outcome) => [
      outcome,
      rows.filter((row) => row.outcome === outcome).length,
    ]),
  ) as SupplierStatementComparison["counts"];
  return { rows, counts, balance: compareBalances(input) };
}

const isErpKind = memberOf(ERP_DOCUMENT_KINDS);

/** What a line is compared by; null for a line that can't be any document. */
function movementOf({ kind, date, debit, credit }: NumberedLine): Movement | null {
  // A line with both a debit and a credit has no amount of its own.
  const amount = debit ? (credit ? null : debit) : (credit ?? debit);
  return isErpKind(kind) && date !== null && amount !== null ? { kind, date, amount } : null;
}

function firstOutcome(line: NumberedLine, importedThrough: ImportedThrough): SupplierStatementOutcome {
  if (line.kind === "opening") return "opening";
  const movement = movementOf(line);
  if (!movement) return "needs_review";
  const lastDay = importedThrough[movement.kind];
  return lastDay && movement.date <= lastDay ? "statement_only" : "not_imported_yet";
}

/**
 * Whether a document belongs to the statement's period and wasn't paired with a line; false where the period isn't
 * fully known.
 */
function isLeftOver({ outcome, onyx }: StatementRow, { periodFrom, periodTo }: StatementInput): boolean {
  if (outcome === "matched" || outcome === "amount_differs" || !periodFrom || !periodTo) return false;
  return periodFrom <= onyx!.date && onyx!.date <= periodTo;
}

function compareBalances({
  closing,
  closingSide,
  periodTo,
  onyxBalance,
}: StatementInput): SupplierStatementComparison["balance"] {
  const statement = signedClosing(closing, closingSide);
  if (!periodTo || !onyxBalance || onyxBalance.asOf > periodTo) {
    return { statement, onyx: null, asOf: null, difference: null };
  }
  const { closing: onyx, asOf } = onyxBalance;
  const difference =
    statement === null ? null : halalasToNumber(exactHalalas(statement) - exactHalalas(onyx));
  return { statement, onyx, asOf, difference };
}

/** The closing balance as the ERP writes it: negative when the firm owes the supplier. */
function signedClosing(
  closing: StatementInput["closing"],
  side: StatementInput["closingSide"],
): number | null {
  if (closing === 0) return 0;
  if (closing === null || side === null) return null;
  return side === "owed_to_supplier" ? -Math.abs(closing) : Math.abs(closing);
}
