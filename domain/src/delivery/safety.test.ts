import { complaints } from "../testing/complaints.ts";
import { DispatchSafetyAlertSchema, SafetyBatchSchema, SafetyResponseSchema } from "./safety.ts";
import { id } from "./testing/trip.ts";

const moment = "2026-03-01T09:30:05+03:00";
const event = {
  clientId: id(1),
  kind: "braking",
  recordedAt: moment,
  durationMs: 50_400_000,
  peak: -12.5,
  speedKmh: 60,
  source: "gps",
  lat: 24.7,
  lng: 46.7,
};
const crash = {
  clientId: id(2),
  recordedAt: moment,
  lat: 24.7,
  lng: 46.7,
  speedBeforeKmh: 60,
  peakG: null,
  source: "gps",
  answer: "no_answer",
};
const batch = { tripId: id(9), events: [event], crashes: [crash], distances: [] };

test.each([
  ["what the phone found", {}, 0],
  ["nothing", { events: [], crashes: [] }, 0],
  ["no distances", { distances: undefined }, 1],
  ["an event longer than a trip", { events: [{ ...event, durationMs: 50_400_001 }] }, 1],
  ["an undeclared detail", { events: [{ ...event, mood: "calm" }] }, 1],
  ["eleven crashes", { crashes: Array.from({ length: 11 }, () => crash) }, 1],
  ["a crash without a peak", { crashes: [{ ...crash, peakG: undefined }] }, 1],
])("a batch with %s", (_what, change, count) => {
  expect(complaints(SafetyBatchSchema, { ...batch, ...change })).toHaveLength(count);
});

test("a later answer is the driver's own", () => {
  const response = { tripId: id(9), clientId: id(2), answer: "ok", revision: 1, answeredAt: moment };
  expect(complaints(SafetyResponseSchema, response)).toEqual([]);
  expect(complaints(SafetyResponseSchema, { ...response, answer: "no_answer" })).toHaveLength(1);
});

test("the desk's alert says whether it was answered, and stays closed", () => {
  const alert = {
    ...crash,
    answeredAt: null,
    id: id(3),
    tripId: id(9),
    driverCode: "D1",
    driverName: "سالم",
    vehicleCode: null,
    status: "open",
    handledAt: null,
    handledBy: null,
    note: null,
  };
  expect(complaints(DispatchSafetyAlertSchema, alert)).toEqual([]);
  expect(complaints(DispatchSafetyAlertSchema, { ...alert, answeredAt: undefined })).toHaveLength(1);
  expect(complaints(DispatchSafetyAlertSchema, { ...alert, mood: "calm" })).toHaveLength(1);
});
