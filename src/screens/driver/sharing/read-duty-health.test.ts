import { createWorkDay, MINUTE, salem } from "../../../tracking/testing/work-day";
import { readDutyHealth } from "./read-duty-health";

test("the health of a shift tells what the phone records and what waits, for its own driver only", async () => {
  const { clock, phone, openApp, subject, until } = createWorkDay(salem);
  const { tracking, services, loadTrips } = await openApp();
  const phoneNow = { ...services, native: tracking.native };
  await loadTrips();
  expect(await readDutyHealth(subject, phoneNow)).toMatchObject({
    sampling: "off",
    lastFixAt: null,
    queued: 0,
  });

  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  phone.setOnline(false);
  phone.truck.drive([{ to: { lat: 24.9, lng: 46.7 }, kmh: 60 }]);
  await until(tracking.startDriverDuty(subject));
  await clock.advance(MINUTE);
  const health = await readDutyHealth(subject, phoneNow);
  expect(health).toMatchObject({ sampling: "moving", battery: "exempt", powerSave: false });
  expect(health.queued).toBeGreaterThan(2);
  expect(clock.now() - health.lastFixAt!).toBeLessThan(16_000);
  expect(await readDutyHealth("another driver", phoneNow)).toMatchObject({ sampling: "off", queued: 0 });

  phone.location.enabled = false;
  await until(tracking.dutyStatus(subject));
  expect(await readDutyHealth(subject, phoneNow)).toMatchObject({ sampling: "off" });
});
