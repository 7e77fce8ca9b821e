import { prepareRequest } from "../names/prepare-text.ts";
import { quantityOf } from "./table-row.ts";

const numberIn = (cell: string): number | null => {
  const quantity = quantityOf(prepareRequest(cell));
  return quantity && Number(quantity.qty);
};

function isProduct(numbers: readonly number[]): boolean {
  const [total = NaN, price = NaN, qty = NaN] = numbers.toReversed();
  return Math.abs(qty * price - total) < 0.01;
}

/**
 * Whether all rows end in a quantity, a price and their product, apart from those with a single number, such as sums.
 */
export function endInTotals(rows: readonly (readonly string[])[]): boolean {
  const numbers = rows
    .map((cells) => cells.map(numberIn).filter((number) => number !== null))
    .filter(({ length }) => length > 1);
  return numbers.length > 0 && numbers.every(isProduct);
}

/**
 * Empties a row's total, and its price if that is the only other number with decimals: either of two whole ones may be
 * the quantity.
 */
export function withoutTotal(cells: readonly string[]): string[] {
  const [qty, price, total] = cells.flatMap((cell, at) => (numberIn(cell) === null ? [] : [at])).slice(-3);
  if (total === undefined) return [...cells];
  const money = [qty, price].filter((at) => prepareRequest(cells[at!]!).includes("."));
  return cells.map((cell, at) => (at === total || (money.length === 1 && at === money[0]) ? "" : cell));
}
