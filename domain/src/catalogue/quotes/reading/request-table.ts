import { withoutDirectionMarks } from "../../../direction-marks.ts";
import { type Column, headerColumns } from "./columns.ts";
import { isAside } from "./order-fields.ts";
import { endInTotals, withoutTotal } from "./table-money.ts";
import { areNumbered, cellsByHeading, cellsByPosition, type RowLine, rowLines } from "./table-row.ts";

export interface RequestTables {
  /** Lines of headings. */
  headers: string[];
  /** For the place of each line of a table, a function that reads what the row asks for. */
  rows: ReadonlyMap<number, () => RowLine[]>;
}

interface Block {
  columns: readonly Column[] | null;
  rows: string[][];
  isNumbered?: boolean;
  hasTotals?: boolean;
}

/** A spreadsheet puts a cell of several lines in quotation marks. */
const CELL_OF_LINES = /(?<=^|\t)"((?:[^"]|"")*)"(?=\t|\r?$)/gm;

/** The lines of a text. A table's row stands whole in its first line, and the others that it took are empty. */
export function linesOf(text: string): string[] {
  if (!text.includes("\t")) return text.split(/\r?\n/);
  const joined = text.replace(CELL_OF_LINES, (cell, lines: string) =>
    cell.includes("\n") ? lines.replaceAll('""', '"').replace(/\r?\n/g, "\v") : cell,
  );
  return joined.split(/\r?\n/).flatMap((line) => {
    const [, ...more] = line.split("\v");
    return [line.replaceAll("\v", " "), ...more.map(() => "")];
  });
}

/** Finds the tables, drawn with "|" or copied from a spreadsheet; a heading serves the rows below it. */
export function readTables(lines: readonly string[]): RequestTables {
  const hasOuterBars = lines.every((line) => !line.includes("|") || cellsOf(line)[0] === "");
  const headers: string[] = [];
  const rows = new Map<number, () => RowLine[]>();
  let block: Block | null = null;
  for (const [at, line] of lines.entries()) {
    if (line.trim() === "") continue;
    if (!hasCells(line)) {
      block = null;
      continue;
    }
    const cells = cellsOf(line).slice(hasOuterBars && line.includes("|") ? 1 : 0);
    const columns = headerColumns(cells);
    if (columns) {
      headers.push(line.trim());
      rows.set(at, () => []);
      block = { columns, rows: [] };
      continue;
    }
    const current: Block = (block ??= { columns: null, rows: [] });
    const row = cells.map((cell) => (/^[-:=\s]*$/.test(cell) ? "" : cell));
    current.rows.push(row);
    rows.set(at, () => readRow(row, current));
  }
  return { headers, rows };
}

/** The indent and list mark of a line: a tab in them parts no cells. */
const BEFORE_FIRST_CELL = /^\s*(?:[^\p{L}\p{N}\s]*(?:\p{Nd}{1,3}[^\p{L}\p{N}\s]+|[^\p{L}\p{N}\s])\s+)?/u;
/** «الوحدة: حبة | الكمية: 6» tells more of the item above. */
const FIELDS = /^[^|:\p{Nd}]+:[^|]*(?:\|[^|:\p{Nd}]+:[^|]*)+$/u;
const hasCells = (line: string) =>
  (line.includes("|") && !FIELDS.test(line)) ||
  (line.includes("\t") && line.replace(BEFORE_FIRST_CELL, "").includes("\t"));

const cellsOf = (line: string) =>
  withoutDirectionMarks(line)
    .split(line.includes("|") ? "|" : "\t")
    .map((cell) => cell.trim());

function readRow(row: readonly string[], block: Block): RowLine[] {
  const text = row.filter(Boolean).join(" ");
  if (isAside(text)) return [{ text }];
  const { columns } = block;
  const headed = columns && cellsByHeading(row, columns);
  if (headed) return rowLines(headed, true);
  // If no heading names the quantity, it may be in any column but the price, for example under «المطلوب».
  const unpriced = row.map((cell, at) => (columns?.[at] === "price" ? "" : cell));
  block.isNumbered ??= areNumbered(block.rows);
  block.hasTotals ??= endInTotals(block.rows);
  return rowLines(
    cellsByPosition(block.hasTotals ? withoutTotal(unpriced) : unpriced, block.isNumbered),
    false,
  );
}

export interface TableProduct {
  description: string;
  qty: number;
}

/** The items of a text's tables by line, counted from 1. Headings serve every later line, whatever lies between. */
export function quoteTableProducts(text: string): Map<number, TableProduct> {
  const products = new Map<number, TableProduct>();
  let columns: readonly Column[] | null = null;
  for (const [at, line] of linesOf(withoutDirectionMarks(text)).entries()) {
    if (!hasCells(line)) continue;
    const cells = cellsOf(line.replace(/^\s*\||\|\s*$/g, ""));
    const header = headerColumns(cells);
    columns = header ?? columns;
    const row = !header && columns && cellsByHeading(cells, columns);
    if (row && row.qty && row.item) products.set(at + 1, { description: row.item, qty: Number(row.qty) });
  }
  return products;
}

export const quoteTableQuantities = (text: string): Map<number, number> =>
  new Map([...quoteTableProducts(text)].map(([line, { qty }]) => [line, qty]));
