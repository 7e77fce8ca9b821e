import { type NativeDutyRequest } from "./location-extensions";
import { fixesPerHour, grantSamplingPlan, samplingMode } from "./sampling";

const plans = {
  trip: grantSamplingPlan({ tripId: "trip" }),
  dutyTrip: grantSamplingPlan({ tripId: "trip", dutyId: "duty", safetyVersion: 1 }),
  duty: grantSamplingPlan({ tripId: "duty", dutyId: "duty" }),
};

test("a duty records most on its trips and saves power while parked", () => {
  expect(plans.trip).toMatchObject({ mode: "legacy_trip", accuracy: "balanced", motion: null });
  expect(plans.dutyTrip).toMatchObject({ mode: "duty_trip", accuracy: "best", movementGapMs: 3000 });
  expect(plans.duty).toMatchObject({ mode: "duty_moving", deferredUpdatesIntervalMs: 15_000 });
  expect(fixesPerHour(plans.trip)).toEqual({ moving: 240, parked: 240 });
  expect(fixesPerHour(plans.dutyTrip)).toEqual({ moving: 3600, parked: 120 });
  expect(fixesPerHour(plans.duty)).toEqual({ moving: 720, parked: 120 });
});

test.each([
  ["duty", "unavailable", "unknown"],
  ["trip", "unavailable", "moving"],
  ["dutyTrip", "inactive", "off"],
  ["dutyTrip", "fast", "trip"],
  ["duty", "parked", "parked"],
  ["duty", "unknown", "unknown"],
] as const)("%s with the phone at %s is %s", (plan, state, mode) => {
  const isKind = state === "inactive" || state === "unavailable";
  const request = isKind ? { kind: state } : { kind: "request", mode: state };
  expect(samplingMode(plans[plan], request as NativeDutyRequest)).toBe(mode);
});
