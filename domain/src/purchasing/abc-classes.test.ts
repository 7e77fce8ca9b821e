/*
 * Checks how items are ranked by sales value and put into classes A to D.
 */
import { abcClasses } from "./abc-classes.ts";

test("items are classed by sales value, the largest first", () => {
  const rows = [
    { itemCode: "7", salesQty12: 0, price: 900 },
    { itemCode: "300", salesQty12: 4, price: 1 },
    { itemCode: "40", salesQty12: 3 },
    { itemCode: "20", salesQty12: 15, price: 1 },
    { itemCode: "100", salesQty12: 81, price: 1 },
    { itemCode: "8", salesQty12: -5, price: 10 },
  ];
  // Of a total of 100, 81 comes before "20" and 96 before "300". "40" sold but has no price; "7"
  // and "8" have no sales above zero.
  expect([...abcClasses(rows)]).toEqual([
    ["100", "A"],
    ["20", "B"],
    ["300", "C"],
    ["40", "C"],
    ["7", "D"],
    ["8", "D"],
  ]);
});

test("the code decides between items of equal value", () => {
  const rows = ["b", "a", "B", "10", "9"].map((itemCode) => ({ itemCode, salesQty12: 1, price: 1 }));
  expect([...abcClasses(rows)].map(([code]) => code)).toEqual(["10", "9", "B", "a", "b"]);
});
