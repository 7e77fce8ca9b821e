import {
  arrivalTimes,
  farthestIndex,
  isoMinute,
  routeMinutes,
  straightLineLegs,
  workdayStart,
} from "./route-times.ts";
import { parseShortAddress } from "./short-address.ts";

const origin = { lat: 24, lng: 46 };
const tenKmNorth = { lat: 24 + 10 / 111.195, lng: 46 };

test("ten kilometres take 26 minutes, and a place without a way to it none", () => {
  expect(straightLineLegs(origin, [tenKmNorth, origin]).map(Math.round)).toEqual([1560, 1560]);
  expect(straightLineLegs(null, [tenKmNorth])).toEqual([0]);
});

test("the service at a stop delays the next ones", () => {
  const start = workdayStart("2025-03-01");
  expect(start.toISOString()).toBe("2025-03-01T04:00:00.000Z");
  expect(arrivalTimes(start, [1560, 600]).map(isoMinute)).toEqual([
    "2025-03-01T04:26:00.000Z",
    "2025-03-01T04:51:00.000Z",
  ]);
  expect([routeMinutes([1560, 600]), routeMinutes([90]), routeMinutes([])]).toEqual([51, 2, null]);
});

test("half a minute counts as a whole one", () => {
  expect(isoMinute(new Date("2025-03-01T10:00:30Z"))).toBe("2025-03-01T10:01:00.000Z");
  expect(isoMinute(new Date("2025-03-01T10:00:29.999Z"))).toBe("2025-03-01T10:00:00.000Z");
});

test("the first of the farthest points is found", () => {
  expect(farthestIndex(origin, [])).toBe(-1);
  expect(farthestIndex(origin, [origin, tenKmNorth, tenKmNorth])).toBe(1);
});

test.each([
  ["rrrd 2929", "RRRD2929"],
  ["RRRD-٢٩٢٩", "RRRD2929"],
  ["RRRD۲۹۲۹", null],
  ["RRD2929", null],
  [null, null],
])("the short address %s reads as %s", (text, expected) => {
  expect(parseShortAddress(text)).toBe(expected);
});
