/*
 * Tests against a simulated phone when a driver gets to see the battery question. Calls within a
 * test share one app and its store, so their order matters: each builds on what the earlier ones
 * left behind.
 */
import { createWorkDay, salem } from "../../../tracking/testing/work-day";
import { requestBatteryExemptionOnce } from "./battery-exemption";

test("a driver is asked once to let the app work in the background, whatever the answer", async () => {
  const { phone, openApp, subject } = createWorkDay(salem);
  const app = await openApp();
  const asked = () => phone.module.opened.filter((screen) => screen === "requestBatteryExemption").length;

  // An exempt phone and one that doesn't tell both end the call before the question.
  for (const batteryExempt of [true, undefined]) {
    phone.module.settings = { batteryExempt };
    expect(await requestBatteryExemptionOnce(subject, app)).toBe(false);
  }
  expect(asked()).toBe(0);

  phone.module.settings = { batteryExempt: false };
  // The time of asking is stored before the request, so even a failed request uses up the driver's
  // one question.
  phone.faults.set("requestBatteryExemption", "fail");
  expect(await requestBatteryExemptionOnce(subject, app)).toBe(false);
  phone.faults.clear("requestBatteryExemption");
  expect(await requestBatteryExemptionOnce(subject, app)).toBe(false);
  expect(asked()).toBe(0);
  // The stored key contains the subject, so another driver is still asked.
  expect(await requestBatteryExemptionOnce("another driver", app)).toBe(true);
  expect(asked()).toBe(1);
});

test("a driver is asked anew, once, if the phone takes back what it allowed", async () => {
  const { phone, openApp, subject } = createWorkDay(salem);
  const app = await openApp();
  const shown: boolean[] = [];
  // The first false asks, true forgets that, the next false asks again, and the last finds the
  // question already asked.
  for (const batteryExempt of [false, true, false, false]) {
    phone.module.settings = { batteryExempt };
    shown.push(await requestBatteryExemptionOnce(subject, app));
  }
  expect(shown).toEqual([true, false, true, false]);
});
