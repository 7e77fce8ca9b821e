import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { foldLetters, plainNumber, prepareRequest } from "../names/prepare-text.ts";
import { startsWithSizeUnit, unitWord } from "./asked-quantity.ts";
import { asksFor } from "./line.ts";
import { variantParts } from "./variants.ts";

const COLUMN_WORDS = {
  serial: ["م", "ت", "رقم", "الرقم", "مسلسل", "تسلسل", "no", "sn", "s n", "sr", "ser"],
  item: [
    ...["الصنف", "صنف", "الاصناف", "اسم الصنف", "البيان", "بيان", "الوصف", "وصف", "الماده", "المواد"],
    ...["اسم الماده", "البند", "item", "items", "description", "product", "material"],
  ],
  detail: [
    ...["المقاس", "مقاس", "القياس", "قياس", "الحجم", "النوع", "نوع", "اللون", "لون", "الماركه", "ماركه"],
    ...["المواصفات", "size", "type", "colour", "color", "brand", "specification"],
  ],
  unit: ["الوحده", "وحده", "unit", "uom"],
  qty: ["الكميه", "كميه", "العدد", "عدد", "qty", "quantity"],
  notes: ["ملاحظات", "ملاحظه", "الملاحظات", "notes", "note", "remarks"],
  price: ["السعر", "سعر", "price"],
  total: ["الاجمالي", "اجمالي", "المبلغ", "القيمه", "total", "amount"],
} as const;
export type Column = keyof typeof COLUMN_WORDS | "other";

const COLUMNS: ReadonlyMap<string, Column> = new Map(
  (Object.keys(COLUMN_WORDS) as (keyof typeof COLUMN_WORDS)[]).flatMap((column) =>
    COLUMN_WORDS[column].map((word) => [word, column] as const),
  ),
);

function columnOf(cell: string): Column | undefined {
  if (cell === "#") return "serial";
  const normal = normalizeArabic(foldLetters(cell));
  const columns = [normal, ...normal.split(" ")].flatMap((word) => COLUMNS.get(word) ?? []);
  // "Unit price" tells no unit.
  return columns.find((column) => column === "price") ?? columns[0];
}

/** The columns that a line of headings names; null for any other line. */
export function headerColumns(cells: readonly string[]): Column[] | null {
  if (cells.some((cell) => /\d/.test(normalizeDigits(cell)))) return null;
  const columns = cells.map(columnOf);
  return columns.filter(Boolean).length < 2 ? null : columns.map((column) => column ?? "other");
}

/** What a row of a table asks for, as texts. */
export interface TableRow {
  qty: string;
  unit: string;
  item: string;
  notes: string[];
}

/** Null when the row doesn't fit its headings. */
export function cellsByHeading(cells: readonly string[], columns: readonly Column[]): TableRow | null {
  if (cells.length > columns.length || !columns.includes("item") || !columns.includes("qty")) return null;
  const row: TableRow = { qty: "", unit: "", item: "", notes: [] };
  const item: string[] = [];
  for (const [at, cell] of cells.entries()) {
    if (cell === "") continue;
    const column = columns[at]!;
    if (column === "item" || column === "detail") item.push(cell);
    else if (column === "notes") row.notes.push(cell);
    else if (column === "unit" && isUnit(prepareRequest(cell))) row.unit = cell;
    else if (column === "qty") {
      const quantity = quantityOf(prepareRequest(cell));
      if (!quantity) return null;
      takeQuantity(row, quantity);
    }
  }
  return { ...row, item: item.join(" ") };
}

interface Quantity {
  qty: string;
  unit: string;
}

function takeQuantity(row: TableRow, { qty, unit }: Quantity): void {
  row.qty = qty;
  if (unit) row.unit = unit;
}

/** «10», «10 حبه» or «حبه 10», as `prepareRequest` leaves it. */
export function quantityOf(prepared: string): Quantity | null {
  const words = prepared.split(" ", 3);
  const at = words.findIndex((word) => plainNumber(word) !== null);
  const [unit = "", ...more] = words.filter((_, other) => other !== at);
  if (at < 0 || more.length > 0 || (unit && !unitWord(unit))) return null;
  return { qty: words[at]!, unit };
}

const isUnit = (prepared: string) => !prepared.includes(" ") && unitWord(prepared) !== null;

const ROW_NUMBER = /^(\d{1,4})[.):-]*$/;

function rowNumber(cell: string): number | null {
  const digits = ROW_NUMBER.exec(normalizeDigits(cell))?.[1];
  return digits === undefined ? null : Number(digits);
}

/** A row without its number where no heading stands over it, so that each cell comes under its own heading. */
export function underHeadings(row: readonly string[], columns: readonly Column[]): readonly string[] {
  const isNumbered = row.length > columns.length && columns[0] === "item" && rowNumber(row[0]!) !== null;
  return isNumbered ? row.slice(1) : row;
}

/** Whether the rows count themselves in their first cell: three at least, without a gap. */
export function areNumbered(rows: readonly (readonly string[])[]): boolean {
  const numbers = rows
    .filter((cells) => cells.length > 1)
    .map((cells) => rowNumber(cells[0]!))
    .filter((number) => number !== null);
  return numbers.length >= 3 && numbers.every((number, at) => at === 0 || number === numbers[at - 1]! + 1);
}

/** Reads a row that has no headings, or doesn't fit them, by what its cells look like. */
export function cellsByPosition(row: readonly string[], isNumbered: boolean): TableRow {
  const [first = "", ...rest] = row;
  const others = rest.filter(Boolean).map(readCell);
  const startsWithItsNumber =
    rest.length > 0 &&
    rowNumber(first) !== null &&
    (isNumbered || others.some(({ quantity }) => quantity) || others.some(({ text }) => asksWithUnit(text)));
  const filled = first && !startsWithItsNumber ? [readCell(first), ...others] : others;
  const withUnit = filled.findIndex(({ quantity }) => quantity?.unit);
  const chosen = withUnit < 0 ? filled.findLastIndex(({ quantity }) => quantity) : withUnit;

  const read: TableRow = { qty: "", unit: "", item: "", notes: [] };
  const sizes: string[] = [];
  for (const [at, { text, quantity, isUnit }] of filled.entries()) {
    if (quantity) {
      if (at === chosen) takeQuantity(read, quantity);
      else if (at < chosen) sizes.push(text);
    } else if (isUnit) read.unit ||= text;
    else if (read.item) read.notes.push(text);
    else read.item = text;
  }
  if (read.item) read.item = [read.item, ...sizes].join(" ");
  return read;
}

function readCell(text: string) {
  const prepared = prepareRequest(text);
  return { text, quantity: quantityOf(prepared), isUnit: isUnit(prepared) };
}

const asksWithUnit = (text: string) => asksFor(text, ({ qty, unit }) => qty !== null && unit !== null);

/** A row as lines of a request: the item, then each colour that its notes list with a quantity. */
export function rowLines({ qty, unit, item, notes }: TableRow): string[] {
  const variants = notes.map(variantParts);
  const name = [item, ...notes.filter((_, at) => variants[at]!.length === 0)].filter(Boolean).join(" ");
  // 5 of «فولت ميتر» are no 5 volts.
  const count = qty && !unit && startsWithSizeUnit(name) ? `${qty}:` : qty;
  const first = name ? [[count, unit, name].filter(Boolean).join(" ")] : [];
  return [...first, ...variants.flat()];
}
