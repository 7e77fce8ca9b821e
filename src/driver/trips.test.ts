import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { selectedHomeDay } from "./days";
import { armedLoadRow, loadChecklist } from "./load-list";
import { parseOdometer } from "./odometer";
import { activeTrip, stopOrdinals, todayStep, tripProgress } from "./trips";

const loadedAt = "2026-03-01T04:00Z";

test("the next step follows the trip from loading to its end", () => {
  const step = (changes: Partial<TripDetail>) => {
    const { next, ...rest } = todayStep(trip(changes));
    return { ...rest, next: next?.id ?? null };
  };
  const stops = [stop(1, { status: "delivered" }), stop(2, { loadedAt }), stop(3)];
  expect(step({ stops })).toEqual({ step: "load", next: id(2), unloaded: 1 });
  expect(step({ stops, status: "in_progress" })).toEqual({ step: "stop", next: id(2), unloaded: 1 });
  expect(step({ stops, status: "cancelled" })).toEqual({ step: "done", next: null, unloaded: 0 });
  expect(step({ stops: stops.slice(0, 1) })).toEqual({ step: "finish", next: null, unloaded: 0 });
});

test("the trip of the moment is the one under way, else the next, else the last", () => {
  const active = (...statuses: TripDetail["status"][]) =>
    activeTrip(statuses.map((status, index) => trip({ id: id(index), status })))?.id;
  expect(active("completed", "planned", "in_progress")).toBe(id(2));
  expect(active("completed", "planned", "planned")).toBe(id(1));
  expect(active("completed", "cancelled")).toBe(id(1));
});

test("skipped stops have no number and no part in the progress", () => {
  const stops = [stop(4), stop(2, { status: "skipped" }), stop(1, { status: "failed" })];
  expect([...stopOrdinals(trip({ stops }))]).toEqual([
    [id(1), 1],
    [id(4), 2],
  ]);
  expect(tripProgress(trip({ stops }))).toEqual({ done: 1, total: 2, ratio: 0.5 });
  expect(tripProgress(trip({ stops: [] })).ratio).toBe(0);
});

test("loading goes through the open stops in load order and comes back to what was passed over", () => {
  const stops = [stop(1), stop(2, { status: "failed" }), stop(3, { loadedAt, size: 0 }), stop(4)];
  const loading = trip({ stops, loadOrder: [id(4), id(3), id(9), id(2), id(1)] });
  expect(loadChecklist(loading).map((row) => [row.stop.id, row.position, row.size, row.done])).toEqual([
    [id(4), 1, 1, false],
    [id(3), 2, 1, true],
    [id(1), 3, 1, false],
  ]);
  const armed = [null, id(4), id(1), id(2)].map((last) => armedLoadRow(loading, last)?.id);
  expect(armed).toEqual([id(4), id(1), id(4), id(4)]);
  const cancelled = trip({ ...loading, status: "cancelled" });
  expect([loadChecklist(cancelled), armedLoadRow(cancelled, null)]).toEqual([[], null]);
});

test.each([
  ["١٢٣٬٤٥٦ كم", 123_456],
  ["১২৩৪৫৬", 123_456],
  ["10,000,000", 10_000_000],
  ["123456.7", 123_456],
  ["١٢٣٤٫٥ كم", 1234],
  ["123.456", 123_456],
  ["10000001", null],
  ["km", null],
])("an odometer typed as %s reads as %s", (text, reading) => {
  expect(parseOdometer(text)).toBe(reading);
});

describe("the day chosen on the home screen", () => {
  const now = Date.parse("2026-03-02T00:10:00Z");
  const hoursAgo = (hours: number) => new Date(now - hours * 3_600_000).toISOString();
  const night = (startedAt: string | null) => [
    trip({ status: "in_progress", startedAt }),
    trip({ id: id(901) }),
  ];
  const home = {
    today: "2026-03-02",
    days: ["2026-03-01", "2026-03-02", "2026-03-03"],
    choice: { date: "2026-03-01", on: "2026-03-01" },
    trips: night(hoursAgo(5)),
    tripId: null,
    now,
  };
  test.each([
    { name: "stays while its trip is under way", changes: {}, day: "2026-03-01" },
    { name: "ends after 14 hours", changes: { trips: night(hoursAgo(14)) }, day: "2026-03-02" },
    { name: "ends when the trip has no start", changes: { trips: night(null) }, day: "2026-03-02" },
    { name: "ends when the opened trip is another", changes: { tripId: id(901) }, day: "2026-03-02" },
    { name: "ends without trips", changes: { trips: null }, day: "2026-03-02" },
    {
      name: "holds all day when picked today",
      changes: { trips: null, choice: { date: "2026-03-03", on: "2026-03-02" } },
      day: "2026-03-03",
    },
    {
      name: "ends when the day can't be chosen any more",
      changes: { choice: { date: "2026-02-28", on: "2026-03-02" } },
      day: "2026-03-02",
    },
  ])("$name", ({ changes, day }) => {
    expect(selectedHomeDay({ ...home, ...changes })).toBe(day);
  });
});
