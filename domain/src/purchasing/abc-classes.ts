import { sum } from "../foundation/statistics.ts";
import { PURCHASING_RULES } from "./purchasing-settings.ts";
import { type AbcClass } from "./reorder-policy.ts";

export type ItemSales = {
  itemCode: string;
  /** The quantity sold in the last 12 months. */
  salesQty12: number;
  price?: number | null;
};

/**
 * Classes by sales value, the most valuable item first. An item's class depends on the value of the items before it, so
 * the first one that has a value is in class A, however much of the total it makes up. The result is a map, since an
 * object would sort codes made of digits.
 */
export function abcClasses(rows: readonly ItemSales[]): Map<string, AbcClass> {
  const ranked = rows
    .map(({ itemCode, salesQty12, price }) => ({
      itemCode,
      sold: salesQty12 > 0,
      value: Math.max(0, salesQty12) * Math.max(0, price ?? 0),
    }))
    .sort((a, b) => b.value - a.value || (a.itemCode < b.itemCode ? -1 : 1));
  const total = sum(ranked.map((row) => row.value));

  const classes = new Map<string, AbcClass>();
  let before = 0;
  for (const { itemCode, sold, value } of ranked) {
    classes.set(itemCode, sold ? (value > 0 ? classAfter(before, total) : "C") : "D");
    before += value;
  }
  return classes;
}

function classAfter(before: number, total: number): AbcClass {
  const { A, B } = PURCHASING_RULES.abcShares;
  if (before < A * total) return "A";
  return before < B * total ? "B" : "C";
}
