import { shouldRecordTripPosition } from "./trip-positions.ts";

const start = { lat: 24.7, lng: 46.7, recordedAt: 1_000_000 };
const metresNorth = (metres: number) => start.lat + metres / 111_195.08;

test.each([
  ["the same time, 5 km away", 0, 5000, false],
  ["an earlier time", -1000, 5000, false],
  ["almost a minute and 199 m", 59_999, 199, false],
  ["a minute", 60_000, 0, true],
  ["200 m", 1000, 200.01, true],
])("after %s", (_what, elapsed, metres, recorded) => {
  const next = { lat: metresNorth(metres), lng: start.lng, recordedAt: start.recordedAt + elapsed };
  expect(shouldRecordTripPosition(start, next)).toBe(recorded);
});

test("the first position is always recorded", () => {
  expect(shouldRecordTripPosition(null, start)).toBe(true);
});
