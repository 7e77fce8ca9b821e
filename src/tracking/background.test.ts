/*
 * Plays a driver's shift on a simulated phone and server and disturbs one thing at a time: the
 * disk, the network, the key store, the sign-in or the process. Many tests start from
 * `onDutyTrip`, bring about the disturbance and then move the clock, since the effects show only
 * as its time passes. What came of it is read from the app's database, the phone's notices and
 * location updates, or the duties and crashes the server holds. Tests that look into the queue of
 * positions take the phone offline first, so that positions stay there to be seen.
 */
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { faults } from "../../standin/misbehaviour";
import { type Phone } from "../device/phone";
import { tripsKey } from "../services/platform/trips-cache";
import { testToken } from "../services/sign-in/testing/token";
import { readDuty } from "./base/duty-record";
import { readGrant } from "./base/grant";
import { cohortEntryKey, CONSENT_MARKER_KEY, sessionEndedKey } from "./base/keys";
import { recentCrashes } from "./base/safety-views";
import { createWorkDay, imran, MINUTE, NORTH, queuedTimes, salem } from "./testing/work-day";

/**
 * Brings a driver to the point where a duty is recording on a moving truck. It never calls
 * `startDriverDuty`: the recorded choice and the loaded trip have to start the duty by themselves.
 * `changed` can wrap the phone before the app opens on it. In the result, members of the app
 * replace those of the day that have the same name.
 */
async function onDutyTrip(changed?: (phone: Phone) => Phone) {
  const day = createWorkDay(salem);
  const app = await day.openApp({ changed });
  const { subject, until, clock, phone } = day;
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);
  // The departure comes after the app was opened, because with no earlier end on the phone
  // `canAutoStart` refuses a trip that began before the tracking was loaded. The app learns of it
  // only through the second `loadTrips`.
  const trip = day.depart();
  await app.loadTrips();
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(MINUTE);
  return { ...day, ...app, trip };
}

test("a crash that a full disk keeps from being stored is stored and reported once there is room", async () => {
  const { clock, phone, db, subject, platform } = await onDutyTrip();
  phone.setDiskFull(true);
  phone.crash();
  await clock.advance(MINUTE);
  // The minute gives the app time to try, so the empty list shows that the full disk really kept
  // the crash out.
  expect(await recentCrashes(db, subject, clock.now())).toEqual([]);
  phone.setDiskFull(false);
  await clock.advance(MINUTE);
  // The phone signalled the crash just once, so this entry has to come from a later attempt to
  // store it. The exact length also rules out a duplicate from repeated attempts.
  expect(await recentCrashes(db, subject, clock.now())).toHaveLength(1);
  expect(phone.notices.vibrations).toHaveLength(1);
  expect([...platform.data.crashes.values()]).toMatchObject([{ answer: "no_answer" }]);
});

test("positions that a phone has saved up and hands over in many batches at once are all kept", async () => {
  const { clock, phone, until, db } = await onDutyTrip();
  phone.setOnline(false);
  phone.location.fallSilent();
  const from = clock.now();
  await clock.advance(2 * MINUTE);
  // The times run from 15 to 105 seconds after `from`, all within the two minutes that have
  // passed, so none lies in the future.
  const times = Array.from({ length: 7 }, (_, index) => from + (index + 1) * 15_000);
  // No delivery is awaited before the next begins, which makes the seven batches compete for the
  // database.
  const batches = times.map((timestamp) => phone.location.deliver([phone.location.fix({ timestamp })]));
  await until(Promise.all(batches));
  expect(await queuedTimes(db)).toEqual(expect.arrayContaining(times));
});

test("a place that the phone remembers from before the duty is not taken for one of its positions", async () => {
  const day = createWorkDay(salem);
  const { tracking, loadTrips, db } = await day.openApp();
  const { clock, phone, subject, until } = day;
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(5 * MINUTE);
  await until(tracking.startDriverDuty(subject));
  phone.setOnline(false);
  // The duty began at the present time of the clock, so a fix that is a minute old predates it by
  // that minute.
  await until(phone.location.deliver([phone.location.fix({ timestamp: clock.now() - MINUTE })]));
  expect(await queuedTimes(db)).toEqual([]);
  await clock.advance(MINUTE);
  // Without this check the test would also pass if the duty recorded nothing at all.
  expect((await queuedTimes(db)).length).toBeGreaterThan(0);
});

// Each change is written straight to storage, past the tracking's own methods, so the recording
// has to notice by itself that its ground is gone.
test.each<[string, (world: Awaited<ReturnType<typeof onDutyTrip>>) => unknown]>([
  [
    "after a sign-out, which the end of the app cut short,",
    ({ db, subject }) => db.run("INSERT INTO kv (key, value) VALUES (?, '1')", [sessionEndedKey(subject)]),
  ],
  ["once the consent is gone", ({ services }) => services.phone.secureStore.delete(CONSENT_MARKER_KEY)],
  [
    "once another driver is signed in",
    ({ services, identity }) => services.secure.writeTokens(identity.signIn(imran)),
  ],
])("positions that still come %s are not kept and end the recording", async (_when, change) => {
  const world = await onDutyTrip();
  const { clock, phone, db } = world;
  phone.setActive(false);
  phone.setOnline(false);
  await change(world);
  const changedAt = clock.now();
  await clock.advance(MINUTE);
  expect(phone.location.updates()).toBeNull();
  // Positions from before the change were rightly recorded and may still be queued, so only later
  // ones count.
  expect((await queuedTimes(db)).filter((at) => at > changedAt)).toEqual([]);
});

test("who has signed out is not tracked by the app's next process either", async () => {
  const { subject, until, tracking, openApp } = await onDutyTrip();
  await until(tracking.endDriverDutySession(subject));
  // The second `openApp` on the same day stands for a new process, which can know of the sign-out
  // only from what the first one stored.
  const next = await openApp();
  await until(next.tracking.startDriverDuty(subject));
  expect(await readDuty(next.db)).toBeNull();
});

test("after a restart of the phone nothing is recorded until the driver has opened the app", async () => {
  const { clock, phone, duties, openApp, until, subject } = await onDutyTrip();
  phone.reboot();
  phone.location.notice = 0;
  // The number is kept rather than the list, so that positions arriving later can't change it.
  const before = duties()[0]!.positions.length;
  await clock.advance(3 * MINUTE);
  expect(duties()[0]!.positions).toHaveLength(before);
  expect(phone.notices.showing()).toMatchObject([{ body: expect.stringContaining("Phone restarted") }]);
  const { tracking } = await openApp();
  await until(tracking.reconcileTrackingState(subject));
  await clock.advance(MINUTE);
  expect(duties()[0]!.positions.length).toBeGreaterThan(before);
});

test.each(["kelto.auth.accessToken", "kelto.auth.refreshToken", "tarvo.driver.tripLocationConsent"])(
  "a key store that is busy for a moment ends no shift (%s)",
  async (busy) => {
    let isBusy = false;
    // The wrapped `get` reads the flag on each call. It throws for the one busy key only once the
    // flag is set, so the shift can start undisturbed.
    const { clock, phone, db, subject, services, tracking, until } = await onDutyTrip((device) => {
      const { secureStore, ...others } = device;
      const get = async (key: string) => {
        if (isBusy && key === busy) throw new Error("Busy");
        return secureStore.get(key);
      };
      return { ...others, secureStore: { ...secureStore, get } };
    });
    // Without a network the access token runs out and only the refresh token shows that the driver is signed in.
    phone.setOnline(false);
    // `exp` counts seconds since 1970, so a value of 1 has long run out.
    const expired = testToken({ sub: subject, exp: 1, "cognito:groups": ["driver"] });
    await services.secure.writeSecure("accessToken", expired);
    isBusy = true;
    // This call may fail while the key can't be read. Only the state after the recovery matters,
    // so its error is dropped.
    await until(tracking.reconcileTrackingState(subject)).catch(() => undefined);
    await clock.advance(3_000);
    isBusy = false;
    await clock.advance(MINUTE);
    expect(await readDuty(db)).toMatchObject({ tracking: true });
  },
);

test.each([
  ["the notice", "hasTripServiceNotice", { lateMs: 5000 }, true],
  ["the notice", "hasTripServiceNotice", "fail", false],
  ["a restart", "watchdogNeedsForegroundAfterReboot", { lateMs: 5000 }, false],
] as const)(
  "a phone that can't tell of %s for a moment ends no sharing unsaid (%s %j)",
  async (_what, call, fault, goesOn) => {
    const { clock, phone } = await onDutyTrip();
    phone.setActive(false);
    phone.faults.set(call, fault);
    // The fault is lifted after 3 seconds, but an answer that is 5 seconds late is still
    // outstanding then: one asked for at second 1 arrives at second 6.
    await clock.advance(3000);
    phone.faults.clear(call);
    await clock.advance(5 * MINUTE);
    // Either the updates go on and no notice shows, or they have ended and the driver is told. An
    // end without a notice fails in every row.
    expect(phone.location.updates() !== null).toBe(goesOn);
    const said = { body: expect.stringContaining("Location service stopped") };
    expect(phone.notices.showing()).toMatchObject(goesOn ? [] : [said]);
  },
);

test("an error of the location service interrupts a duty and leaves a shared trip alone", async () => {
  const { phone, db, until } = await onDutyTrip();
  await until(phone.location.failTask("dead"));
  expect(await readDuty(db)).toMatchObject({ tracking: false });
  expect(await readGrant(db)).toBeNull();
  expect(phone.location.updates()).toBeNull();

  // The second driver shares a single trip, started by hand and without a duty, so the same error
  // must leave the updates running.
  const other = createWorkDay(imran);
  const { tracking, loadTrips } = await other.openApp();
  const trip = other.depart();
  await loadTrips();
  const request = { subject: other.subject, trip, notificationTitle: "Sharing", notificationBody: "" };
  await other.until(tracking.startTripTracking(request));
  await other.until(other.phone.location.failTask("dead"));
  expect(other.phone.location.updates()).not.toBeNull();
});

test("a trip waits, unrecorded, while nobody knows how its driver shares", async () => {
  const day = createWorkDay(imran);
  const { clock, phone, subject, until } = day;
  const { tracking, db, loadTrips } = await day.openApp();
  const trip = day.depart();
  await loadTrips();
  const texts = { notificationTitle: "Sharing", notificationBody: "" };
  await until(tracking.startTripTracking({ subject, trip, ...texts }));
  await db.run(
    "UPDATE kv SET value = json_remove(value, '$.legacyLocationOnly') WHERE key = 'driver:trip-location-consent'",
  );
  const today = tripsKey(subject, riyadhToday(new Date(clock.now())));
  // With the consent's mark, the cohort entry and today's cached trips gone, the phone has nothing
  // left to tell how this driver shares. The cache key needs the day in Riyadh, which can differ
  // from the UTC day.
  await db.run("DELETE FROM kv WHERE key IN (?, ?)", [cohortEntryKey(subject), today]);
  await clock.advance(MINUTE);
  expect(phone.location.updates()).toBeNull();
  expect(await queuedTimes(db)).toEqual([]);
  // The grant has to outlast the wait, since the reconciliation below resumes the same trip from
  // it.
  expect(await readGrant(db)).not.toBeNull();

  await loadTrips();
  expect((await until(tracking.reconcileTrackingState(subject))).grant).toMatchObject({ tripId: trip.id });
  expect(phone.location.updates()).not.toBeNull();
});

test("in the driver's pocket, too, a request that is never answered holds up the others for a minute only", async () => {
  const { clock, phone, platform, duties } = await onDutyTrip();
  phone.setActive(false);
  platform.misbehave(faults.silent, { times: 1 });
  await clock.advance(MINUTE);
  // The count starts a minute after the silent fault was set, so the two minutes that follow must
  // bring more than five further positions despite the unanswered request.
  const before = duties()[0]!.positions.length;
  await clock.advance(2 * MINUTE);
  expect(duties()[0]!.positions.length).toBeGreaterThan(before + 5);
});

test("a driver whose phone has no room for positions is told after ten minutes, until there is room", async () => {
  const { clock, phone, subject, until, tracking } = await onDutyTrip();
  phone.setActive(false);
  phone.setDiskFull(true);
  // Twelve minutes leave two beyond the ten-minute limit for the notice to appear.
  await clock.advance(12 * MINUTE);
  expect(phone.notices.showing()).toMatchObject([
    { body: expect.stringContaining("Location updates stalled") },
  ]);
  phone.setDiskFull(false);
  await clock.advance(2 * MINUTE);
  expect(phone.notices.showing()).toEqual([]);
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ tracking: true });
});
