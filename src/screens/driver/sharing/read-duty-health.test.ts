/*
 * Runs a shift on a simulated phone and reads its health at three points: before duty starts, a
 * minute into a drive without a network, and after location is switched off. Each step builds on
 * the state the former one left, so their order matters.
 */
import { createWorkDay, MINUTE, salem } from "../../../tracking/testing/work-day";
import { readDutyHealth } from "./read-duty-health";

test("the health of a shift tells what the phone records and what waits, for its own driver only", async () => {
  const { clock, phone, openApp, subject, until } = createWorkDay(salem);
  const { tracking, loadTrips } = await openApp();
  await loadTrips();
  expect(await readDutyHealth(subject, tracking)).toMatchObject({
    sampling: "off",
    lastFixAt: null,
    queued: 0,
  });

  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  // Being offline keeps the positions on the phone, so the queue can be seen to grow.
  phone.setOnline(false);
  phone.truck.drive([{ to: { lat: 24.9, lng: 46.7 }, kmh: 60 }]);
  await until(tracking.startDriverDuty(subject));
  await clock.advance(MINUTE);
  const health = await readDutyHealth(subject, tracking);
  expect(health).toMatchObject({ sampling: "moving", battery: "exempt", powerSave: false });
  expect(health.queued).toBeGreaterThan(2);
  expect(clock.now() - health.lastFixAt!).toBeLessThan(16_000);
  expect(await readDutyHealth("another driver", tracking)).toMatchObject({ sampling: "off", queued: 0 });

  phone.location.enabled = false;
  await until(tracking.dutyStatus(subject));
  expect(await readDutyHealth(subject, tracking)).toMatchObject({ sampling: "off" });
});
