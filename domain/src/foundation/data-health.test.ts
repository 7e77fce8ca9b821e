import { complaints } from "../testing/complaints.ts";
import { DATA_COVERAGE_KEYS, DataHealthSchema } from "./data-health.ts";

const share = { numerator: 1, denominator: 2, ratio: 0.5, reason: null };
const health = {
  generatedAt: "2026-03-01T06:30Z",
  scope: "company",
  timezone: "Asia/Riyadh",
  trustScore: null,
  datasets: [],
  months: Array.from({ length: 24 }, () => ({ month: "2026-01", present: true, partial: false })),
  coverage: Object.fromEntries(DATA_COVERAGE_KEYS.map((key) => [key, share])),
  costMissing: 0,
  locations: [],
  stock: { rows: 0, source: "missing" },
  unlocks: [
    {
      insight: "movement",
      status: "available",
      exports: ["item_movement", "stock_balance"],
      importType: null,
    },
  ],
  checks: [],
};

test("a health report covers two years and every kind of coverage", () => {
  expect(complaints(DataHealthSchema, health)).toEqual([]);
  expect(complaints(DataHealthSchema, { ...health, months: health.months.slice(1) })).toHaveLength(1);
  const { glClassified: _, ...incomplete } = health.coverage;
  expect(complaints(DataHealthSchema, { ...health, coverage: incomplete })).toHaveLength(1);
  expect(
    complaints(DataHealthSchema, { ...health, coverage: { ...health.coverage, other: share } }),
  ).toHaveLength(1);
});
