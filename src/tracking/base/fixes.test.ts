import { type LocationFix } from "../../device/location";
import { eligibleTripFixes, heartbeatTime, safetyFixFromLocation, type TripFix } from "./fixes";
import { newTrackingGrant, parseGrant } from "./grant";

const NOW = Date.parse("2026-03-02T09:00:00Z");
const SECOND = 1000;
const HOUR = 3_600_000;

/** A position from `secondsAgo`, that many metres to the north. */
const fix = (secondsAgo: number, metres = 0, accuracyMeters: number | null = 5): TripFix => ({
  recordedAt: NOW - secondsAgo * SECOND,
  lat: 24.7 + metres / 111_195,
  lng: 46.7,
  accuracyMeters,
});

const grant = { last: fix(100), optedInAt: NOW - HOUR, expiresAt: NOW + HOUR };

describe("positions of a trip", () => {
  test.each([
    { name: "too soon and too near", fixes: [fix(70, 150)], kept: [] },
    { name: "far enough", fixes: [fix(70, 250)], kept: [70] },
    { name: "late enough, in the order of time", fixes: [fix(0), fix(40), fix(39)], kept: [40] },
    { name: "the same moment", fixes: [fix(100, 900)], kept: [] },
    { name: "the future and the time before the grant", last: null, fixes: [fix(-1), fix(3601)], kept: [] },
    {
      name: "no place on earth",
      fixes: [
        { ...fix(0), lat: NaN },
        { ...fix(0), lng: 181 },
      ],
      kept: [],
    },
  ])("$name: $kept", ({ last = grant.last, fixes, kept }) => {
    const found = eligibleTripFixes({ ...grant, last }, fixes, NOW);
    expect(found.map(({ recordedAt }) => (NOW - recordedAt) / SECOND)).toEqual(kept);
  });

  test("any accuracy will do, and one that makes no sense is unknown", () => {
    const fixes = [fix(30, 0, 400), fix(20, 300, -1)];
    const kept = eligibleTripFixes({ ...grant, last: null }, fixes, NOW);
    expect(kept.map(({ accuracyMeters }) => accuracyMeters)).toEqual([400, null]);
  });

  test("a position kept before the clock was set back holds nothing up, an expired grant everything", () => {
    const early = { ...grant, last: fix(-HOUR / SECOND) };
    expect(eligibleTripFixes(early, [fix(1)], NOW)).toHaveLength(1);
    expect(eligibleTripFixes({ ...early, expiresAt: NOW }, [fix(1)], NOW)).toEqual([]);
  });
});

const location = (secondsAgo: number, accuracy: number | null, speedAccuracy?: number): LocationFix => ({
  timestamp: NOW - secondsAgo * SECOND,
  coords: {
    latitude: 24.7,
    longitude: 46.7,
    accuracy,
    altitude: null,
    speed: 12,
    heading: 90,
    ...(speedAccuracy !== undefined && { speedAccuracy }),
  },
});

test("the newest precise fix of the last minute shows that tracking lives", () => {
  const fixes = [location(30, 25), location(40, 3), location(10, 26), location(5, null), location(-1, 3)];
  expect(heartbeatTime(fixes, 0, NOW)).toBe(NOW - 30 * SECOND);
  expect(heartbeatTime(fixes, NOW - 29 * SECOND, NOW)).toBeNull();
  expect(heartbeatTime([location(60, 5)], 0, NOW)).toBeNull();
});

test("the speed's accuracy goes along only when it is one", () => {
  expect(safetyFixFromLocation(location(0, 5, 0.4))).toMatchObject({ speedMps: 12, speedAccuracyMps: 0.4 });
  expect(safetyFixFromLocation(location(0, 5, -1))).not.toHaveProperty("speedAccuracyMps");
});

test("a trip can be shared from its start for fourteen hours", () => {
  const trip = {
    id: "t",
    date: "2026-03-02",
    status: "in_progress",
    publishedAt: "2026-03-01T09:00Z",
  } as const;
  const start = (startedAgo: number) =>
    newTrackingGrant("driver", { ...trip, startedAt: new Date(NOW - startedAgo).toISOString() }, NOW);
  expect(start(14 * HOUR - 1)).toMatchObject({ expiresAt: NOW + 1, last: null });
  expect(start(14 * HOUR)).toBeNull();
  expect(start(-1)).toBeNull();
  expect(newTrackingGrant("driver", { ...trip, startedAt: null }, NOW)).toBeNull();
  expect(parseGrant(JSON.stringify(start(0)))).toEqual(start(0));
  expect(parseGrant('{"subject":"driver"}')).toBeNull();
});
