/*
 * Feeds simulated trips to the detector and checks the distance, events and crashes that come out.
 * Most tests pass a whole trip through `watch`, which gathers one output per fix and a last one
 * from `finish`, so an output has the same index as the fix that caused it. In noiseless trips
 * with one-second steps, index i lies at second i + 1, and the expected values can be worked out
 * by hand. Tests with motion frames call the detector directly, because frames and fixes must
 * arrive interleaved. The last group repeats noisy trips over many seeds and checks what must hold
 * for each of them.
 */
import {
  createDrivingSafetyDetector,
  type DetectedEvent,
  type SafetyFix,
  type SafetyOutput,
} from "./safety-detector.ts";
import { drive, DRIVE_START, handedOverBadly, type Stretch } from "./testing/drive.ts";

const NOTHING: SafetyOutput = { events: [], crashes: [], distanceMeters: 0 };
const seconds = (count: number) => DRIVE_START + count * 1000;
const instant = (count: number) => new Date(seconds(count)).toISOString();

/** Fixes one second apart without any noise, the first at second 1 with the first speed. */
const ideal = (...stretches: Stretch[]) => drive(stretches, { sky: "ideal" }).fixes;

function watch(fixes: readonly SafetyFix[], detector = createDrivingSafetyDetector()) {
  // The detector's methods close over their state and use no `this`, so they can be passed to
  // `map` bare. Array elements are evaluated in order, so `finish` runs after the last fix and
  // reports what was still open.
  const outputs = [...fixes.map(detector.fix), detector.finish()];
  return {
    outputs,
    events: outputs.flatMap((output) => output.events),
    crashes: outputs.flatMap((output) => output.crashes),
    metres: outputs.reduce((sum, output) => sum + output.distanceMeters, 0),
  };
}

describe("speed limit", () => {
  // NaN fails every comparison, so a check for `<= 0` alone would let it through; the finiteness
  // check stops it, and Infinity too.
  test.each([0, -5, Infinity, NaN])("%p is refused", (limit) => {
    expect(() => createDrivingSafetyDetector(limit)).toThrow(new RangeError("Invalid speed limit"));
  });
});

describe("movement", () => {
  test("counts once the fourth fix confirms it, from the first fix on", () => {
    // 36 km/h is 10 m per fix. The first three fixes are only candidates; the fourth confirms
    // them, and the three legs up to it are paid out at once as 30 m. The final 0 comes from
    // `finish`.
    const { outputs } = watch(ideal({ seconds: 1, toKmh: 36 }, { seconds: 5 }));
    expect(outputs.map(({ distanceMeters }) => Math.round(distanceMeters))).toEqual([0, 0, 0, 30, 10, 10, 0]);
  });

  test("must be confirmed anew after a poor fix or a gap", () => {
    const fixes = ideal({ seconds: 1, toKmh: 36 }, { seconds: 12 });
    // An accuracy of 26 m makes the fix unusable, which drops the track although its position is
    // right.
    const poor = fixes.map((fix, index) => (index === 5 ? { ...fix, accuracyM: 26 } : fix));
    // Leaving out indexes 5 to 7 puts 4 s between two neighbouring fixes, more than the detector
    // bridges.
    const gap = fixes.filter((_, index) => index < 5 || index > 7);
    const metres = (input: SafetyFix[]) =>
      watch(input).outputs.map(({ distanceMeters }) => Math.round(distanceMeters));
    // The legs into and out of the poor fix are lost: 100 m are counted of the 120 m driven. The
    // fix at index 6 is the first candidate again, so index 9 is the next to confirm.
    expect(metres(poor)).toEqual([0, 0, 0, 30, 10, 0, 0, 0, 0, 30, 10, 10, 10, 0]);
    // The fix after the gap is itself usable and already serves as the first candidate, so the new
    // confirmation comes three fixes later. The 40 m across the gap are never added.
    expect(metres(gap)).toEqual([0, 0, 0, 30, 10, 0, 0, 0, 30, 10, 0]);
  });

  test("goes on through fixes that are repeated or come late", () => {
    const { fixes } = drive([{ seconds: 10, toKmh: 40 }, { seconds: 200 }, { seconds: 4, toKmh: 0 }]);
    const clean = watch(fixes);
    const bad = watch(handedOverBadly(fixes, 7));
    // Makes sure that the disturbed feed really holds more than 20 extra fixes; otherwise the
    // equalities below would prove little.
    expect(bad.outputs.length).toBeGreaterThan(clean.outputs.length + 20);
    expect(bad.events).toEqual(clean.events);
    expect(bad.metres).toBeCloseTo(clean.metres, 6);
  });
});

describe("braking", () => {
  // The whole drop from 60 to 38 km/h falls into a single step, so the interval sets both the
  // duration and the harshness of the braking.
  const brake = (intervalMs: number) =>
    drive(
      [
        { seconds: intervalMs / 1000, toKmh: 60 },
        { seconds: 8 },
        { seconds: intervalMs / 1000, toKmh: 38 },
        { seconds: 4 },
      ],
      { sky: "ideal", intervalMs },
    ).fixes;

  test("is reported with the first fix after it", () => {
    const { outputs, events } = watch(brake(1000));
    // The event runs from the last fix at 60 km/h, second 9, to the one at 38 km/h, second 10. Its
    // peak is (38 - 60) / 3.6 = -6.11 m/s², negative for braking, and its position is rounded to
    // three decimals.
    expect(events).toEqual([
      {
        kind: "braking",
        durationMs: 1000,
        recordedAt: instant(9),
        peak: expect.closeTo(-6.11, 2),
        speedKmh: expect.closeTo(60, 6),
        source: "gps",
        lat: 24.715,
        lng: 46.675,
      },
    ]);
    expect(outputs[10]?.events).toHaveLength(1);
  });

  test("shorter than 0.85 s does not count", () => {
    // Losing 22 km/h in 0.8 s is -7.64 m/s², harsher than in the test above, so only the duration
    // keeps this from being an event.
    expect(watch(brake(800)).events).toEqual([]);
  });

  test("that is going on is reported with a poor fix", () => {
    const detector = createDrivingSafetyDetector();
    const fixes = brake(1000);
    fixes.slice(0, 10).forEach(detector.fix);
    // The poor fix is not measured at all. It breaks the segment, which closes the event with the
    // end it had reached at the fix before.
    const { events } = detector.fix({ ...fixes[10]!, accuracyM: 26 });
    expect(events).toMatchObject([{ kind: "braking", durationMs: 1000 }]);
  });

  test("to a standstill closes although the truck no longer moves", () => {
    // The speed falls 15 km/h per second from second 7 to second 10. The fix at 0 km/h ends the
    // movement but leaves the event open; the next standing fix must still be observed for the
    // event to close.
    const stop = ideal({ seconds: 1, toKmh: 45 }, { seconds: 6 }, { seconds: 3, toKmh: 0 }, { seconds: 3 });
    expect(watch(stop).events).toMatchObject([{ kind: "braking", durationMs: 3000, recordedAt: instant(7) }]);
  });

  test.each<[string, number, (fix: SafetyFix, before: SafetyFix) => Partial<SafetyFix>]>([
    ["a speed that the receiver itself doubts", 8, () => ({ speedMps: 0, speedAccuracyMps: 1.5 })],
    ["a reflected position without a speed", 8, ({ lat }) => ({ lat: lat + 0.00005, speedMps: null })],
    ["a speed that stands for a second of gentle braking", 10, (_, { speedMps }) => ({ speedMps })],
    ["a speed that stands while the truck gathers way", 18, (_, { speedMps }) => ({ speedMps })],
  ])("is not read from %s", (_, at, wrong) => {
    // Braking by 10 km/h per second is -2.78 m/s² and gathering way by 8 km/h per second is 2.22
    // m/s², neither of them harsh, so an event could only come from the altered fix.
    const gentle = ideal(
      { seconds: 1, toKmh: 60 },
      { seconds: 8 },
      { seconds: 4, toKmh: 20 },
      { seconds: 4 },
      { seconds: 5, toKmh: 60 },
      { seconds: 4 },
    );
    // Repeating the 50 km/h of index 9 at index 10 makes the next step fall to 30 km/h, -5.56
    // m/s², yet over two steps it is still -2.78. At index 18 the repeated 28 km/h is followed by
    // 44: 4.44 m/s² in one step, 2.22 over two.
    const misled = gentle.map((fix, index) =>
      index === at ? { ...fix, ...wrong(fix, gentle[at - 1]!) } : fix,
    );
    expect(watch(misled).events).toEqual([]);
  });

  test("felt by the motion sensor is confirmed", () => {
    const detector = createDrivingSafetyDetector();
    const fixes = brake(1000);
    fixes.slice(0, 9).forEach(detector.fix);
    // The frame has to arrive before the fix at second 10, as samples are looked up when a fix
    // extends the event. 0.7 g is about 6.9 m/s², at least the 6.11 measured by GPS, and lies
    // between the two fixes; a weaker or earlier sample would leave the source at "gps".
    detector.motion({ timestamp: seconds(9) + 400, magnitudeG: 1.2, userAccelerationG: 0.7 });
    const rest = fixes.slice(9).map(detector.fix);
    expect(rest.flatMap(({ events }) => events)).toMatchObject([{ kind: "braking", source: "gps+motion" }]);
  });
});

test("an acceleration that is going on is reported at the end of the trip, once", () => {
  const detector = createDrivingSafetyDetector();
  ideal({ seconds: 1, toKmh: 30 }, { seconds: 5 }, { seconds: 2, toKmh: 60 }).forEach(detector.fix);
  expect(detector.finish().events).toMatchObject([{ kind: "acceleration", durationMs: 2000 }]);
  // The first `finish` has already closed the event and dropped the track, so a second call finds
  // nothing to report.
  expect(detector.finish()).toEqual(NOTHING);
});

describe("speeding", () => {
  const hundredTen: Stretch = { seconds: 1, toKmh: 110 };
  // Speeding counts from the first fix, second 1, because the candidates are replayed once
  // movement is confirmed. In the second case 95 km/h is reached at second 34, which gives 33 s.
  // In the third, the 98 km/h at second 37 is within the hysteresis and restarts the wait, so the
  // end moves from second 33 to second 38, 37 s after the start. In the last the event is open
  // until `finish` closes it.
  const cases: [string, Stretch[], number | undefined, Partial<DetectedEvent>[]][] = [
    [
      "for 29 s is let go",
      [hundredTen, { seconds: 28 }, { seconds: 1, toKmh: 101 }, { seconds: 1, toKmh: 95 }, { seconds: 9 }],
      undefined,
      [],
    ],
    [
      "ends where the speed fell below the limit",
      [hundredTen, { seconds: 31 }, { seconds: 1, toKmh: 101 }, { seconds: 1, toKmh: 95 }, { seconds: 9 }],
      undefined,
      [{ kind: "speeding", durationMs: 33_000, peak: expect.closeTo(110, 6) }],
    ],
    [
      "goes on through a short slower moment",
      [
        hundredTen,
        { seconds: 30 },
        { seconds: 2, toKmh: 95 },
        { seconds: 3 },
        { seconds: 1, toKmh: 98 },
        { seconds: 1, toKmh: 95 },
        { seconds: 6 },
      ],
      undefined,
      [{ kind: "speeding", durationMs: 37_000 }],
    ],
    [
      "is measured against the limit given",
      [{ seconds: 1, toKmh: 82 }, { seconds: 40 }],
      80,
      [{ kind: "speeding", durationMs: 40_000 }],
    ],
  ];

  test.each(cases)("%s", (_, stretches, limit, expected) => {
    expect(watch(ideal(...stretches), createDrivingSafetyDetector(limit)).events).toMatchObject(expected);
  });

  test("is reported 5 s after the speed fell", () => {
    const { outputs } = watch(
      ideal(
        hundredTen,
        { seconds: 31 },
        { seconds: 1, toKmh: 101 },
        { seconds: 1, toKmh: 95 },
        { seconds: 9 },
      ),
    );
    // The speed fell at second 34, the five seconds are over at second 39, and that fix has index
    // 38.
    expect(outputs.findIndex(({ events }) => events.length > 0)).toBe(38);
  });
});

describe("turn", () => {
  const north: Stretch[] = [{ seconds: 1, toKmh: 36 }, { seconds: 8 }];

  // The peak is speed times turning rate: 10 m/s at 30° per second (0.524 rad/s) gives 5.24 m/s²,
  // positive to either side. A turn of 50° in one step is spread over two, so 25° per second gives
  // 4.36 instead of 8.73.
  test.each([
    [90, 3, 1000, 5.24],
    [-90, 3, 1000, 5.24],
    [60, 2, 990, 5.29],
    // A heading may have stood still in the second before.
    [50, 1, 1000, 4.36],
    [50, 1, 990, 4.41],
  ])("by %p° in %p × %p ms is reported with the first fix after it", (turnDeg, steps, intervalMs, mps2) => {
    const durationMs = steps * intervalMs;
    const stretches = [...north, { seconds: durationMs / 1000, turnDeg }, { seconds: 3 }];
    const { outputs, events } = watch(drive(stretches, { sky: "ideal", intervalMs }).fixes);
    expect(events).toMatchObject([{ kind: "turn", durationMs, peak: expect.closeTo(mps2, 1) }]);
    expect(outputs[9 + steps]?.events).toHaveLength(1);
  });

  test.each([
    ["swings", [30, 0, 30, 0, 30, 0, 30, 0]],
    ["turns", [30, 60, 90, 90, 90, 90, 90, 90]],
    ["is wrong one way, then the other", [354, 348, 342, 0, 18, 12, 6, 0]],
  ])("is not read from a compass that %s while the truck goes straight on", (_, wrong) => {
    const fixes = ideal({ seconds: 1, toKmh: 45 }, { seconds: 20 });
    // Only indexes 8 to 15 are altered; outside the table the lookup is undefined and the true
    // heading stays. `??` is needed because 0 is a valid heading in the table. Positions still run
    // straight on, which is the only thing that contradicts the compass: 30° in a second at 45
    // km/h would be 6.5 m/s².
    const misled = fixes.map((fix, index) => ({ ...fix, headingDeg: wrong[index - 8] ?? fix.headingDeg }));
    expect(watch(misled).events).toEqual([]);
  });
});

describe("crash by GPS", () => {
  const naming = (speedAccuracyMps: number | null, fixes: SafetyFix[]) =>
    fixes.map((fix) => ({ ...fix, speedAccuracyMps }));
  const stop: Stretch[] = [{ seconds: 1, toKmh: 60 }, { seconds: 6 }, { seconds: 1, toKmh: 0 }];

  test("is a stop from speed that lasts 30 s", () => {
    const fixes = ideal(...stop, { seconds: 40 });
    const { outputs, crashes } = watch(fixes);
    // The crash is dated to the first standing fix, second 8, although it is known only 30 s
    // later, at index 37. Unlike an event it keeps the exact position, and `peakG` is null because
    // no frame was fed.
    expect(crashes).toEqual([
      {
        recordedAt: instant(8),
        lat: fixes[7]?.lat,
        lng: fixes[7]?.lng,
        speedBeforeKmh: expect.closeTo(60, 6),
        peakG: null,
        source: "gps",
      },
    ]);
    expect(outputs.findIndex((output) => output.crashes.length > 0)).toBe(37);
    // Some phones never name the error of a speed, others a large one even at rest.
    expect(watch(naming(null, fixes)).crashes).toEqual(crashes);
    expect(watch(naming(1.5, fixes)).crashes).toEqual(crashes);
  });

  test("may take two steps that are a little longer than a second", () => {
    const stretches = [
      { seconds: 1.06, toKmh: 60 },
      { seconds: 8 },
      { seconds: 2.12, toKmh: 0 },
      { seconds: 40 },
    ];
    // Each step takes off 30 km/h and the stop lasts 2.12 s, so a strict limit of two seconds
    // would miss it.
    expect(watch(drive(stretches, { sky: "ideal", intervalMs: 1060 }).fixes).crashes).toHaveLength(1);
  });

  test("is none where a phone that had lost the sky is set back to the standing truck", () => {
    const fixes = ideal(...stop, { seconds: 40 });
    // The shift is about 44 m, while a stop from 60 km/h within a second covers only about 8 m, so
    // positions and speeds contradict each other.
    const setBack = fixes.map((fix, index) => (index < 7 ? fix : { ...fix, lat: fix.lat - 0.0004 }));
    expect(watch(setBack).crashes).toEqual([]);
  });

  test("may roll out for a moment, but not for three seconds", () => {
    const rolling = (seconds: number) =>
      watch(
        ideal(
          ...stop.slice(0, 2),
          { seconds: 1, toKmh: 4 },
          { seconds },
          { seconds: 1, toKmh: 0 },
          { seconds: 40 },
        ),
      ).crashes;
    // The crash keeps the time of the drop to 4 km/h, second 8, not that of the final standstill
    // at second 11.
    expect(rolling(2)).toMatchObject([{ recordedAt: instant(8), speedBeforeKmh: expect.closeTo(60, 6) }]);
    expect(rolling(3)).toEqual([]);
  });

  // In the first two cases 3 km/h is 0.83 m/s, which a speed error of 1.5 m/s would hide, but 18 s
  // of it move the position by about 15 m. In the third the truck is rolling again 29 s after the
  // stop, one second too early for a crash. In the last, 60 km/h are lost over 5 s, a mere 3.3
  // m/s².
  test.each<[string, Stretch[], number?]>([
    [
      "the truck creeps on",
      [...stop, { seconds: 9 }, { seconds: 1, toKmh: 3 }, { seconds: 1, toKmh: 0 }, { seconds: 40 }],
    ],
    [
      "the truck creeps on and the phone can't tell but by the positions",
      [
        ...stop,
        { seconds: 9 },
        { seconds: 1, toKmh: 3 },
        { seconds: 18 },
        { seconds: 1, toKmh: 0 },
        { seconds: 40 },
      ],
      1.5,
    ],
    [
      "the truck drives on after 29 s",
      [...stop, { seconds: 28 }, { seconds: 2, toKmh: 20 }, { seconds: 40 }],
    ],
    [
      "the driver only braked",
      [{ seconds: 1, toKmh: 60 }, { seconds: 6 }, { seconds: 5, toKmh: 0 }, { seconds: 40 }],
    ],
  ])("is none when %s", (_, stretches, speedAccuracyMps = 0.5) => {
    expect(watch(naming(speedAccuracyMps, ideal(...stretches))).crashes).toEqual([]);
  });
});

describe("impact", () => {
  const frame = (timestamp: number, magnitudeG: number) => ({
    timestamp,
    magnitudeG,
    userAccelerationG: null,
  });

  function after(stretches: Stretch[]) {
    const detector = createDrivingSafetyDetector();
    const fixes = ideal(...stretches);
    // The trip is left unfinished, so the detector still knows the last fix and its speed when the
    // frame comes.
    fixes.forEach(detector.fix);
    const last = fixes[fixes.length - 1]!;
    return { ...detector, last };
  }

  test("within 10 s of driving is a crash, and the next 10 s belong to it", () => {
    const { motion, last } = after([{ seconds: 1, toKmh: 30 }, { seconds: 6 }]);
    const at = last.timestamp + 4000;
    expect(motion(frame(at, 5))).toEqual({
      ...NOTHING,
      crashes: [
        {
          recordedAt: new Date(at).toISOString(),
          lat: last.lat,
          lng: last.lng,
          speedBeforeKmh: expect.closeTo(30, 6),
          peakG: 5,
          source: "gps+motion",
        },
      ],
    });
    // This frame is only 9 s after the last fix, still close enough to driving, so it is the
    // earlier crash that keeps it silent.
    expect(motion(frame(at + 5000, 5))).toEqual(NOTHING);
  });

  test("is noticed although the fix before it was poor", () => {
    const { fix, motion, last } = after([{ seconds: 1, toKmh: 60 }, { seconds: 6 }]);
    // The poor fix drops the track, but what the crash watch remembers must outlive that: a hard
    // impact may well spoil the reception just before it is felt.
    fix({ ...last, timestamp: last.timestamp + 1000, accuracyM: 26 });
    const { crashes } = motion(frame(last.timestamp + 1500, 8));
    expect(crashes).toMatchObject([{ lat: last.lat, lng: last.lng, speedBeforeKmh: expect.closeTo(60, 6) }]);
  });

  // Each row misses a single condition, so a failure points to the force, the speed or the age of
  // the last fix.
  test.each<[string, Stretch[], number, number]>([
    ["below 4 g", [{ seconds: 1, toKmh: 60 }, { seconds: 6 }], 500, 3.9],
    ["at walking pace", [{ seconds: 1, toKmh: 19 }, { seconds: 12 }], 500, 8],
    ["longer than 10 s after the last fix", [{ seconds: 1, toKmh: 60 }, { seconds: 6 }], 10_001, 8],
  ])("is none %s", (_, stretches, afterMs, magnitudeG) => {
    const { motion, last } = after(stretches);
    expect(motion(frame(last.timestamp + afterMs, magnitudeG))).toEqual(NOTHING);
  });

  test("is none when the trip is over", () => {
    const { finish, motion, last } = after([{ seconds: 1, toKmh: 60 }, { seconds: 6 }]);
    finish();
    expect(motion(frame(last.timestamp + 500, 8))).toEqual(NOTHING);
  });

  test.each([
    [1000, 0],
    [1001, 1],
  ])("%p ms after the phone fell gives %p crashes", (afterMs, crashes) => {
    const { motion, last } = after([{ seconds: 1, toKmh: 60 }, { seconds: 6 }]);
    // Five frames near free fall, the last 200 ms after the fix. The time counts from that last
    // frame, and exactly 1000 ms still belongs to the fall.
    for (let ms = 0; ms <= 200; ms += 50) motion(frame(last.timestamp + ms, 0.1));
    expect(motion(frame(last.timestamp + 200 + afterMs, 5)).crashes).toHaveLength(crashes);
  });
});

describe("a phone in a truck", () => {
  const seeds = Array.from({ length: 30 }, (_, index) => index + 1);
  const onTheRoad: Stretch[] = [{ seconds: 20 }, { seconds: 15, toKmh: 60 }, { seconds: 30 }];

  test("measures the way and holds nothing against a calm driver", () => {
    // Everything here is gentle: no change of speed exceeds about 1.25 m/s² and neither turn
    // exceeds 1.4 m/s². The ten minutes at rest check that a wandering position adds no noticeable
    // distance.
    const round: Stretch[] = [
      ...onTheRoad,
      { seconds: 8, toKmh: 25 },
      { seconds: 8, turnDeg: 90 },
      { seconds: 12, toKmh: 60 },
      { seconds: 30, sky: "tunnel" },
      { seconds: 30 },
      { seconds: 12, toKmh: 22 },
      { seconds: 7, turnDeg: -80 },
      { seconds: 25, toKmh: 95 },
      { seconds: 120 },
      { seconds: 30, toKmh: 0 },
      { seconds: 600 },
    ];
    for (const seed of seeds) {
      const { fixes, seenMetres } = drive(round, { seed });
      const { events, crashes, metres } = watch(fixes);
      // The seed is part of both sides so that a failure names the trip that caused it.
      expect({ seed, events, crashes }).toEqual({ seed, events: [], crashes: [] });
      expect(Math.abs(metres / seenMetres - 1)).toBeLessThan(0.02);
    }
  });

  test("measures the way between high buildings, where speeds are missing, and holds nothing against the driver there", () => {
    for (const seed of seeds) {
      const { fixes, seenMetres } = drive([...onTheRoad, { seconds: 600 }, { seconds: 12, toKmh: 0 }], {
        seed,
        sky: "city",
      });
      const { events, crashes, metres } = watch(fixes);
      expect({ seed, events, crashes }).toEqual({ seed, events: [], crashes: [] });
      expect(Math.abs(metres / seenMetres - 1)).toBeLessThan(0.05);
    }
  });

  test.each<[string, Stretch[]]>([
    ["braking", [{ seconds: 3, toKmh: 15 }]],
    ["acceleration", [{ seconds: 12, toKmh: 20 }, { seconds: 10 }, { seconds: 4, toKmh: 65 }]],
    ["turn", [{ seconds: 8, toKmh: 36 }, { seconds: 5 }, { seconds: 3, turnDeg: 90 }]],
    ["speeding", [{ seconds: 20, toKmh: 115 }, { seconds: 40 }, { seconds: 20, toKmh: 60 }]],
    ["braking,crash", [{ seconds: 1, toKmh: 0 }, { seconds: 30 }]],
  ])("shows %s once, whatever the noise", (expected, stretches) => {
    for (const seed of seeds) {
      // The added 20 s give an open event time to close by itself and carry the standstill of the
      // last case well beyond 30 s.
      const { events, crashes } = watch(drive([...onTheRoad, ...stretches, { seconds: 20 }], { seed }).fixes);
      // Events come before crashes whatever their times, and a duplicate would show up as
      // "braking,braking".
      const seen = [...events.map(({ kind }) => kind), ...crashes.map(() => "crash")].join();
      expect({ seed, seen }).toEqual({ seed, seen: expected });
    }
  });
});
