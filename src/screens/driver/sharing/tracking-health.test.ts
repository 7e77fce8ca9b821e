/*
 * Checks the functions behind the health of tracking with tables of cases, many of them right at a
 * limit or with a setting left out. Settings, times and plans are passed in as plain values, so no
 * phone has to be simulated.
 */
import { samplingPlan } from "../../../tracking/base/sampling";
import { manufacturerGuide } from "./maker-guide";
import { trackingBlockers } from "./tracking-blockers";
import { batteryPolicy, describeHealth, fixAge } from "./tracking-health";

// A position from the future counts as 0 seconds. At 90,000 ms the unit changes and 1.5 rounds up
// to 2 minutes; 269,000 ms is shown as 4, while 270,000 is 4.5, which rounds to 5 and is stale.
test.each([
  [-5_000, { unit: "seconds", n: 0, stale: false }],
  [89_000, { unit: "seconds", n: 89, stale: false }],
  [90_000, { unit: "minutes", n: 2, stale: false }],
  [269_000, { unit: "minutes", n: 4, stale: false }],
  [270_000, { unit: "minutes", n: 5, stale: true }],
])("a fix %d ms ago", (age, shown) => {
  expect(fixAge(1_000_000, 1_000_000 + age)).toEqual(shown);
});

// An exemption doesn't win over a restriction, and a missing answer is unknown, not a no.
test.each([
  [null, "unknown"],
  [{ batteryExempt: true, standbyBucket: 40 }, "exempt"],
  [{ batteryExempt: true, standbyBucket: 45 }, "restricted"],
  [{ batteryExempt: true, backgroundRestricted: true }, "restricted"],
  [{ batteryExempt: false }, "standard"],
  [{}, "unknown"],
])("battery settings %j mean %s", (settings, policy) => {
  expect(batteryPolicy(settings)).toBe(policy);
});

// The mode counts only while the saver is on, and a saver without a mode blocks nothing.
test.each([
  [{ powerSaveMode: false, locationPowerSaveMode: 1 }, []],
  [{ powerSaveMode: true, locationPowerSaveMode: 3 }, []],
  [{ powerSaveMode: true }, []],
  [{ powerSaveMode: true, locationPowerSaveMode: 4 }, ["battery_saver_location"]],
  [
    { backgroundRestricted: true, powerSaveMode: true, locationPowerSaveMode: 2 },
    ["background_restricted", "battery_saver_location"],
  ],
])("settings %j block tracking by %j", (settings, blockers) => {
  expect(trackingBlockers(settings)).toEqual(blockers);
});

test("health tells what the phone does, not what it should do", () => {
  const facts = { settings: null, queued: 3, lastQueuedFixAt: 2_000 };
  const plan = samplingPlan({ kind: "duty", trip: true, platform: "android" });
  const unavailable = { kind: "unavailable" } as const;
  expect(describeHealth({ ...facts, plan: null, native: unavailable }).sampling).toBe("off");
  expect(describeHealth({ ...facts, plan, native: unavailable })).toMatchObject({
    sampling: "unknown",
    lastFixAt: 2_000,
    queued: 3,
  });
});

// Spaces and case don't matter, and a brand that matches no guide leaves the choice to the
// manufacturer.
test.each([
  ["Xiaomi", " POCO ", "driver.battery.xiaomi"],
  ["samsung", "Galaxy", "driver.battery.samsung"],
  ["Acme", "", "driver.battery.other"],
])("a phone by %s of brand %p", (manufacturer, brand, guide) => {
  expect(manufacturerGuide(manufacturer, brand)).toBe(guide);
});
