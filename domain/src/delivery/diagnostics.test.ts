import { complaints } from "../testing/complaints.ts";
import { DriverDiagnosticSchema } from "./diagnostics.ts";
import { id } from "./testing/trip.ts";

const report = {
  reportId: id(1),
  dutyId: null,
  tripId: null,
  occurredAt: "2026-03-01T06:30:05.120Z",
  kind: "manual",
  reason: null,
  os: "android",
  osVersion: "14",
  appVersion: "1.4.2",
  model: "other",
  transitions: [],
  errors: ["watchdog_failed"],
};
const context = [": Invalid diagnostic context"];

test.each([
  ["by hand, about nothing in particular", {}, []],
  ["by hand, with a reason", { reason: "rebooted" }, context],
  ["of a crash on no duty or trip", { kind: "crash" }, context],
  ["of a crash on a trip", { kind: "crash", tripId: id(2) }, []],
  ["of an interruption", { kind: "tracking_interrupted", reason: "rebooted", dutyId: id(2) }, []],
  ["of an interruption without a reason", { kind: "tracking_interrupted", dutyId: id(2) }, context],
])("a report %s", (_what, change, expected) => {
  expect(complaints(DriverDiagnosticSchema, { ...report, ...change })).toEqual(expected);
});

test.each([
  ["14", 0],
  ["111.222.333.444", 0],
  ["1.2.3.4.5", 1],
  ["v14", 1],
  ["1234", 1],
  ["14.", 1],
])("the version %s", (osVersion, count) => {
  expect(complaints(DriverDiagnosticSchema, { ...report, osVersion })).toHaveLength(count);
});
