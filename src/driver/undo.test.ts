import { type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { createSimulatedPhone } from "../device/simulated/phone";
import { shortDate } from "../i18n/short-date";
import { closeStopEvents } from "./steps";
import { type DriverOp } from "./types";
import { canFinish, heldStops, UNDO_MARGIN_MS, undoHoldMs } from "./undo";

const NOW = Date.parse("2026-03-01T08:00:00Z");

test.each([
  { name: "nothing set", recommended: 5_000, reader: false, window: 5_000 },
  { name: "a screen reader", recommended: 5_000, reader: true, window: 20_000 },
  { name: "more time asked for", recommended: 60_000, reader: true, window: 60_000 },
  { name: "no end of time asked for", recommended: 300_000, reader: false, window: 120_000 },
  { name: "no number", recommended: NaN, reader: false, window: 5_000 },
])("with $name a closed stop can be taken back for $window ms", async ({ recommended, reader, window }) => {
  const { accessibility } = createSimulatedPhone().restart();
  const settings = {
    ...accessibility,
    recommendedTimeoutMs: async () => recommended,
    isScreenReaderOn: async () => reader,
  };
  expect(await undoHoldMs(settings)).toBe(window);
  const broken = { ...settings, isScreenReaderOn: () => Promise.reject(new Error("no service")) };
  expect(await undoHoldMs(broken)).toBe(5_000);
});

let rows = 0;
const state = (holdUntil: number | null) => ({
  id: `row-${(rows += 1)}`,
  createdAt: NOW,
  attempts: 0,
  lastError: null,
  nextAttemptAt: 0,
  status: "pending" as const,
  holdUntil,
});
const eventRow = (body: TripEventInput, holdUntil: number | null): DriverOp => ({
  ...state(holdUntil),
  kind: "event",
  event: TripEventSchema.parse(body),
});
const photoRow = (stopId: string, holdUntil: number | null): DriverOp => ({
  ...state(holdUntil),
  kind: "photo",
  photo: {
    clientId: id(700),
    tripId: id(900),
    stopId,
    stage: "failure",
    uri: "",
    bytes: 1,
    capturedAt: null,
    lat: null,
    lng: null,
    accuracyM: null,
  },
});

test("a held closing is offered for undo with its arrival and photos, until too little time is left", () => {
  const closeStop = (number: number, holdMs: number) =>
    closeStopEvents({
      trip: trip(),
      stop: stop(number),
      closing: { type: "stop.failed", tripId: id(900), stopId: id(number), reason: "refused" },
      fix: null,
      now: NOW,
      holdMs,
      newId: () => id(600),
    }).map(({ body, holdUntil }) => eventRow(body, holdUntil));
  const until = NOW + 5_000;
  const held = closeStop(1, 5_000);
  const [arrival] = closeStop(2, 5_000);
  const ops = [
    ...held,
    arrival!,
    ...closeStop(3, 0),
    ...closeStop(4, 200_000),
    photoRow(id(1), until),
    photoRow(id(1), null),
    photoRow(id(1), until - 1_000),
    photoRow(id(2), until),
  ];
  const group = {
    stopId: id(1),
    tripId: id(900),
    opIds: [held[0]!.id, held[1]!.id, ops[7]!.id],
    until,
    kind: "fail",
  };
  expect(heldStops(ops, NOW)).toEqual([group]);
  expect(heldStops(ops, until - 301 + UNDO_MARGIN_MS)).toEqual([group]);
  expect(heldStops(ops, until - 300 + UNDO_MARGIN_MS)).toEqual([]);

  expect(canFinish(trip({ status: "in_progress" }), heldStops(ops, NOW))).toBe(false);
  expect(canFinish(trip({ status: "in_progress" }), [])).toBe(true);
  expect(canFinish(trip({ status: "completed" }), [])).toBe(false);
});

test("a short date is Gregorian in every language", () => {
  expect(shortDate("2026-03-01", "ar")).toBe("1 مارس");
  expect(shortDate("2026-03-01", "en")).toBe("1 March");
  expect(shortDate("soon", "en")).toBe("soon");
});
