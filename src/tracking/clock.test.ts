import { readDuty } from "./base/duty-record";
import { createWorkDay, HOUR, imran, MINUTE, NORTH, queuedTimes, salem } from "./testing/work-day";

test.each([
  ["trip", imran],
  ["duty", salem],
])("an hour fast, a phone shares a %s, also once its clock is put right", async (_what, driver) => {
  const day = createWorkDay(driver);
  const { clock, phone, subject, until, depart, duties } = day;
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
  const { tripPositions } = day.platform.data;
  expect(tripPositions.size + duties().flatMap(({ positions }) => positions).length).toBeGreaterThan(4);

  phone.setOnline(false);
  clock.setBy(-HOUR);
  await clock.advance(5 * MINUTE);
  const queued = await queuedTimes(db);
  expect(queued.filter((at) => at > clock.now() - 6 * MINUTE && at <= clock.now()).length).toBeGreaterThan(4);
  phone.setOnline(true);
  await clock.advance(2 * MINUTE);
  expect(duties().flatMap(({ retired }) => [...retired.values()])).toEqual([]);
});

test.each([
  [570, ""],
  [600, ""],
  [3600, ", also when the app starts again without a network"],
])("%i s fast, a phone loses no position of a shift%s", async (fastBy, restart) => {
  const day = createWorkDay(salem);
  const { clock, phone, subject, until, duties } = day;
  clock.setBy(fastBy * 1000);
  const { tracking, loadTrips } = await day.openApp();
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await until(tracking.startDriverDuty(subject));
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(5 * MINUTE);
  if (restart) {
    phone.setOnline(false);
    const next = await day.openApp();
    await until(next.tracking.reconcileTrackingState(subject));
  }
  await clock.advance(4 * MINUTE);
  phone.setOnline(true);
  await clock.advance(MINUTE + 300);
  const [duty] = duties();
  expect([duty!.positions.length, duty!.retired.size]).toEqual([40, 0]);
});

test.each([
  ["the next trip starts a shift by itself", false],
  ["the next trip starts a shift by itself, also in a new process", true],
])("after a shift that ended with the date three days ahead, %s", async (_what, isRestarted) => {
  const day = createWorkDay(salem);
  const { clock, subject, until } = day;
  clock.setBy(72 * HOUR);
  let app = await day.openApp();
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await until(app.tracking.startDriverDuty(subject));
  await clock.advance(MINUTE);
  await until(app.tracking.stopDriverDuty(subject));

  clock.setBy(-72 * HOUR);
  if (isRestarted) app = await day.openApp();
  await clock.advance(MINUTE);
  const trip = day.depart();
  await app.loadTrips();
  expect(await readDuty(app.db)).toMatchObject({ trip: trip.id, tracking: true });
  await until(app.tracking.stopDriverDuty(subject));
  await app.loadTrips();
  expect(await readDuty(app.db)).toBeNull();
});

test.each([
  ["half an hour after its trip", 30 * MINUTE, false],
  ["half an hour after its trip, in a new process", 30 * MINUTE, true],
  ["after fourteen hours in all", 14 * HOUR, false],
])(
  "a shift whose clock was a day ahead and is set right on the way ends %s",
  async (_when, lastsMs, isNew) => {
    const day = createWorkDay(salem);
    const { clock, phone, subject, until } = day;
    clock.setBy(24 * HOUR);
    let app = await day.openApp();
    await app.loadTrips();
    await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
    const trip = lastsMs < HOUR ? day.depart() : null;
    await until(app.tracking.startDriverDuty(subject, trip?.id, trip ? clock.now() : undefined));
    if (trip) await until(app.tracking.finishDriverDutyTrip(subject, trip.id));
    const end = clock.elapsed() + lastsMs;
    phone.truck.drive([{ standMs: 20 * HOUR }]);
    await clock.advance(10 * MINUTE);

    if (isNew) phone.kill();
    clock.setBy(-24 * HOUR);
    if (isNew) app = await day.openApp();
    await until(app.tracking.reconcileTrackingState(subject));
    phone.setActive(false);
    await clock.advance(end - 2 * MINUTE - clock.elapsed());
    expect(await readDuty(app.db)).toMatchObject({ tracking: true });
    // A new process can't know how long the earlier one had recorded, so the duty may end that much later.
    await clock.advance(isNew ? 13 * MINUTE : 3 * MINUTE);
    expect(await readDuty(app.db)).toBeNull();
    expect(phone.location.updates()).toBeNull();
  },
);

test.each([
  ["a day", 24 * HOUR, 10 * MINUTE],
  ["an hour", HOUR, 2 * HOUR],
])(
  "a shift whose clock was %s ahead ends after fourteen hours, also when the driver sets it two minutes behind",
  async (_what, aheadMs, afterMs) => {
    const day = createWorkDay(salem);
    const { clock, phone, subject, until } = day;
    clock.setBy(aheadMs);
    const { tracking, db, loadTrips } = await day.openApp();
    await loadTrips();
    await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
    await until(tracking.startDriverDuty(subject));
    phone.truck.drive([{ standMs: 20 * HOUR }]);
    phone.setActive(false);
    await clock.advance(afterMs);
    clock.setBy(-aheadMs - 2 * MINUTE);
    await clock.advance(14 * HOUR - afterMs - 3 * MINUTE);
    expect(await readDuty(db)).toMatchObject({ tracking: true });
    await clock.advance(6 * MINUTE);
    expect(await readDuty(db)).toBeNull();
  },
);

test.each([
  ["falls back by years", -50_000 * HOUR, false],
  ["falls back by years with a restart of the phone", -50_000 * HOUR, true],
  ["is an hour behind", -HOUR, false],
])("a shift goes on when the date %s for a while", async (_what, wrongBy, isNew) => {
  const day = createWorkDay(salem);
  const { clock, phone, subject, until } = day;
  let app = await day.openApp();
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await until(app.tracking.startDriverDuty(subject));
  const duty = await readDuty(app.db);
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(10 * MINUTE);
  if (isNew) phone.reboot();
  clock.setBy(wrongBy);
  if (isNew) app = await day.openApp();
  await until(app.tracking.reconcileTrackingState(subject));
  await clock.advance(5 * MINUTE);
  clock.setBy(-wrongBy);
  await until(app.tracking.reconcileTrackingState(subject));
  await clock.advance(5 * MINUTE);
  expect(await readDuty(app.db)).toMatchObject({ id: duty!.id, started: duty!.started, tracking: true });
});

test("a shift that ends because a clock from yesterday was set right says so, until the driver opens the app", async () => {
  const day = createWorkDay(salem);
  const { clock, phone, subject, until } = day;
  clock.setBy(-20 * HOUR);
  const { tracking, db, loadTrips } = await day.openApp();
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await until(tracking.startDriverDuty(subject));
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  phone.setActive(false);
  await clock.advance(10 * MINUTE);
  clock.setBy(20 * HOUR);
  await clock.advance(20 * MINUTE);
  expect(await readDuty(db)).toBeNull();
  // Trips load again, as after a moment without a network.
  await loadTrips();
  expect(phone.notices.showing()).toMatchObject([{ title: "Tracking interrupted" }]);
  phone.setActive(true);
  await until(tracking.reconcileTrackingState(subject));
  expect(phone.notices.showing()).toEqual([]);
});
