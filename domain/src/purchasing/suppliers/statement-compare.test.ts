/*
 * Runs compareSupplierStatement on small statements and checks where each line and document ends
 * up. A case names just the fields that matter: compare fills in the rest, checks the result
 * against its schema and shortens each row to a string, so one expectation covers outcome, pairing
 * and order. The base input is empty but has a full period and late import dates, so a test has to
 * change it to reach the paths for missing imports, an unknown period or balances.
 */
import { complaints } from "../../testing/complaints.ts";
import { compareSupplierStatement, type StatementInput } from "./statement-compare.ts";
import {
  type ErpDocument,
  type NumberedLine,
  SupplierStatementComparisonSchema,
} from "./statement-outcomes.ts";

type LineOf = Partial<NumberedLine>;
/**
 * The ERP id and number come from the position in the list: the second document is id "2" and
 * number "D2".
 */
type DocumentOf = [date: string, amount: number, kind?: ErpDocument["kind"]];

const input: StatementInput = {
  lines: [],
  documents: [],
  importedThrough: { invoice: "2024-06-30", return: "2024-06-30", payment: "2024-06-30" },
  periodFrom: "2024-02-01",
  periodTo: "2024-04-30",
  closing: null,
  closingSide: null,
  onyxBalance: null,
};

/** Each row as "outcome line/document", numbered from 1. */
function compare(lines: LineOf[], documents: DocumentOf[], change: Partial<StatementInput> = {}): string[] {
  // The change is spread last and replaces whole keys: an importedThrough with an invoice date
  // alone leaves returns and payments without one.
  const comparison = compareSupplierStatement({
    ...input,
    lines: lines.map((line, index) => ({
      lineNo: index + 1,
      date: "2024-03-01",
      kind: "invoice",
      reference: null,
      debit: null,
      credit: 1000,
      balance: null,
      ...line,
    })),
    documents: documents.map(([date, amount, kind = "invoice"], index) => ({
      id: String(index + 1),
      kind,
      docNumber: `D${index + 1}`,
      date,
      amount,
    })),
    ...change,
  });
  // The counts are built with a cast, so the schema is what checks their keys at run time.
  expect(complaints(SupplierStatementComparisonSchema, comparison)).toEqual([]);
  return comparison.rows.map(
    ({ outcome, line, onyx }) => `${outcome} ${line?.lineNo ?? "-"}/${onyx?.id ?? "-"}`,
  );
}

test.each<[string, LineOf[], DocumentOf[], string[]]>([
  ["a document within 1 SAR matches", [{}], [["2024-03-05", -1000.5]], ["matched 1/1"]],
  ["a single one further off differs", [{}], [["2024-03-05", 1002]], ["amount_differs 1/1"]],
  [
    "one dated four days before the line is another one",
    [{}],
    [["2024-02-26", 1000]],
    ["statement_only 1/-", "onyx_only -/1"],
  ],
  ["45 days after is near enough for an invoice", [{}], [["2024-04-15", 1000]], ["matched 1/1"]],
  [
    "eight days are too many for a payment",
    [{ kind: "payment" }],
    [["2024-03-09", 1000, "payment"]],
    ["statement_only 1/-", "onyx_only -/1"],
  ],
  [
    "the nearer of two wins, and the other one is missing",
    [{}],
    [
      ["2024-03-06", 1000],
      ["2024-03-01", 1000],
    ],
    ["matched 1/2", "onyx_only -/1"],
  ],
  [
    "twins in the ERP can't be told apart",
    [{}],
    [
      ["2024-03-02", 1000],
      ["2024-03-02", 1000],
    ],
    ["several 1/-", "several -/1", "several -/2"],
  ],
  [
    "nor can twins on the statement",
    [{}, {}],
    [["2024-03-02", 1000]],
    ["several 1/-", "several 2/-", "several -/1"],
  ],
  [
    "an ambiguity reaches what else is close",
    [{}, {}, { credit: 1000.5 }],
    [["2024-03-02", 1000]],
    ["several 1/-", "several 2/-", "several 3/-", "several -/1"],
  ],
  [
    "the nearest of several far ones proves nothing",
    [{}],
    [
      ["2024-03-02", 1010],
      ["2024-03-02", 1020],
      ["2024-03-02", 1030],
    ],
    ["statement_only 1/-", "onyx_only -/1", "onyx_only -/2", "onyx_only -/3"],
  ],
  [
    "a line without one amount, date or kind needs a person",
    [{ debit: 5 }, { date: null }, { kind: "other" }, { credit: null }, { kind: "opening" }],
    [],
    ["needs_review 1/-", "needs_review 2/-", "needs_review 3/-", "needs_review 4/-", "opening 5/-"],
  ],
  ["a debit of nothing is an amount", [{ debit: 0, credit: null }], [["2024-03-01", 0]], ["matched 1/1"]],
])("%s", (_, lines, documents, rows) => {
  // Order counts: lines come first, then the documents left over. A paired document shows up in
  // its line's row alone.
  expect(compare(lines, documents)).toEqual(rows);
});

// The invoices end on 29 February, one day before the line. The document fits by amount and is two
// days early, but a waiting line isn't open for pairing, so the document is set to "needs_review"
// instead of "onyx_only".
test("a line after the last import waits, and so do the documents near it", () => {
  const importedThrough = { invoice: "2024-02-29" };
  expect(compare([{}], [["2024-02-28", 1000]], { importedThrough })).toEqual([
    "not_imported_yet 1/-",
    "needs_review -/1",
  ]);
});

// The unpaired document is dropped from the rows, because its place in the period can't be decided
// with one end unknown.
test("without a full period nothing is missing from the statement", () => {
  expect(compare([], [["2024-03-01", 1000]], { periodFrom: null })).toEqual([]);
});

// Even an empty comparison has a zero for each of the eight outcomes, since the counts are built
// from the list of outcomes and not from the rows.
test("every outcome is counted", () => {
  const { counts } = compareSupplierStatement(input);
  expect(Object.values(counts)).toEqual([0, 0, 0, 0, 0, 0, 0, 0]);
});

// There is no line to pair with, yet it throws: amounts are converted while the documents are
// grouped, before any pairing.
test("an ERP amount that is no money stops the comparison and names its document", () => {
  expect(() => compare([], [["2024-03-01", 0.1 + 0.2]])).toThrow(
    'The ERP\'s invoice D1: "0.30000000000000004" has more than 2 decimals',
  );
});

/**
 * The expected values are the statement's balance, the ERP's, its day and the difference. In the
 * first case 5000 owed to the supplier becomes -5000, and -5000 minus -4999.5 is -0.5. A balance
 * of 1 May is left out because the period ends on 30 April. A closing of 5000 without a side has
 * no known sign, while 0 needs none.
 */
const onyxBalance = { closing: -4999.5, asOf: "2024-04-30" };
test.each<[Partial<StatementInput>, (number | string | null)[]]>([
  [{ closing: 5000, closingSide: "owed_to_supplier", onyxBalance }, [-5000, -4999.5, "2024-04-30", -0.5]],
  [{ closing: -20, closingSide: "owed_by_supplier" }, [20, null, null, null]],
  [{ closing: 0, onyxBalance: { ...onyxBalance, asOf: "2024-05-01" } }, [0, null, null, null]],
  [{ closing: 5000, onyxBalance }, [null, -4999.5, "2024-04-30", null]],
])("the balances of %j compare as %j", (change, balance) => {
  expect(Object.values(compareSupplierStatement({ ...input, ...change }).balance)).toEqual(balance);
});
