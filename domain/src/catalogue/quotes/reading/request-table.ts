import { withoutDirectionMarks } from "../../../direction-marks.ts";
import { endInTotals, withoutPrices, withoutTotal } from "./table-money.ts";
import {
  areNumbered,
  cellsByHeading,
  cellsByPosition,
  type Column,
  headerColumns,
  rowLines,
  underHeadings,
} from "./table-row.ts";

export interface RequestTables {
  /** Lines of headings. */
  headers: string[];
  /** By the place of each line of a table: what it asks for, as lines of a request. */
  rows: ReadonlyMap<number, () => string[]>;
}

interface Block {
  columns: readonly Column[] | null;
  rows: string[][];
  isNumbered?: boolean;
  hasTotals?: boolean;
}

/** Finds the tables, drawn with "|", in the lines of a request; a heading serves the rows right below it. */
export function readTables(lines: readonly string[]): RequestTables {
  const hasOuterBars = lines.every((line) => !line.includes("|") || cellsOf(line)[0] === "");
  const headers: string[] = [];
  const rows = new Map<number, () => string[]>();
  let block: Block | null = null;
  for (const [at, line] of lines.entries()) {
    if (!line.includes("|")) {
      block = null;
      continue;
    }
    const cells = cellsOf(line).slice(hasOuterBars ? 1 : 0);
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

const cellsOf = (line: string) =>
  withoutDirectionMarks(line)
    .split("|")
    .map((cell) => cell.trim());

function readRow(row: readonly string[], block: Block): string[] {
  const cells = block.columns ? underHeadings(row, block.columns) : row;
  const headed = block.columns && cellsByHeading(cells, block.columns);
  if (headed) return rowLines(headed);
  block.isNumbered ??= block.columns ? block.columns[0] === "serial" : areNumbered(block.rows);
  block.hasTotals ??= !block.columns?.includes("qty") && endInTotals(block.rows);
  const untotalled = block.hasTotals ? withoutTotal(cells) : cells;
  const unpriced = block.columns ? withoutPrices(untotalled, block.columns) : untotalled;
  return rowLines(cellsByPosition(unpriced, block.isNumbered));
}

export interface TableProduct {
  description: string;
  qty: number;
}

/** The items of a text's tables by line, counted from 1. Headings serve every later line, whatever lies between. */
export function quoteTableProducts(text: string): Map<number, TableProduct> {
  const products = new Map<number, TableProduct>();
  let columns: readonly Column[] | null = null;
  for (const [at, line] of withoutDirectionMarks(text).split(/\r?\n/).entries()) {
    if (!line.includes("|")) continue;
    const cells = cellsOf(line.trim().replace(/^\|/, "").replace(/\|$/, ""));
    const header = headerColumns(cells);
    columns = header ?? columns;
    const row = !header && columns && cellsByHeading(cells, columns);
    if (row && row.item && row.qty) products.set(at + 1, { description: row.item, qty: Number(row.qty) });
  }
  return products;
}

export const quoteTableQuantities = (text: string): Map<number, number> =>
  new Map([...quoteTableProducts(text)].map(([line, { qty }]) => [line, qty]));
