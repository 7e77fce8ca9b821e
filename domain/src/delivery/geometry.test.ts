import { hasPin, haversineKm, pathKm } from "./geometry.ts";

const riyadh = { lat: 24.7, lng: 46.7 };

test("distances follow the great circle, even to the other side of the earth", () => {
  expect(haversineKm(riyadh, riyadh)).toBe(0);
  expect(haversineKm({ lat: 24, lng: 46 }, { lat: 25, lng: 46 })).toBeCloseTo(111.195, 3);
  for (let lat = -89; lat < 90; lat += 7) {
    expect(haversineKm({ lat, lng: 10 }, { lat: -lat, lng: -170 })).toBeCloseTo(20_015.114, 2);
  }
});

test("a path begins at the origin, or at its first point", () => {
  const jeddah = { lat: 21.5, lng: 39.2 };
  expect(pathKm(null, [riyadh])).toBe(0);
  expect(pathKm(jeddah, [riyadh, jeddah])).toBeCloseTo(2 * haversineKm(riyadh, jeddah), 9);
});

test("only finite numbers make a pin", () => {
  expect(hasPin({ lat: 0, lng: 0 })).toBe(true);
  for (const lat of ["24.7", null, undefined, NaN, Infinity]) expect(hasPin({ lat, lng: 46.7 })).toBe(false);
});
