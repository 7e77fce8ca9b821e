/*
 * Checks the schemas for a customer's location response and for a representative's location
 * capture. Each table row lays a few changed fields over one valid sample and lists the complaints
 * expected, an empty list meaning acceptance. The clock stands still at `NOW`, because the schemas
 * measure a position's age against the current time at each parse.
 */
import { complaints } from "../../testing/complaints.ts";
import { LocationCaptureSchema, LocationResponseSchema } from "./location-evidence.ts";

const NOW = Date.parse("2026-03-02T09:00:00Z");
const HOUR = 3_600_000;
/**
 * A negative number of hours gives a time ahead of `NOW`: `ago(-23)` is 23 hours in the future.
 */
const ago = (hours: number) => new Date(NOW - hours * HOUR).toISOString();

beforeAll(() => void jest.useFakeTimers({ now: NOW }));
afterAll(() => void jest.useRealTimers());

const response = {
  source: "device",
  lat: 24.7,
  lng: 46.7,
  capturedAt: ago(0),
  accuracyM: 12,
  shortAddress: "abcd-1234",
  receiverMobile: "0501234567",
};

// The window is one day each way and includes its edge, so exactly 24 hours old passes and 25
// hours fails.
test.each([
  [{}, []],
  [{ capturedAt: ago(24) }, []],
  [{ capturedAt: ago(25) }, ["capturedAt: Invalid input"]],
  [{ capturedAt: ago(-23) }, []],
  [{ shortAddress: "abc-1234" }, ["shortAddress: Invalid input"]],
])("a customer's response with %j is told: %j", (change, expected) => {
  expect(complaints(LocationResponseSchema, { ...response, ...change })).toEqual(expected);
});

const gps = { source: "gps", lat: 24.7, lng: 46.7, capturedAt: ago(0), accuracyM: 10 };
const onMap = { source: "map", lat: 24.7, lng: 46.7, capturedAt: ago(0) };
const capture = {
  captureId: "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10",
  photoBytes: 3,
  label: "Gate",
  pin: gps,
  shortAddress: null,
  receiverName: "Ali",
  receiverMobile: "050 123 4567",
  accessNotes: "",
  curbNotes: "",
};

// The window here is 14 days back but 5 minutes ahead, so `ago(-0.1)`, 6 minutes ahead, fails. A
// pin with `accuracyM` needs a photo, one without it must lie inside the border. Exactly one of
// `receiverMobile` and `sharedResponseId` may be given.
test.each([
  [{}, []],
  [{ pin: { ...gps, capturedAt: ago(13 * 24) } }, []],
  [{ pin: { ...gps, capturedAt: ago(15 * 24) } }, ["pin.capturedAt: Invalid input"]],
  [{ pin: { ...gps, capturedAt: ago(-0.1) } }, ["pin.capturedAt: Invalid input"]],
  [{ photoBytes: undefined }, ["photoBytes: Invalid input"]],
  [{ pin: onMap, photoBytes: undefined }, []],
  [{ pin: { ...onMap, lat: 25.29, lng: 51.53 } }, ["pin: Invalid input"]],
  [{ pin: { ...gps, lat: 25.29, lng: 51.53 } }, []],
  [{ pin: { ...onMap, accuracyM: 10 } }, ['pin: Unrecognized key: "accuracyM"']],
  [{ receiverMobile: null }, ["receiverMobile: Invalid input"]],
  [{ receiverMobile: null, sharedResponseId: "a".repeat(64) }, []],
  [{ sharedResponseId: "a".repeat(64) }, ["receiverMobile: Invalid input"]],
])("a representative's capture with %j is told: %j", (change, expected) => {
  expect(complaints(LocationCaptureSchema, { ...capture, ...change })).toEqual(expected);
});
