import { DAY_MS } from "./days.ts";
import { SUPPLIER_DELIVERY_RULES } from "./delivery-rules.ts";
import { exactHalalas } from "./plain-decimal.ts";
import {
  type ErpDocument,
  type ErpDocumentKind,
  type StatementRow,
  type SupplierStatementOutcome,
} from "./statement-outcomes.ts";

/** What a line and a document are compared by. */
export type Movement = Pick<ErpDocument, "kind" | "date" | "amount">;

/** Rows with the same kind, date and amount: nothing tells them apart, so they are paired together or not at all. */
type Group = { kind: ErpDocumentKind; day: number; halalas: bigint; rows: StatementRow[] };

type Pair = { lines: Group; documents: Group; amountGap: bigint; dayGap: number };

/** How many days before and after a statement's line the ERP may date its document. */
const DAY_WINDOWS: Readonly<Record<ErpDocumentKind, { before: number; after: number }>> = {
  invoice: { before: 3, after: 45 },
  return: { before: 3, after: 45 },
  payment: { before: 7, after: 7 },
};
const TOLERANCE = exactHalalas(SUPPLIER_DELIVERY_RULES.invoiceToleranceSar);

/**
 * Finds the document that each line is about and writes the outcomes into the rows of both. A wrong pair would hide a
 * bill, so whatever is ambiguous becomes "several".
 */
export function pairRows(
  lineRows: readonly StatementRow[],
  documentRows: readonly StatementRow[],
  movementOf: (row: StatementRow) => Movement | null,
): void {
  const { close, differing, ambiguous } = candidatePairs(
    groupRows(lineRows, movementOf),
    groupRows(documentRows, movementOf),
  );
  for (const pairs of byDistance(close)) settle(pairs, "matched");
  settle(differing, "amount_differs");
  settle(ambiguous, "several");

  // A document that fits a line whose day isn't imported yet needs a review, since it may turn out to be the line's.
  for (const { lines, documents } of close) {
    if (lines.rows[0]!.outcome !== "not_imported_yet") continue;
    for (const row of documents.rows) if (row.outcome === "onyx_only") row.outcome = "needs_review";
  }
}

function groupRows(
  rows: readonly StatementRow[],
  movementOf: (row: StatementRow) => Movement | null,
): Group[] {
  const groups = new Map<string, Group>();
  for (const row of rows) {
    const movement = movementOf(row);
    if (!movement) continue;
    const { kind, date, amount } = movement;
    const halalas = halalasOf(row, amount);
    const key = `${kind} ${date} ${halalas}`;
    const group = groups.get(key);
    if (group) group.rows.push(row);
    else groups.set(key, { kind, day: Date.parse(date) / DAY_MS, halalas, rows: [row] });
  }
  return [...groups.values()];
}

function halalasOf({ line, onyx }: StatementRow, amount: number): bigint {
  try {
    return exactHalalas(Math.abs(amount));
  } catch (cause) {
    const row = onyx ? `The ERP's ${onyx.kind} ${onyx.docNumber}` : `The statement's line ${line?.lineNo}`;
    throw new Error(`${row}: ${(cause as Error).message}`, { cause });
  }
}

function candidatePairs(lineGroups: readonly Group[], documentGroups: readonly Group[]) {
  const close: Pair[] = [];
  const differing: Pair[] = [];
  const ambiguous: Pair[] = [];
  for (const lines of lineGroups) {
    const pairs = documentGroups
      .filter((documents) => inWindow(lines, documents))
      .map((documents) => pairOf(lines, documents));
    const within = pairs.filter((pair) => pair.amountGap <= TOLERANCE);
    if (within.length > 0) {
      close.push(...within);
      continue;
    }
    const [nearest = []] = byDistance(pairs);
    const oneDocument = nearest.length === 1 && nearest[0]!.documents.rows.length === 1;
    if (!oneDocument) ambiguous.push(...nearest);
    else if (pairs.length === 1) differing.push(...nearest);
  }
  return { close, differing, ambiguous };
}

function inWindow(lines: Group, documents: Group): boolean {
  const { before, after } = DAY_WINDOWS[lines.kind];
  const days = documents.day - lines.day;
  return lines.kind === documents.kind && -before <= days && days <= after;
}

function pairOf(lines: Group, documents: Group): Pair {
  const difference = documents.halalas - lines.halalas;
  return {
    lines,
    documents,
    amountGap: difference < 0n ? -difference : difference,
    dayGap: Math.abs(documents.day - lines.day),
  };
}

/** Groups pairs that are equally far apart in amount and days, the nearest group first. */
function byDistance(pairs: readonly Pair[]): Pair[][] {
  const ranks: Pair[][] = [];
  for (const pair of [...pairs].sort(compareDistance)) {
    const rank = ranks.at(-1);
    if (rank && compareDistance(rank[0]!, pair) === 0) rank.push(pair);
    else ranks.push([pair]);
  }
  return ranks;
}

function compareDistance(a: Pair, b: Pair): number {
  if (a.amountGap !== b.amountGap) return a.amountGap < b.amountGap ? -1 : 1;
  return a.dayGap - b.dayGap;
}

const OPEN: readonly SupplierStatementOutcome[] = ["statement_only", "onyx_only"];

/** Gives the pairs whose line and document are both still open their outcome, or "several" where they compete. */
function settle(pairs: readonly Pair[], outcome: "matched" | "amount_differs" | "several"): void {
  // Close pairs may also use what is "several" already, so that an ambiguity spreads to whatever else could pair with
  // it.
  const open = outcome === "matched" ? [...OPEN, "several"] : OPEN;
  const competing = pairs.filter((pair) => outcomesOf(pair).every((known) => open.includes(known)));
  const uses = new Map<Group, number>();
  for (const group of competing.flatMap(({ lines, documents }) => [lines, documents])) {
    uses.set(group, (uses.get(group) ?? 0) + 1);
  }

  for (const pair of competing) {
    const { lines, documents } = pair;
    const alone = [lines, documents].every((group) => group.rows.length === 1 && uses.get(group) === 1);
    const result = alone && !outcomesOf(pair).includes("several") ? outcome : "several";
    for (const row of [...lines.rows, ...documents.rows]) row.outcome = result;
    if (result !== "several") lines.rows[0]!.onyx = documents.rows[0]!.onyx;
  }
}

const outcomesOf = ({ lines, documents }: Pair) => [lines.rows[0]!.outcome, documents.rows[0]!.outcome];
