import { sum } from "../../../foundation/statistics.ts";
import { normalizeDigits } from "../../../foundation/text.ts";
import { plainNumber, prepareRequest } from "../names/prepare-text.ts";
import { countedUnit, unitAlone, unitOf } from "../names/quote-units.ts";
import { type Asked, countedItem } from "./asked-quantity.ts";
import { type Column } from "./columns.ts";
import { asksCount, asksFor } from "./line.ts";
import { variantParts } from "./variants.ts";
import { startsWithSizeUnit } from "./written-counts.ts";

/** What a row of a table asks for, as texts. */
export interface TableRow {
  qty: string;
  unit: string;
  item: string;
  notes: string[];
}

const isName = (cell: string) => /\p{L}{2}/u.test(cell);

/** What a row asks for by its headings; null where none of them stands over the quantities. */
export function cellsByHeading(row: readonly string[], columns: readonly Column[]): TableRow | null {
  if (!columns.includes("qty")) return null;
  // A row with more cells than headings may begin with a row number that has none.
  const isShifted = row.length > columns.length && rowNumber(row[0]!) !== null;
  const cells = isShifted ? row.slice(1) : row;
  // In a table without a column for units, a cell that holds only a unit is one, whatever its heading.
  const mayBeUnit = !columns.includes("unit");
  const over = cells.map((cell, at) => (mayBeUnit && unitAlone(cell) ? "unit" : (columns[at] ?? "other")));
  const under = (...named: Column[]) => cells.filter((cell, at) => cell !== "" && named.includes(over[at]!));

  const quantities = under("qty").map((cell) => quantityOf(prepareRequest(cell)));
  const isRead = quantities.every((quantity) => quantity !== null);
  const { qty = "", unit = "" } = isRead ? onlyQuantity(quantities) : {};
  // "Item" or «البند» may be the heading of row numbers; then the name is in another column.
  const names = under("item", "detail").some(isName)
    ? under("item").filter(isName)
    : under("item", "other").filter((cell) => /\p{L}/u.test(cell));
  // What a detail tells of a thing is written behind it.
  const item = isRead ? [...names, ...under("detail")] : under("item", "detail", "qty");
  // The quantity is left open where its unit is none that goods are sold by, since 100 feet are not 100 rolls.
  const isOther = under("unit").some((cell) => !unitOf(cell) && startsWithSizeUnit(prepareRequest(cell)));
  return {
    qty: isOther ? "" : qty,
    unit: unit || (under("unit").findLast(unitOf) ?? ""),
    item: item.join(" "),
    notes: under("notes").filter(isName),
  };
}

/** Of several quantities the last must be the sum of the others; else a person tells which is asked for. */
function onlyQuantity(quantities: readonly Quantity[]): Partial<Quantity> {
  const last = quantities.at(-1);
  const others = quantities.slice(0, -1).map(({ qty }) => Number(qty));
  return last && (others.length === 0 || sum(others) === Number(last.qty)) ? last : {};
}

interface Quantity {
  qty: string;
  unit: string;
}

/** «10», «10 حبه» or «حبه 10», as `prepareRequest` leaves it. */
export function quantityOf(prepared: string): Quantity | null {
  const words = prepared.split(" ", 3);
  const at = words.findIndex((word) => plainNumber(word) !== null);
  const [unit = "", ...more] = words.filter((_, other) => other !== at);
  if (at < 0 || more.length > 0 || (unit && !countedUnit(unit))) return null;
  return { qty: words[at]!, unit };
}

const ROW_NUMBER = /^(\d{1,4})[.):-]*$/;

function rowNumber(cell: string): number | null {
  const digits = ROW_NUMBER.exec(normalizeDigits(cell))?.[1];
  return digits === undefined ? null : Number(digits);
}

/** Whether the rows count themselves in their first cell without a gap: two from 1 on, or three. */
export function areNumbered(rows: readonly (readonly string[])[]): boolean {
  const numbers = rows
    .filter((cells) => cells.length > 1)
    .map((cells) => rowNumber(cells[0]!))
    .filter((number) => number !== null);
  const isEnough = numbers.length >= (numbers[0] === 1 ? 2 : 3);
  return isEnough && numbers.every((number, at) => at === 0 || number === numbers[at - 1]! + 1);
}

/** Reads a row by what its cells look like. */
export function cellsByPosition(row: readonly string[], isNumbered: boolean): TableRow {
  const [first = "", ...rest] = row;
  const others = rest.filter(Boolean).map(readCell);
  const startsWithItsNumber =
    rest.length > 0 &&
    rowNumber(first) !== null &&
    !others[0]?.isUnit &&
    (isNumbered || others.some(({ text, quantity }) => quantity || asksFor(text, asksCount)));
  const filled = first && !startsWithItsNumber ? [readCell(first), ...others] : others;
  const chosen = quantityAmong(filled);

  const read: TableRow = { qty: "", unit: "", item: "", notes: [] };
  const sizes: string[] = [];
  for (const [at, { text, quantity, isUnit }] of filled.entries()) {
    if (quantity) {
      if (at === chosen) {
        read.qty = quantity.qty;
        read.unit = quantity.unit || read.unit;
      } else if (at < chosen || chosen < 0) sizes.push(text);
    } else if (isUnit) read.unit ||= text;
    else if (read.item) read.notes.push(text);
    else read.item = text;
  }
  if (read.item) read.item = [read.item, ...sizes].join(" ");
  return read;
}

interface ReadCell {
  text: string;
  quantity: Quantity | null;
  isUnit: boolean;
}

function readCell(text: string): ReadCell {
  const prepared = prepareRequest(text);
  return { text, quantity: quantityOf(prepared), isUnit: unitAlone(prepared) !== null };
}

/** The place of the quantity. Of several numbers the unit tells which it is: the others are sizes and prices. */
function quantityAmong(cells: readonly ReadCell[]): number {
  const withUnit = cells.findIndex(({ quantity }) => quantity?.unit);
  if (withUnit >= 0) return withUnit;
  const numbers = cells.flatMap(({ quantity }, at) => (quantity ? [at] : []));
  const besideUnit = numbers.filter((at) => cells[at - 1]?.isUnit || cells[at + 1]?.isUnit);
  const [only = -1, ...others] = besideUnit.length > 0 ? besideUnit : numbers;
  // Another whole number behind the quantity leaves it open, since «حبه | 5 | 7» may be for two floors.
  const isOneOfMany = /^\d+$/.test(cells[only + 1]?.quantity?.qty ?? "");
  const isPrice = besideUnit.length === 0 && /\.\d\d$/.test(cells[only]?.quantity?.qty ?? "");
  return others.length > 0 || isOneOfMany || isPrice ? -1 : only;
}

/** A line of a request as a table's row tells it. */
export interface RowLine {
  text: string;
  /** What the row's cells say; without it the text is read like any other. */
  asked?: Asked;
}

/** A row as lines of a request: the item, then each colour that its notes list with a quantity. */
export function rowLines({ qty, unit, item, notes }: TableRow, hasQuantities: boolean): RowLine[] {
  const variants = notes.map(variantParts);
  const name = [item, ...notes.filter((_, at) => variants[at]!.length === 0)].filter(Boolean).join(" ");
  const text = [qty, unit, name].filter(Boolean).join(" ");
  const asked = qty || hasQuantities ? countedItem(name, qty ? Number(qty) : null, unitOf(unit)) : undefined;
  return [...(name ? [{ text, asked }] : []), ...variants.flat().map((text) => ({ text }))];
}
