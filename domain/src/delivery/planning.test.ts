import { haversineKm, pathKm } from "./geometry.ts";
import { fitsCapacity, loadsOnTrip, needsReplan, suggestStopOrder } from "./planning.ts";

const depot = { lat: 24.7, lng: 46.6 };
const east = (id: string, km: number) => ({ id, lat: 24.7, lng: 46.6 + km / 101 });

test("stops on one road are visited on the way out, those without a pin last", () => {
  const stops = [
    east("far", 20),
    { id: "lost", lat: null },
    east("near", 5),
    east("middle", 10),
    east("end", 30),
  ];
  const suggestion = suggestStopOrder(depot, stops);
  expect(suggestion.order).toEqual(["near", "middle", "far", "end", "lost"]);
  expect(suggestion.unpinned).toEqual(["lost"]);
  expect(suggestion.currentKm).toBeCloseTo(60, 0);
  expect(suggestion.suggestedKm).toBeCloseTo(30, 0);
});

test("without an origin the first stop stays first", () => {
  const stops = [east("middle", 10), east("near", 5), east("far", 20)];
  expect(suggestStopOrder(null, stops).order).toEqual(["middle", "near", "far"]);
});

test("the nearest stop is not always next: a route that crosses itself is untangled", () => {
  const corners = [
    { id: "a", lat: 24.71, lng: 46.6 },
    { id: "b", lat: 24.7, lng: 46.62 },
    { id: "c", lat: 24.72, lng: 46.62 },
    { id: "d", lat: 24.69, lng: 46.6 },
    { id: "e", lat: 24.74, lng: 46.61 },
  ];
  const { order, suggestedKm } = suggestStopOrder(depot, corners);
  const lengths = permutations(corners).map((route) => pathKm(depot, route));
  expect([...order].sort()).toEqual(["a", "b", "c", "d", "e"]);
  expect(suggestedKm).toBeCloseTo(Math.min(...lengths), 6);
  expect(suggestedKm).toBeLessThan(greedyKm(corners) - 0.1);
});

function permutations<T>(list: T[]): T[][] {
  if (list.length === 0) return [[]];
  return list.flatMap((first) =>
    permutations(list.filter((one) => one !== first)).map((rest) => [first, ...rest]),
  );
}

function greedyKm(stops: { lat: number; lng: number }[]) {
  const left = [...stops];
  let here = depot;
  let length = 0;
  while (left.length > 0) {
    left.sort((a, b) => haversineKm(here, a) - haversineKm(here, b));
    length += haversineKm(here, left[0]!);
    here = left.shift()!;
  }
  return length;
}

test("trips with nothing or one place to go to are left as they are", () => {
  expect(suggestStopOrder(depot, [{ id: "lost" }])).toEqual({
    order: ["lost"],
    currentKm: 0,
    suggestedKm: 0,
    unpinned: ["lost"],
  });
  expect(suggestStopOrder(null, [{ id: "lost" }, east("only", 5)]).order).toEqual(["only", "lost"]);
});

test("neither skipped stops nor those planned anew on the same trip count as load", () => {
  const stops = [
    { id: "a", size: 1, status: "failed" },
    { id: "b", size: 2, status: "skipped", replannedFrom: { stopId: "d" } },
    { id: "c", size: 0.5, status: "pending", replannedFrom: { stopId: "a" } },
    { id: "d", size: 3, status: "failed" },
    { size: 0.5 },
  ] as const;
  expect(loadsOnTrip(stops)).toBe(1);
});

test("a stop fits up to the full capacity", () => {
  expect(fitsCapacity(3, 2.5, 0.5)).toBe(true);
  expect(fitsCapacity(0.3, 0.1, 0.2)).toBe(true);
  expect(fitsCapacity(3, 2.5, 1)).toBe(false);
  expect(fitsCapacity(null, 100, 3)).toBe(true);
});

test.each([
  ["pending", "cancelled", true],
  ["delivered", "cancelled", false],
  ["skipped", "in_progress", true],
  ["failed", "completed", true],
  ["pending", "in_progress", false],
] as const)("a %s stop of a trip that is %s: to be planned anew %s", (stop, trip, expected) => {
  expect(needsReplan(stop, trip)).toBe(expected);
});
