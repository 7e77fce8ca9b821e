/*
 * Checks when an item is held back from buying and that the list's counts are complete. Each row
 * changes a few fields of one shared item and passes the result to `stopBuyReason`.
 */
import { complaints } from "../testing/complaints.ts";
import { stopBuyReason, type StopBuyInput, StopBuyListSchema } from "./stop-buy.ts";

/**
 * Sits exactly on the limit: 120 / 10 gives 12 months, and only cover above 12 is held back.
 */
const item: StopBuyInput = {
  stopped: false,
  monthly: 10,
  tooNew: false,
  method: "clean",
  available: 120,
  coverLimit: 12,
};

// At 0.011 a month, 0.132 is also 12 months, which rounding to six decimals keeps from counting as
// more.
test.each<[Partial<StopBuyInput>, string | null]>([
  [{}, null],
  [{ available: 121 }, "over_cover"],
  [{ available: 0.132, monthly: 0.011 }, null],
  [{ stopped: true, available: 0 }, "stopped"],
  [{ monthly: 0 }, "no_demand"],
  [{ monthly: 0, tooNew: true }, null],
  [{ monthly: 0, regularMonthly: 3 }, null],
  [{ monthly: 0, regularMonthly: 3, method: "avg3" }, "no_demand"],
])("an item with %j is held back for the reason %j", (change, reason) => {
  expect(stopBuyReason({ ...item, ...change })).toBe(reason);
});

test("a list counts every reason", () => {
  const list = {
    runAvailable: true,
    coverLimit: 12,
    counts: { stopped: 0, no_demand: 0, over_cover: 0 },
    minimumBuys: 0,
    totalValueAtCost: 0,
    total: 0,
    items: [],
  };
  expect(complaints(StopBuyListSchema, list)).toEqual([]);
  // A record keyed by an enum needs every key, so a missing `over_cover` is one complaint.
  expect(complaints(StopBuyListSchema, { ...list, counts: { stopped: 0, no_demand: 0 } })).toHaveLength(1);
});
