import { createDutyMovement, type DutyFix, type DutyMovementReading } from "./duty-movement.ts";
import { drive, DRIVE_START, type Stretch } from "./testing/drive.ts";

const UNKNOWN: DutyMovementReading = {
  status: "unknown",
  stationarySince: null,
  cadenceSpeedMps: null,
  speedMps: null,
  headingDeg: null,
};
const EVERY_5_S = { sky: "ideal", intervalMs: 5000 } as const;

const read = (fixes: readonly DutyFix[], gapMs = 15_000) => fixes.map(createDutyMovement(gapMs).fix);
const still = (seconds: number) => drive([{ seconds }], EVERY_5_S).fixes;

describe("a truck that stands", () => {
  test.each([
    ["trusted", 0.3, 0],
    ["missing", null, null],
  ])("is parked after 2 min; its zero speed is reported when the speed error is %s", (_, error, speed) => {
    const fixes = still(140).map((fix) => ({ ...fix, speedAccuracyMps: error }));
    const readings = read(fixes);
    const since = fixes[0]!.timestamp;
    const waiting = { ...UNKNOWN, stationarySince: since };
    expect(readings.slice(0, 2)).toEqual([waiting, waiting]);
    expect(readings.slice(2, 24)).toEqual(Array(22).fill({ ...waiting, speedMps: speed }));
    const parked = { ...waiting, status: "parked", cadenceSpeedMps: speed, speedMps: speed };
    expect(readings.slice(24)).toEqual(Array(4).fill(parked));
  });
});

describe("a truck that drives", () => {
  const straight = (kmh: number) => drive([{ seconds: 5, toKmh: kmh }, { seconds: 20 }], EVERY_5_S).fixes;

  test("is seen with the third fix, with the speed and course that the fixes prove", () => {
    const readings = read(straight(36));
    expect(readings.map((reading) => reading?.status)).toEqual([
      "unknown",
      "unknown",
      "moving",
      "moving",
      "moving",
    ]);
    expect(readings[2]).toEqual({
      status: "moving",
      stationarySince: null,
      cadenceSpeedMps: expect.closeTo(10, 6),
      speedMps: expect.closeTo(10, 6),
      headingDeg: expect.closeTo(0, 6),
    });
  });

  test("has no course below 20 km/h", () => {
    expect(read(straight(14.4))[2]).toMatchObject({ status: "moving", headingDeg: null });
  });

  test("is not believed by a speed that the positions deny", () => {
    const fixes = still(140).map((fix) => ({ ...fix, speedMps: 8 }));
    expect(read(fixes).map((reading) => reading?.status)).not.toContain("moving");
  });

  test("is seen by its positions when the receiver names no speed", () => {
    const fixes = straight(36).concat(
      drive([{ seconds: 5, toKmh: 36 }, { seconds: 60 }], EVERY_5_S).fixes.slice(5),
    );
    const readings = read(fixes.map((fix) => ({ ...fix, speedMps: null, speedAccuracyMps: null })));
    expect(readings[5]?.status).toBe("unknown");
    expect(readings[6]).toMatchObject({ status: "moving", speedMps: expect.closeTo(10, 1) });
  });
});

describe("a track", () => {
  test("ignores a fix that is not later than the last", () => {
    const [first, second, third] = still(15);
    const movement = createDutyMovement(15_000);
    movement.fix(first!);
    movement.fix(second!);
    expect(movement.fix(second!)).toBeNull();
    expect(movement.fix(first!)).toBeNull();
    expect(movement.fix(third!)).toEqual({ ...UNKNOWN, stationarySince: first!.timestamp, speedMps: 0 });
  });

  test("ends with a poor fix and with a gap", () => {
    const [first, second, third] = still(15);
    const movement = createDutyMovement();
    movement.fix(first!);
    expect(movement.fix({ ...second!, timestamp: first!.timestamp + 1000, accuracyM: 30 })).toEqual(UNKNOWN);
    expect(movement.fix(second!)).toEqual({ ...UNKNOWN, stationarySince: second!.timestamp });
    expect(movement.fix(third!)).toEqual({ ...UNKNOWN, stationarySince: third!.timestamp });
  });
});

describe("a phone in a truck", () => {
  const shift: Stretch[] = [
    { seconds: 400 },
    { seconds: 20, toKmh: 50 },
    { seconds: 300 },
    { seconds: 10, toKmh: 0 },
    { seconds: 400 },
    { seconds: 10, toKmh: 8 },
    { seconds: 300 },
  ];
  /** The seconds of the shift in which the answer is plain. */
  const plain = [
    { from: 121, until: 400, status: "parked" },
    { from: 440, until: 720, status: "moving" },
    { from: 895, until: 1130, status: "parked" },
    { from: 1170, until: 1440, status: "moving" },
  ] as const;

  test.each([
    ["a fix each second", 1000, 3000, {}],
    ["a fix each 5 s", 5000, 15_000, {}],
    ["speeds whose error nobody knows", 1000, 3000, { speedAccuracyMps: null }],
  ])("with %s is never read wrong, and rarely not at all", (_what, intervalMs, gapMs, change) => {
    for (let seed = 1; seed <= 20; seed++) {
      const fixes = drive(shift, { seed, intervalMs }).fixes.map((fix) => ({ ...fix, ...change }));
      const readings = read(fixes, gapMs);
      for (const { from, until, status } of plain) {
        const seen = readings.filter((_, index) => {
          const second = (fixes[index]!.timestamp - DRIVE_START) / 1000;
          return second > from && second <= until;
        });
        const wrong = seen.filter((reading) => reading?.status !== status && reading?.status !== "unknown");
        const right = seen.filter((reading) => reading?.status === status);
        expect({ seed, from, wrong: wrong.length }).toEqual({ seed, from, wrong: 0 });
        expect(right.length / seen.length).toBeGreaterThan(0.8);
      }
    }
  });
});
