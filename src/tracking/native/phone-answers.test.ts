import { readFileSync } from "node:fs";
import { DriverDiagnosticSchema } from "@tarvo/domain/delivery/diagnostics";
import { type LocationFix } from "../../device/location";
import { type NativeInterruption } from "../../device/sensor-range-module";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { isPrecise } from "../base/fixes";
import { DutyRequestSchema, GpsTraceSchema } from "../base/location-extensions";
import { diagnosticReason } from "../base/native-contract";

/** What the phone's own module hands over; its Kotlin tests write the same files. */
const answers = <Answer>(name: string): [string, Answer][] =>
  Object.entries(JSON.parse(readFileSync(`modules/tracking/contract/${name}.json`, "utf8")));

// The whole answer is compared, since a schema silently drops a detail that it doesn't know.
test.each(answers("duty-request"))("the adaptive recording: %s", (_state, answer) => {
  expect(DutyRequestSchema.parse(answer)).toEqual(answer);
});

test.each(answers("gps-trace"))("its trace: %s", (_state, answer) => {
  expect(GpsTraceSchema.parse(answer)).toEqual(answer);
});

test("positions are made like those of the simulated phone", () => {
  const fixes = answers<LocationFix>("fix");
  const { coords } = createSimulatedPhone().location.fix();
  for (const [, fix] of fixes) expect(Object.keys(fix.coords).sort()).toEqual(Object.keys(coords).sort());
  expect(fixes.map(([, fix]) => isPrecise(fix))).toEqual([true, false]);
});

test.each(answers<NativeInterruption>("interruption"))("a report comes of an interruption %s", (_, told) => {
  const { id, atMs, reason, dutyId, tripId } = told;
  const report = {
    reportId: id,
    occurredAt: new Date(atMs).toISOString(),
    kind: "tracking_interrupted",
    reason: diagnosticReason[reason],
    ...{ dutyId, tripId, os: "android", osVersion: "15", appVersion: "1.0.0", model: "other" },
    ...{ transitions: [], errors: [] },
  };
  expect(DriverDiagnosticSchema.safeParse(report).error).toBeUndefined();
});

test("settings have the names that the app looks for", () => {
  const settings = Object.fromEntries(answers<object>("settings"));
  const phone = createSimulatedPhone().restart().sensorRangeModule()!;
  const told = { background: phone.backgroundSettings!(), battery: phone.batteryState!() };
  for (const [name, values] of Object.entries(told))
    expect(Object.keys(settings[name]!)).toEqual(expect.arrayContaining(Object.keys(values!)));
});
