import { complaints } from "../testing/complaints.ts";
import { InsightsOverviewSchema, OnyxLimitComparisonSchema } from "./insights-records.ts";

test("the comparison with the ERP counts every reason and no other", () => {
  const counts = { blocked: 0, onyx_only: 1, tarvo_only: 2, level_low: 0, level_high: 3 };
  const comparison = (changed: object) => ({
    withOnyxLevel: 6,
    counts: { ...counts, ...changed },
    items: [],
  });
  expect(complaints(OnyxLimitComparisonSchema, comparison({}))).toEqual([]);
  expect(complaints(OnyxLimitComparisonSchema, comparison({ level_high: undefined }))).toHaveLength(1);
  expect(complaints(OnyxLimitComparisonSchema, comparison({ unknown: 1 }))).toHaveLength(1);
});

test("a reader of two fields is not disturbed by the others", () => {
  const topSellers = [
    { itemCode: "A1", nameAr: "اسمنت", nameEn: null, salesQty3m: 4, salesValue3m: 80, trendPct: null },
  ];
  const reader = InsightsOverviewSchema.pick({ topSellers: true });
  expect(reader.parse({ topSellers, reorder: "malformed" })).toEqual({ topSellers });
});
