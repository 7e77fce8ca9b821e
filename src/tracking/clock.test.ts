import { createWorkDay, HOUR, imran, MINUTE, NORTH, queuedTimes, salem } from "./testing/work-day";

test.each([
  ["trip", imran],
  ["duty", salem],
])("positions of a %s go on when a clock that was an hour fast is put right", async (_what, driver) => {
  const day = createWorkDay(driver);
  const { clock, phone, subject, until, depart } = day;
  clock.setBy(HOUR);
  const { tracking, db, loadTrips } = await day.openApp();
  const trip = depart();
  await loadTrips();
  if (driver === salem) {
    await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
    await until(tracking.startDriverDuty(subject));
  } else
    await until(tracking.startTripTracking({ subject, trip, notificationTitle: "", notificationBody: "" }));
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(2 * MINUTE);
  phone.setOnline(false);
  clock.setBy(-HOUR);
  await clock.advance(5 * MINUTE);
  expect((await queuedTimes(db)).filter((at) => at <= clock.now()).length).toBeGreaterThan(4);
});
