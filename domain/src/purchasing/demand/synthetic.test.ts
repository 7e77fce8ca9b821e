/*
 * Runs the whole generator and checks what it returns: a seed repeats its data, the coverage fits
 * its schema, and stock, supply gaps and invoices agree month by month.
 */
import { complaints } from "../../testing/complaints.ts";
import { DemandCoverageSchema } from "./profile-records.ts";
import { generateSyntheticDemand } from "./synthetic.ts";

test("a seed stands for one set of data", () => {
  const set = generateSyntheticDemand({ itemsPerCategory: 3 });
  expect(generateSyntheticDemand({ itemsPerCategory: 3, seed: 1 })).toEqual(set);
  expect(generateSyntheticDemand({ itemsPerCategory: 3, seed: 2 }).items).not.toEqual(set.items);
  // With 3 items per category, position 6 is the first item of the third one. The 35 months run
  // from 2024-01 to the running month, 2026-11.
  expect(set.items[6]).toMatchObject({ itemCode: "2010102001", category: "PIPES" });
  expect(set.items[0]!.months).toHaveLength(35);
  expect(complaints(DemandCoverageSchema, set.coverage)).toEqual([]);
});

test("the books hold: nothing is sold that was not there, and customers take what was sold", () => {
  const { items, truth } = generateSyntheticDemand({ end: "2025-04", itemsPerCategory: 20 });
  const wrong = items.flatMap(({ itemCode, months, customerMonths }) => {
    const gap = truth.supplyGaps.find((own) => own.itemCode === itemCode)?.months ?? [];
    let stock = months[0]!.opening!;
    return months.filter(({ month, opening, purchases, sales }) => {
      // Only a January brings a new opening stock, so only there can it be compared with the
      // balance carried over.
      const carried = !month.endsWith("-01") || opening === stock;
      stock = Math.round((stock + purchases - sales) * 1000) / 1000;
      const invoiced = customerMonths.reduce(
        (total, line) => total + (line.month === month ? line.qty : 0),
        0,
      );
      const supplied = !gap.includes(month) || purchases === 0;
      // Each invoice line is rounded by itself, so their sum may miss the sales by a few
      // thousandths.
      return !(carried && supplied && stock >= 0 && Math.abs(invoiced - sales) < 0.01);
    });
  });
  expect(wrong).toEqual([]);
  expect([truth.oneOffs.length, truth.supplyGaps.length].every((planted) => planted > 5)).toBe(true);
});
