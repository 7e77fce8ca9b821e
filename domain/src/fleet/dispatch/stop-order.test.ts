/*
 * Checks when a given road order is used, when straight lines replace it, and where stops without
 * a pin end up.
 */
import { planStopOrder } from "./stop-order.ts";

const depot = { lat: 24.7, lng: 46.6 };
const far = { key: "far", pin: { lat: 24.7, lng: 46.9 } };
const near = { key: "near", pin: { lat: 24.7, lng: 46.7 } };
const lost = { key: "lost", pin: null };

test("the order by road holds for the stops with a pin; the others come last and are loaded first", () => {
  expect(planStopOrder(depot, [lost, near, far], ["far", "near"])).toEqual({
    order: ["far", "near", "lost"],
    loading: ["lost", "near", "far"],
    source: "google",
  });
});

// The pin's own id must not overwrite the stop's key, which is what the order has to return.
test("a place of the address book keeps its own id out of the order", () => {
  const stops = [far, near].map(({ key, pin }) => ({ key, pin: { id: `loc-${key}`, ...pin } }));
  expect(planStopOrder(depot, stops).order).toEqual(["near", "far"]);
});

// "far, far" has the right length, so only counting distinct keys reveals that "near" is absent.
test.each([
  ["none", null],
  ["an empty one", []],
  ["one that leaves out a stop", ["far"]],
  ["one that repeats a stop", ["far", "far"]],
  ["one that names a stop without a pin", ["far", "lost"]],
])("without a usable order by road (%s) straight lines decide", (_, byRoad) => {
  const { order, source } = planStopOrder(depot, [lost, far, near], byRoad);
  expect([order, source]).toEqual([["near", "far", "lost"], "straight_line"]);
});
