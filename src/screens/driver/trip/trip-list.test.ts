import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { listedStops, offersFinish } from "./trip-list";

test("skipped stops stand after those of the round", () => {
  const stops = [stop(3), stop(1, { status: "skipped" }), stop(2, { status: "delivered" })];
  expect(listedStops({ stops }).map(({ sequence }) => sequence)).toEqual([2, 3, 1]);
  expect(stops[0]?.sequence).toBe(3);
});

test.each([
  ["a trip on the road", trip({ status: "in_progress" }), true],
  ["a planned trip that nobody checks", trip(), true],
  ["a planned trip that waits for its loading check", trip({ loadingGate: "awaiting_loader" }), false],
  ["a checked trip that has not left", trip({ loadingGate: "ready" }), false],
  ["a checked trip on the road", trip({ status: "in_progress", loadingGate: "ready" }), true],
  ["a finished trip", trip({ status: "completed" }), false],
])("%s: finishing is offered: %3$s", (_name, one, offered) => {
  expect(offersFinish(one, [])).toBe(offered);
  const held = { stopId: id(1), tripId: one.id, opIds: [], until: 1, kind: "deliver" } as const;
  expect(offersFinish(one, [{ ...held, opIds: [] }])).toBe(false);
});
