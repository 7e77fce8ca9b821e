/*
 * Plays trip sharing through on a simulated phone, clock and platform. `onTrip` opens the app,
 * lets a trip depart and loads it, but leaves the call to `share` to the test. The tests then
 * change the phone, the time, the trip or the signed-in driver. What counts afterwards is the
 * grant in the database, the phone's location updates and its notices.
 */
import { type Phone } from "../device/phone";
import { readGrant } from "./base/grant";
import { type TripTrackingResult } from "./base/operations";
import { createWorkDay, HOUR, imran, MINUTE, NORTH, salem } from "./testing/work-day";

/**
 * The trip departs before `loadTrips`, so the app's cached copy already has it in progress when
 * `share` is called.
 */
async function onTrip(driver = imran) {
  const day = createWorkDay(driver);
  const app = await day.openApp();
  const trip = day.depart();
  await app.loadTrips();
  const { subject, until } = day;
  const texts = { notificationTitle: "Sharing", notificationBody: "Open the trip to stop" };
  // `more` is spread last, so a test can also replace the trip, as the one about the next trip
  // does.
  const share = (more = {}) => until(app.tracking.startTripTracking({ subject, trip, ...texts, ...more }));
  return { ...day, ...app, trip, share };
}
type World = Awaited<ReturnType<typeof onTrip>>;

/**
 * The driver completes the trip without a network and the process ends at once. Nothing here puts
 * the phone back online, so the next start has to learn of the end from what the phone itself has
 * stored.
 */
async function finishAndDie({ phone, clock, until, subject, trip, openApp }: World): Promise<void> {
  phone.setOnline(false);
  const { delivering } = await openApp();
  const { newId, enqueue } = delivering.driverRuntime(subject);
  delivering.retainDriverRuntime();
  await clock.advance(1000);
  const step = { clientId: newId(), occurredAt: new Date(clock.now()).toISOString(), lat: null, lng: null };
  const body = { ...step, type: "trip.completed" as const, tripId: trip.id, odometer: null };
  // The kill waits until the event is enqueued; sooner, it might be lost and the trip would
  // rightly still be shared.
  await until(enqueue({ events: [{ body, holdUntil: null }] }).then(phone.kill));
}

/** The driver stops sharing while the database is busy, and closes the app before that has ended. */
async function stopAndDie({ phone, clock, until, subject, openApp }: World): Promise<void> {
  // The flag goes up only after the app has opened and reconciled, which may need the database
  // themselves. From then on each `exclusive` call returns a promise that doesn't settle.
  let isBusy = false;
  const changed = (device: Phone): Phone => ({
    ...device,
    openDatabase: async (name) => {
      const db = await device.openDatabase(name);
      return { ...db, exclusive: (work) => (isBusy ? new Promise(() => {}) : db.exclusive(work)) };
    },
  });
  const { tracking } = await openApp({ changed });
  // Shows that the restart alone has kept the grant, so that its absence later is due to the stop.
  expect((await until(tracking.reconcileTrackingState(subject))).grant).not.toBeNull();
  isBusy = true;
  // Not awaited, since a stop that needs the busy database would hang here for good. The second
  // that follows is all it gets to leave a trace that outlives the process.
  void tracking.stopTripTracking(subject);
  await clock.advance(1000);
  phone.kill();
}

test("a shared trip shows on the server where the truck was, a minute or 200 m apart, until it is over", async () => {
  const { phone, clock, platform, share, trip, until, subject, openApp } = await onTrip();
  expect(await share({ officeWall: true })).toBe("started");
  phone.truck.drive([{ standMs: 5 * MINUTE }, { to: NORTH, kmh: 60 }]);
  phone.setActive(false);
  await clock.advance(10 * MINUTE);
  const positions = [...platform.data.tripPositions.values()];
  expect(positions[0]).toMatchObject({ tripId: trip.id, officeWall: true });
  const gaps = positions
    .slice(1)
    .map(({ recordedAt }, index) => Date.parse(recordedAt) - Date.parse(positions[index]!.recordedAt));
  // The truck stands for the first five minutes, so here only the passing minute brings a new
  // position.
  expect(gaps.slice(0, 4)).toEqual([60_000, 60_000, 60_000, 60_000]);
  // At 60 km/h the truck needs 12 s for 200 m, so 15 s leaves 3 s until a fix comes. The slice
  // skips two gaps after the first four, around the change from standing to driving.
  expect(Math.max(...gaps.slice(6))).toBe(15_000);

  const reopened = await openApp();
  expect((await until(reopened.tracking.reconcileTrackingState(subject))).grant).toMatchObject({
    tripId: trip.id,
  });
  expect(phone.location.updates()).not.toBeNull();
  phone.setActive(false);
  // Without an accuracy the phone sees no sky, so the end can't depend on a position coming in.
  phone.truck.drive([{ standMs: 13 * HOUR, accuracyM: null }]);
  await clock.advance(14 * HOUR);
  expect(phone.location.updates()).toBeNull();
  expect(phone.notices.showing()).toEqual([]);
});

// A start must leave no grant, no updates and no stored consent, whether it returns a result or
// throws.
describe("a start that can't be leaves nothing behind", () => {
  test.each([
    ["services_off", ({ phone }) => (phone.location.enabled = false)],
    ["denied", ({ phone }) => Object.assign(phone.permissions, { location: "refusedForGood" })],
    ["unavailable", ({ phone }) => (phone.location.notice = "never")],
    ["unavailable", ({ phone }) => (phone.location.notice = "unknown")],
    ["unavailable", ({ phone }) => phone.setActive(false)],
    ["unavailable", ({ clock }) => clock.advance(14 * HOUR)],
    ["unavailable", ({ trip }) => Object.assign(trip, { status: "completed" })],
    ["unavailable", ({ trip }) => Object.assign(trip, { publishedAt: null })],
  ] as [TripTrackingResult, (world: World) => unknown][])("%s %#", async (result, breakIt) => {
    // The world is broken only after the app has opened and loaded the trips, so the start itself
    // must notice. The trip cases alter the very object that `share` passes on and the platform
    // holds, while the app's cache keeps the earlier state.
    const world = await onTrip();
    await breakIt(world);
    expect(await world.share()).toBe(result);
    expect(await readGrant(world.db)).toBeNull();
    expect(world.phone.location.updates()).toBeNull();
    expect(world.phone.secure.has("tarvo.driver.tripLocationConsent")).toBe(false);
  });

  test("nor does one that the phone breaks off", async () => {
    const { share, phone, db } = await onTrip();
    phone.faults.set("startUpdates", "fail");
    // The phone's error reaches the caller instead of becoming a result such as "unavailable".
    await expect(share()).rejects.toThrow("startUpdates failed");
    expect(await readGrant(db)).toBeNull();
    expect(phone.secure.has("tarvo.driver.tripLocationConsent")).toBe(false);
  });

  test("nor can a driver who shares through duties, or wants his driving watched", async () => {
    expect(await (await onTrip(salem)).share()).toBe("unverified");
    expect(await (await onTrip()).share({ safetyConsent: true })).toBe("unverified");
  });
});

test("sharing the next trip ends that of the one before, and each position counts for its own", async () => {
  const { share, trip, depart, loadTrips, phone, clock, platform } = await onTrip();
  await share();
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(2 * MINUTE);
  // `trips` was filtered once, when the day was created, so index 1 is still the second planned
  // trip although the first has departed.
  const next = depart(1);
  await loadTrips();
  const changedAt = clock.now();
  expect(await share({ trip: next })).toBe("started");
  await clock.advance(2 * MINUTE);
  const positions = [...platform.data.tripPositions.values()];
  // Strictly later, so a position from the very moment of the change isn't judged.
  const isLater = ({ recordedAt }: { recordedAt: string }) => Date.parse(recordedAt) > changedAt;
  expect(new Set(positions.filter(isLater).map(({ tripId }) => tripId))).toEqual(new Set([next.id]));
  // Two minutes of driving with at most 15 s between positions give about eight, so more than four
  // leaves some room.
  expect(positions.filter(({ tripId }) => tripId === trip.id).length).toBeGreaterThan(4);
  // The driver hasn't agreed to the office's screen this time.
  expect(positions).not.toContainEqual(expect.objectContaining({ officeWall: true }));
});

test.each([true, false])(
  "sharing ends in time also where the phone sees no sky (app in front: %s)",
  async (inFront) => {
    const { share, phone, clock } = await onTrip();
    await share();
    phone.setActive(inFront);
    // Standing for 20 hours outlasts the 14 hours and a minute below, so no fix arrives that could
    // set off the end.
    phone.truck.drive([{ standMs: 20 * HOUR, accuracyM: null }]);
    await clock.advance(14 * HOUR + MINUTE);
    expect(phone.location.updates()).toBeNull();
    expect(phone.notices.showing()).toEqual([]);
  },
);

test("a driver who swipes the app away is told, and shares again as soon as he opens it", async () => {
  const { share, phone, clock, tracking, until, subject } = await onTrip();
  await share();
  phone.setActive(false);
  phone.location.endService();
  // Nothing calls the app in these two minutes, so the notice has to come without the driver's
  // doing.
  await clock.advance(2 * MINUTE);
  expect(phone.notices.showing()).toMatchObject([{ title: "Tracking interrupted" }]);
  phone.setActive(true);
  // `share` isn't called again: reconciling alone must restart the updates and take the notice
  // down.
  await until(tracking.reconcileTrackingState(subject));
  expect(phone.location.updates()).not.toBeNull();
  expect(phone.notices.showing()).toEqual([]);
});

test("a driver hears that location is off also when a last position comes after that", async () => {
  const { share, phone, clock, db } = await onTrip();
  await share();
  phone.setActive(false);
  await clock.advance(MINUTE);
  // The fix is taken while location is still on and delivered once it is off, so a position coming
  // in mustn't pass for proof that location works.
  const late = phone.location.fix();
  phone.location.enabled = false;
  await phone.location.deliver([late]);
  await clock.advance(2 * MINUTE);
  expect(await readGrant(db)).toBeNull();
  expect(phone.location.updates()).toBeNull();
  const body = expect.stringContaining("Location is off");
  expect(phone.notices.showing()).toMatchObject([{ title: "Tracking interrupted", body }]);
});

test.each<[string, (world: World) => unknown]>([
  ["location was switched off", ({ phone }) => (phone.location.enabled = false)],
  ["the permission was taken back", ({ phone }) => (phone.permissions.location = "refused")],
  ["the consent is gone", ({ phone }) => phone.secure.delete("tarvo.driver.tripLocationConsent")],
  ["the phone no longer shows its notice", ({ phone }) => (phone.location.notice = "never")],
  ["its time is over", ({ clock }) => clock.advance(14 * HOUR)],
  ["the app has ended as its driver finished it without a network", finishAndDie],
  ["the app has ended as its driver stopped sharing", stopAndDie],
])("an app that opens anew shares the trip no more when %s", async (_what, change) => {
  const world = await onTrip();
  const { phone, subject, until } = world;
  await world.share();
  // The process ends before the change, so no running app can react to it and the next start must
  // find out alone. The last two cases open an app of their own and kill it again.
  phone.kill();
  await change(world);
  const { tracking, db } = await world.openApp();
  expect(await until(tracking.reconcileTripTracking(subject))).toBeNull();
  expect(phone.location.updates()).toBeNull();
  expect(await readGrant(db)).toBeNull();
});

test("a trip that its driver has left shared is shared no more once another one is signed in", async () => {
  const { share, openApp, until, phone } = await onTrip();
  await share();
  // Imran isn't signed out first; Salem's tokens are simply written over what the phone holds.
  // Reconciling for Salem must therefore end a grant that belongs to another subject.
  const { tracking, db } = await openApp({ signedIn: salem });
  await until(tracking.reconcileTrackingState(salem.sub));
  expect(phone.location.updates()).toBeNull();
  expect(await readGrant(db)).toBeNull();
});

test("a trip that the office takes back is no longer shared", async () => {
  const { share, trip, loadTrips, phone, tracking, until, subject } = await onTrip();
  await share();
  Object.assign(trip, { status: "cancelled" });
  await loadTrips();
  // Checked before any reconciling, so loading the trips must itself have ended the updates.
  expect(phone.location.updates()).toBeNull();
  expect(await until(tracking.reconcileTripTracking(subject))).toBeNull();
});

test("a driver is asked to resume sharing until the office has ended the trip", async () => {
  const { share, trip, loadTrips, phone, clock } = await onTrip();
  await share();
  phone.setActive(false);
  phone.location.enabled = false;
  await phone.location.deliver([phone.location.fix()]);
  await clock.advance(MINUTE);
  // The trip is still in progress on the server, so this load must leave the notice up. Only the
  // next one, after the completion, may remove it.
  await loadTrips();
  expect(phone.notices.showing()).toMatchObject([{ title: "Tracking interrupted" }]);
  Object.assign(trip, { status: "completed", completedAt: new Date(clock.now()).toISOString() });
  await loadTrips();
  expect(phone.notices.showing()).toEqual([]);
});

test("a stop for another trip leaves this one shared", async () => {
  const { share, tracking, phone, until, subject, clock, platform } = await onTrip();
  await share();
  // The id matches no shared trip, so the stop must change nothing.
  await until(tracking.stopTripTracking(subject, "another"));
  await clock.advance(MINUTE);
  expect(phone.location.updates()).not.toBeNull();
  expect(platform.data.tripPositions.size).toBeGreaterThan(0);
});
