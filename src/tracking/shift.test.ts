import { createWorkDay, MINUTE, NORTH, salem, YARD } from "./testing/work-day";

const times = (records: { recordedAt: string }[]) => records.map(({ recordedAt }) => Date.parse(recordedAt));
const longestGap = (at: number[]) => Math.max(...at.slice(1).map((time, index) => time - at[index]!));

test("a whole shift reaches the server, through a dead network and an app that Android has ended", async () => {
  const day = createWorkDay(salem);
  const { clock, phone, subject, until, duties } = day;
  const { tracking, loadTrips } = await day.openApp();
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);

  const trip = day.depart();
  await until(tracking.startDriverDuty(subject, trip.id, clock.now()));
  const isTracked = { active: true, tracking: true, noticeRead: true };
  expect(await until(tracking.dutyStatus(subject))).toEqual(isTracked);
  phone.truck.drive([{ to: NORTH, kmh: 60 }, { standMs: 6 * MINUTE }, { to: YARD, kmh: 70 }]);
  phone.setActive(false);
  await clock.advance(3 * MINUTE);
  phone.setOnline(false);
  await clock.advance(5 * MINUTE);
  phone.setOnline(true);
  await clock.advance(2 * MINUTE);
  const [duty] = duties();
  expect(duty!.positions).toHaveLength(40);
  expect(longestGap(times(duty!.positions))).toBe(15_000);

  phone.kill();
  await clock.advance(2 * MINUTE);
  expect(phone.notices.showing()).toMatchObject([
    { title: "Tracking interrupted", body: expect.stringContaining("Open Tarvo to resume sharing") },
  ]);
  expect(phone.location.updates()).toBeNull();

  const reopened = await day.openApp();
  await until(reopened.tracking.reconcileTrackingState(subject));
  expect(await until(reopened.tracking.dutyStatus(subject))).toEqual(isTracked);
  expect(phone.notices.showing()).toEqual([]);
  await clock.advance(MINUTE);
  await until(reopened.tracking.finishDriverDutyTrip(subject, trip.id));
  phone.setActive(false);
  await clock.advance(31 * MINUTE);
  expect(phone.location.updates()).toBeNull();
  expect(phone.secure.has("tarvo.driver.tripLocationConsent")).toBe(false);

  phone.setActive(true);
  await until(reopened.tracking.flushTripPositions(subject));
  expect(duties()).toHaveLength(1);
  expect(duty!.transitions.map(({ kind, recordedAt }) => `${recordedAt.slice(11, 19)} ${kind}`)).toEqual([
    "05:01:00 start",
    "05:01:00 tracking_off",
    "05:01:00 trip_start",
    "05:01:00 tracking_on",
    "05:13:00 tracking_off",
    "05:13:00 tracking_on",
    "05:14:00 trip_finish",
    "05:14:00 tracking_off",
    "05:14:00 tracking_on",
    "05:44:00 end",
  ]);
  expect(duty!.retired.size).toBe(0);
  expect(await until(reopened.tracking.dutyStatus(subject))).toEqual({
    ...isTracked,
    active: false,
    tracking: false,
  });
});
