import { dutyLimit, dutySampleDue, dutyTrackingAt, dutyTripAt, dutyTripEnd } from "./duty-timeline.ts";

const at = (time: string) => Date.parse(`2026-03-01T${time}Z`);
const span = (start: string, finish: string | null) => ({
  start: at(start),
  finish: finish ? at(finish) : null,
});
const transition = (kind: "tracking_on" | "tracking_off" | "trip_finish" | "end", time: string) => ({
  kind,
  recordedAt: new Date(at(time)).toISOString(),
});

test("a trip is tracked until it is finished, 14 hours at most", () => {
  const ends = [null, "10:00", "23:00"].map((finish) => dutyTripEnd(span("08:00", finish)));
  expect(ends).toEqual([at("22:00"), at("10:00"), at("22:00")]);
});

test.each([
  ["no trips", [], [], "21:00"],
  ["one trip", [span("08:00", "10:00")], [], "10:30"],
  ["a trip soon after the other", [span("08:00", "10:00"), span("10:20", "12:00")], [], "12:30"],
  ["a trip too long after the other", [span("08:00", "10:00"), span("10:40", "12:00")], [], "10:30"],
  ["an end by hand", [span("08:00", "10:00")], [transition("end", "09:00")], "09:00"],
  ["a trip before the duty", [span("05:00", "06:00")], [], "21:00"],
  ["a trip finished as the duty begins", [span("05:00", "07:00")], [], "07:30"],
  ["a running trip", [span("08:00", null)], [transition("tracking_on", "08:01")], "21:00"],
])("a duty from 07:00 with %s ends at the right time", (_what, trips, transitions, end) => {
  expect(dutyLimit(at("07:00"), trips, transitions)).toBe(at(end));
});

test("a trip that ran out of time as the duty begins does not end it early", () => {
  expect(dutyLimit(at("14:00"), [span("00:00", null)], [])).toBe(at("14:00") + 14 * 3_600_000);
});

test("of overlapping trips the later one runs", () => {
  const [early, late] = [span("08:00", "10:00"), span("09:30", "11:00")];
  const running = ["08:15", "09:45", "11:00"].map((time) => dutyTripAt([early, late], at(time)));
  expect(running).toEqual([early, late, undefined]);
});

test("tracking is as the last transition left it", () => {
  const transitions = [
    transition("tracking_on", "07:01"),
    transition("tracking_off", "09:00"),
    transition("trip_finish", "09:01"),
    transition("tracking_on", "09:05"),
  ];
  const seen = ["06:00", "09:02", "09:05"].map((time) => dutyTrackingAt(at("05:00"), transitions, at(time)));
  expect(seen).toEqual([
    { tracking: "off", statusAt: "2026-03-01T05:00:00.000Z" },
    { tracking: "off", statusAt: "2026-03-01T09:00:00.000Z" },
    { tracking: "on", statusAt: "2026-03-01T09:05:00.000Z" },
  ]);
});

test.each([
  ["nothing before", [], "10:00:00", 0, true],
  ["14 s of driving", [["10:00:00", 40]], "10:00:14", 40, false],
  ["15 s of driving", [["10:00:00", 40]], "10:00:15", 40, true],
  [
    "30 s while parked",
    [
      ["10:00:00", 0],
      ["10:01:00", 0],
      ["10:02:00", 0],
    ],
    "10:02:30",
    0,
    false,
  ],
  [
    "60 s while parked",
    [
      ["10:00:00", 0],
      ["10:01:00", 0],
      ["10:02:00", 0],
    ],
    "10:03:00",
    0,
    true,
  ],
  [
    "30 s after a gap",
    [
      ["10:00:00", 0],
      ["10:02:00", 0],
    ],
    "10:02:30",
    0,
    true,
  ],
  [
    "30 s at unknown speed",
    [
      ["10:00:00", 0],
      ["10:01:00", 0],
      ["10:02:00", 0],
    ],
    "10:02:30",
    null,
    true,
  ],
] as [string, [string, number][], string, number | null, boolean][])(
  "after %s",
  (_what, earlier, time, speedKmh, due) => {
    const sample = (clock: string, speed: number | null) => ({
      recordedAt: `2026-03-01T${clock}Z`,
      speedKmh: speed,
    });
    const samples = earlier.map(([clock, speed]) => sample(clock, speed));
    expect(dutySampleDue(samples, sample(time, speedKmh))).toBe(due);
  },
);
