/*
 * Pins a delivery's clock at the edges of its deadlines. The instants are passed in as `now`, so
 * no result depends on when the tests run, and the variants are spread from one delivery that
 * still awaits its count.
 */
import { answerableLevel, deliveryClock, type ClockedDelivery } from "./delivery-clock.ts";

const arrival: ClockedDelivery = {
  status: "awaiting_check",
  checkDueAt: new Date("2026-03-03T09:00:00Z"),
  checkedAt: null,
};

// Steps last 24 hours: exactly one day late gives 1 + floor(24 / 24) = 2, and a month late stops
// at 3.
test.each([
  ["2026-03-03T08:59:59.999Z", false, 0],
  ["2026-03-03T09:00:00Z", true, 1],
  ["2026-03-04T08:59:59.999Z", true, 1],
  ["2026-03-04T09:00:00Z", true, 2],
  ["2026-03-05T09:00:00Z", true, 3],
  ["2026-04-05T09:00:00Z", true, 3],
])("at %s a count due on the third is late: %s, at level %i", (now, late, level) => {
  expect(deliveryClock(arrival, new Date(now))).toEqual({
    kind: "check",
    dueAt: arrival.checkDueAt,
    late,
    level,
  });
});

test("a claim is due a week after the count; nothing else has a clock", () => {
  const checkedAt = new Date("2026-03-03T10:00:00Z");
  const now = new Date("2026-03-10T10:00:00Z");
  expect(deliveryClock({ ...arrival, status: "short", checkedAt }, now)).toEqual({
    kind: "claim",
    dueAt: now,
    late: true,
    level: 1,
  });
  // Without a count time there is nothing to add the seven days to.
  expect(deliveryClock({ ...arrival, status: "short" }, now)).toBeNull();
  expect(deliveryClock({ ...arrival, status: "settled", checkedAt }, now)).toBeNull();
});

test.each([
  [2, [0, 1, 3], 3],
  [0, [2, 1], 1],
  [3, [0, 1, 2], null],
])("work at level %i with people at %j is answered for at %j", (level, staffed, answering) => {
  expect(answerableLevel(level, staffed)).toBe(answering);
});
