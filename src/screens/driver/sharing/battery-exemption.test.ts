import { createWorkDay, salem } from "../../../tracking/testing/work-day";
import { requestBatteryExemptionOnce } from "./battery-exemption";

test("a driver is asked once to let the app work in the background, whatever the answer", async () => {
  const { phone, openApp, subject } = createWorkDay(salem);
  const { services, tracking } = await openApp();
  const phoneNow = { ...services, native: tracking.native };
  const asked = () => phone.module.opened.filter((screen) => screen === "requestBatteryExemption").length;

  for (const batteryExempt of [true, undefined]) {
    phone.module.settings = { batteryExempt };
    expect(await requestBatteryExemptionOnce(subject, phoneNow)).toBe(false);
  }
  expect(asked()).toBe(0);

  phone.module.settings = { batteryExempt: false };
  phone.faults.set("requestBatteryExemption", "fail");
  expect(await requestBatteryExemptionOnce(subject, phoneNow)).toBe(false);
  phone.faults.clear("requestBatteryExemption");
  expect(await requestBatteryExemptionOnce(subject, phoneNow)).toBe(false);
  expect(asked()).toBe(0);
  expect(await requestBatteryExemptionOnce("another driver", phoneNow)).toBe(true);
  expect(asked()).toBe(1);
});
