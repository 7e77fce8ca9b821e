/*
 * Replays short, even demand whose outcome can be worked out by hand, covering the order of events
 * within a day, goods under way and the fallbacks when nothing is measured.
 */
import { replayPolicy } from "./policy-replay.ts";

const everyDay = (days: number, quantity: number) => new Array<number>(days).fill(quantity);

// Review days are 0, 2 and 4, but a cycle is counted only when the next review day closes it. The
// one begun on day 4 therefore stays out, which leaves 2.
test("an order without lead time is on the shelf before that day's demand", () => {
  const options = { opening: 0, reviewDays: 2, leadTimeDays: 0, target: () => 10 };
  expect(replayPolicy(everyDay(6, 5), options)).toEqual({
    fillRate: 1,
    cycleService: 1,
    averageStock: 2.5,
    cycles: 2,
  });
});

test("goods under way count when ordering, and a shortage marks its whole cycle", () => {
  const options = { opening: 4, reviewDays: 2, leadTimeDays: 3, target: () => 8 };
  // Ordered: 4 on day 0, 4 on day 2, 4 on day 4. The shelf is empty on day 2.
  expect(replayPolicy(everyDay(6, 2), options)).toEqual({
    fillRate: 10 / 12,
    cycleService: 0.5,
    averageStock: (2 + 0 + 0 + 2 + 0 + 2) / 6,
    cycles: 2,
  });
});

// The order of 5 placed on day 0 would arrive on day 9, after the history ends.
test("nothing is measured while warming up, and stock below zero serves nobody", () => {
  const options = { opening: -5, reviewDays: 1, leadTimeDays: 9, target: () => 0 };
  expect(replayPolicy(everyDay(3, 2), { ...options, warmupDays: 3 })).toEqual({
    fillRate: 1,
    cycleService: 1,
    averageStock: 0,
    cycles: 0,
  });
  expect(replayPolicy(everyDay(3, 2), options)).toMatchObject({ fillRate: 0, cycleService: 0, cycles: 2 });
});
