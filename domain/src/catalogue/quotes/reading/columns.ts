import { normalizeArabic, normalizeDigits } from "../../../foundation/text.ts";
import { foldLetters } from "../names/prepare-text.ts";

const COLUMN_WORDS = {
  serial: [
    ...["م", "ت", "رقم", "الرقم", "مسلسل", "تسلسل", "no", "sn", "s n", "sr", "ser"],
    ...["كود", "الكود", "رمز", "الرمز", "code", "sku"],
  ],
  item: [
    ...["الصنف", "صنف", "الاصناف", "اسم الصنف", "البيان", "بيان", "الوصف", "وصف", "الماده", "المواد"],
    ...["اسم الماده", "البند", "item", "items", "description", "product", "material"],
    ...["المنتج", "particulars"],
  ],
  detail: [
    ...["المقاس", "مقاس", "القياس", "قياس", "الحجم", "النوع", "نوع", "اللون", "لون", "الماركه", "ماركه"],
    ...["المواصفات", "size", "type", "colour", "color", "brand", "specification"],
  ],
  unit: ["الوحده", "وحده", "unit", "units", "uom"],
  qty: ["الكميه", "كميه", "الكميات", "كميات", "العدد", "عدد", "qty", "quantity", "quantities"],
  notes: ["ملاحظات", "ملاحظه", "الملاحظات", "notes", "note", "remarks"],
  price: ["السعر", "سعر", "price", "rate"],
  total: [
    ...["الاجمالي", "اجمالي", "المجموع", "المبلغ", "القيمه", "الضريبه", "ضريبه"],
    ...["total", "subtotal", "amount", "vat"],
  ],
} as const;
export type Column = keyof typeof COLUMN_WORDS | "other";

/** «الكميه» and others, over a column or in front of a number. */
export const QUANTITY_WORDS: readonly string[] = COLUMN_WORDS.qty;
export const UNIT_WORDS: readonly string[] = COLUMN_WORDS.unit;
export const PRICE_WORDS: readonly string[] = COLUMN_WORDS.price;

const COLUMNS: ReadonlyMap<string, Column> = new Map(
  (Object.keys(COLUMN_WORDS) as (keyof typeof COLUMN_WORDS)[]).flatMap((column) =>
    COLUMN_WORDS[column].map((word) => [word, column] as const),
  ),
);

export function columnOf(cell: string): Column | undefined {
  if (cell === "#") return "serial";
  const normal = normalizeArabic(foldLetters(cell));
  const columns = [normal, ...normal.split(" ")].flatMap((word) => COLUMNS.get(word) ?? []);
  const [first] = columns;
  // A word for price or quantity decides over the others: "Unit price" is a price, and "Total qty" a quantity.
  return columns.find((column) => column === "price") ?? columns.find((column) => column === "qty") ?? first;
}

const isMoney = (column: Column | undefined) => column === "price" || column === "total";

/** The columns that a line of headings names; null for any other line. */
export function headerColumns(cells: readonly string[]): Column[] | null {
  const columns = cells.map(columnOf);
  // Headings hold no digits, except over money, as in «الاجمالي شامل الضريبة 15%».
  if (cells.some((cell, at) => !isMoney(columns[at]) && /\d/.test(normalizeDigits(cell)))) return null;
  if (columns.filter(Boolean).length < 2) return null;
  // Columns without a heading behind the quantity are quantities, too, since they tell its parts and their sum.
  let lastNamed: Column | undefined;
  return columns.map((column, at) => {
    lastNamed = column ?? lastNamed;
    const unnamed = lastNamed === "qty" ? "qty" : "notes";
    return column ?? (cells[at] === "" ? unnamed : "other");
  });
}
